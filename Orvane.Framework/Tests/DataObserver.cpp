/*
 * Drives DataObserver over a small tree of records, a list and a dictionary, and counts its
 * reports through Watcher. After a report the observer stays silent until CompleteChanges ends the
 * batch, so a Watcher counts either batches or single changes, depending on its flag. The last two
 * tests destroy nodes, or the observer itself, while it is in use.
 */
#include "Orvane.Framework/Replication/DataObserver.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"

namespace Framework::Replication {
namespace {

struct Pair : CompositeData {
  IntData A{*this, "a", 0, 9};
  IntData B{*this, "b", 0, 9};
};

struct Tree : CompositeData {
  Child<Pair> First{*this, "first"};
  ListData<Pair> List{*this, "list", 9};
  DictionaryData<std::int32_t, IntData> Dictionary{*this, "dictionary", 9, {0, 9}, [](int) { return IntData(0, 9); }};
};

// Counts the reports; with "completes" it ends the batch at each.
struct Watcher {
  // The subscription holds the address of this Watcher, so it must stay where it was built.
  Watcher(IData& data, bool completes) : Observer(data), Completes(completes) {
    Observer.Changed.Subscribe(On<&Watcher::OnChanged>(this));
  }
  void OnChanged(DataObserver&) {
    ++Reports;
    if (Completes) Observer.CompleteChanges();
  }
  int Take() { return std::exchange(Reports, 0); }

  DataObserver Observer;
  bool Completes;
  int Reports = 0;
};

TEST(DataObserver, ReportsOnceForEachBatch) {
  Tree tree;
  Watcher watcher(tree, false);
  watcher.Observer.Activate();
  tree.First.A.SetValue(1);
  EXPECT_EQ(watcher.Take(), 1);
  watcher.Observer.CompleteChanges();
  EXPECT_EQ(watcher.Take(), 0);
  tree.First.B.SetValue(0);
  tree.List.Add();
  EXPECT_EQ(watcher.Take(), 1);
  watcher.Observer.Deactivate();
  tree.First.A.SetValue(2);
  EXPECT_EQ(watcher.Take(), 0);
  // Activation reports by itself; the change made while inactive raised nothing.
  watcher.Observer.Activate();
  EXPECT_EQ(watcher.Take(), 1);
}

TEST(DataObserver, FollowsCollections) {
  Tree tree;
  tree.List.Add();
  Watcher watcher(tree, true);
  watcher.Observer.Activate();
  // First and the one list item have two leaves each, so 2 + 2 = 4. The list itself and the empty
  // dictionary add nothing.
  EXPECT_EQ(watcher.Take(), 4) << "one for each leaf";
  Pair& added = tree.List.Add();
  EXPECT_EQ(watcher.Take(), 3) << "its two leaves, and the list";
  added.B.SetValue(1);
  EXPECT_EQ(watcher.Take(), 1);
  tree.Dictionary.Add(5);
  EXPECT_EQ(watcher.Take(), 2);
  tree.Dictionary[5].SetValue(1);
  tree.Dictionary.Remove(5);
  EXPECT_EQ(watcher.Take(), 2);
  tree.List.RemoveAt(0);
  tree.List.Clear();
  // One report for RemoveAt, and one for Clear, which still finds the item added above.
  EXPECT_EQ(watcher.Take(), 2);
}

TEST(DataObserver, OutlivesItsNode) {
  std::optional<Watcher> item, whole;
  {
    Tree tree;
    item.emplace(tree.List.Add(), false).Observer.Activate();
    whole.emplace(tree, false).Observer.Activate();
    tree.List.Clear();
    // Clear has already destroyed the Pair that this observer follows.
    item->Observer.Deactivate();
  }
  // The batch opened by Activate was never completed, so neither Clear nor the end of the tree
  // adds a report.
  EXPECT_EQ(whole->Take(), 1);
  whole->Observer.Deactivate();
}

TEST(DataObserver, MayEndWithItsFirstReport) {
  Tree tree;
  tree.List.Add();
  auto watcher = std::make_unique<DataObserver>(tree);
  auto end = [&](DataObserver&) {
    tree.List.RemoveAt(0);
    watcher.reset();
  };
  watcher->Changed.Subscribe(On(end));
  watcher->Activate();
  EXPECT_EQ(tree.First.A.Changed.SubscriberCount(), 0u);

  tree.List.Add();
  watcher = std::make_unique<DataObserver>(tree);
  watcher->Activate();
  // Without this the batch opened by Activate would still be open, and the Add below would not
  // reach the handler.
  watcher->CompleteChanges();
  watcher->Changed.Subscribe(On(end));
  tree.List.Add();
  EXPECT_FALSE(watcher);
}

}  // namespace
}  // namespace Framework::Replication
