#include "Orvane.Tools/Collections/Collections.h"

#include <gtest/gtest.h>

#include <string>

#include "Orvane.Framework/Errors/Errors.h"

namespace Tools {
namespace {

// Notes "+item" and "-item".
struct Notes {
  std::string Text = {};
  Framework::Subscription Added;
  Framework::Subscription Removed;

  explicit Notes(const ICollectionUnitModels<int>& collection)
      : Added(collection.Added.OnCall.Listen(Framework::On<&Notes::OnAdded>(this))),
        Removed(collection.Removed.OnCall.Listen(Framework::On<&Notes::OnRemoved>(this))) {}
  void OnAdded(int item) { Text += "+" + std::to_string(item); }
  void OnRemoved(int item) { Text += "-" + std::to_string(item); }
};

TEST(EventList, TellsWhatItsOwnerAddsAndRemoves) {
  EventList<int> list;
  Notes notes(list);
  list.Add(1);
  list.Add(2);
  list.Insert(2, 3);
  EXPECT_THROW(list.Insert(4, 4), Framework::IndexError);
  EXPECT_THROW(list.RemoveAt(3), Framework::IndexError);
  EXPECT_THROW(list.Set(3, 4), Framework::IndexError);
  list.RemoveAt(0);
  EXPECT_FALSE(list.Remove(7));
  EXPECT_TRUE(list.Remove(2));
  EXPECT_EQ(list.IndexOf(3), 0);
  EXPECT_EQ(list.IndexOf(2), -1);
  list.Clear();
  EXPECT_EQ(notes.Text, "+1+2-1-7-2");
}

TEST(EventHashSet, HoldsEachOnce) {
  EventHashSet<int> set;
  Notes notes(set);
  EXPECT_TRUE(set.Add(1));
  EXPECT_FALSE(set.Add(1));
  EXPECT_FALSE(set.Remove(2));
  set.Add(2);
  set.Clear();
  EXPECT_EQ(set.Count(), 0u);
  EXPECT_EQ(notes.Text, "+1+2-1-2");
}

TEST(CollectionUnitModels2, KeepsModelsByKey) {
  CollectionUnitModels2<std::string, int> models;
  Notes notes(models);
  models.AddItem("a", 1);
  models.AddItem("b", 2);
  models.AddItem("c", 3);
  EXPECT_THROW(models.AddItem("b", 4), Framework::DuplicateKeyError);
  EXPECT_THROW(models.RemoveItem("d"), Framework::KeyNotFoundError);
  models.RemoveItem("a");
  EXPECT_EQ(models.Get("c"), 3);

  bool stillThere = true;
  Framework::Listener check(models.Removed.OnCall, [&](int) { stillThere &= models.ContainsKey("b"); });
  models.Clear();
  EXPECT_TRUE(stillThere);
  EXPECT_FALSE(models.ContainsKey("b"));
  EXPECT_EQ(notes.Text, "+1+2+3-1-2-3");
}

}  // namespace
}  // namespace Tools
