#include "Orvane.Tools/Controllers/Controllers.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"
#include "Orvane.Tools/Controllers/Systems.h"

namespace Tools {
namespace {

// Notes "+name" when it is activated and "-name" when it is deactivated.
class NotingController : public IController {
 public:
  NotingController(
      std::string& notes, std::string name, std::function<void()> then = [] {})
      : _notes(notes), _name(std::move(name)), _then(std::move(then)) {}
  void Activate() override {
    _notes += "+" + _name;
    _then();
  }
  void Deactivate() override { _notes += "-" + _name; }

 private:
  std::string& _notes;
  std::string _name;
  std::function<void()> _then;
};

TEST(Controllers, GroupMakesItsChildrenForEachActivation) {
  struct Group : ControllersGroupController {
    std::string Notes;
    int Made = 0;
    Controllers CreateControllers() override {
      const std::string number = std::to_string(++Made);
      return MakeControllers(std::make_unique<NotingController>(Notes, "a" + number),
                             std::make_unique<NotingController>(Notes, "b" + number));
    }
  } group;
  group.Activate();
  EXPECT_THROW(group.Activate(), Framework::InvalidOperationError);
  group.Deactivate();
  group.Activate();
  EXPECT_EQ(group.Notes, "+a1+b1-a1-b1+a3+b3");
}

TEST(Controllers, CollectionIsNotClearedWhileItActivates) {
  std::string notes;
  ControllersCollection collection;
  collection.Create(MakeControllers(std::make_unique<NotingController>(notes, "a", [&] { collection.Clear(); })));
  try {
    collection.Activate();
    FAIL();
  } catch (const Framework::Error& error) {
    EXPECT_STREQ(error.what(), "Call clear while activating type : Tools::(anonymous namespace)::NotingController");
  }
}

struct NotingSystem : SystemBase {
  std::string& Notes;
  char Name;
  std::function<void()> Then = [] {};  // once

  NotingSystem(std::string& notes, char name) : Notes(notes), Name(name) {}
  void Update(float) override {
    Notes += Name;
    const auto then = std::exchange(Then, [] {});
    then();
  }
};

TEST(Systems, ComeAndGoWhileTheyAreUpdated) {
  std::string notes;
  NotingSystem a(notes, 'a'), b(notes, 'b'), c(notes, 'c'), e(notes, 'e');
  auto d = std::make_unique<NotingSystem>(notes, 'd');
  SystemCollection inner, collection;
  inner.Add(a);
  inner.Add(b);
  inner.Add(c);
  inner.Add(*d);
  collection.Add(inner);

  // The last one takes the place of one that left; a new one has its turn at once.
  b.Remove();
  a.Then = [&] { inner.Add(e); };
  collection.Update(0);
  EXPECT_EQ(notes, "aecd");
  EXPECT_THROW(collection.Add(b), Framework::InvalidOperationError);

  // So does a destroyed one make room, and one that is removed before its turn.
  notes.clear();
  a.Then = [&] {
    d.reset();
    e.Remove();
  };
  collection.Update(0);
  EXPECT_EQ(notes, "ac");
}

TEST(Systems, MayEndTheirCollection) {
  std::string notes;
  NotingSystem a(notes, 'a'), b(notes, 'b');
  SystemCollection collection;
  auto inner = std::make_unique<SystemCollection>();
  inner->Add(a);
  inner->Add(b);
  collection.Add(*inner);
  a.Then = [&] { inner.reset(); };
  collection.Update(0);
  collection.Update(0);
  EXPECT_EQ(notes, "a");
}

TEST(Controllers, ANewKeyTakesTheFreedPlace) {
  std::string notes;
  DictionaryControllersCollection<std::string> controllers;
  const auto create = [&](const char* key) { controllers.Create(key, std::make_unique<NotingController>(notes, key)); };
  for (const char* key : {"a", "b", "c"}) create(key);
  controllers.Remove("b");
  controllers.Activate();
  create("d");
  controllers.Deactivate();
  EXPECT_EQ(notes, "-b+a+c-a-d-c");
}

TEST(Controllers, AChildMayChangeThePropertyWhileItActivates) {
  struct Controller : FieldController<int> {
    Property<int>& Value;
    std::string Notes;
    explicit Controller(Property<int>& value) : FieldController(value), Value(value) {}
    std::unique_ptr<IController> CreateController(const int& value) override {
      return std::make_unique<NotingController>(Notes, std::to_string(value), [this, farewell = std::to_string(value)] {
        Value.SetValue(2);
        Notes += "." + farewell;
      });
    }
    bool IsExpectedValue(const int&) const override { return true; }
  };
  Property<int> value(1);
  Controller controller(value);
  controller.Activate();
  controller.Deactivate();
  EXPECT_EQ(controller.Notes, "+1-1+2.2.1-2");
}

struct ModelGroup : DictionaryGroupController<std::string> {
  std::string Notes;
  using DictionaryGroupController::DictionaryGroupController;
  std::unique_ptr<IController> CreateController(const std::string& model, bool isNew) override {
    Notes += isNew ? "new " : "old ";
    return std::make_unique<NotingController>(Notes, model);
  }
};

TEST(ModelControllers, FollowACollection) {
  EventList<std::string> models;
  models.Add("a");
  models.Add("b");
  ModelGroup group(models);
  group.Activate();
  models.Add("c");
  models.Remove("a");
  group.Deactivate();
  models.Add("d");
  EXPECT_EQ(group.Notes, "old old +a+bnew +c-a-b-c");

  models.Add("d");
  EXPECT_THROW(group.Activate(), Framework::DuplicateKeyError);
}

TEST(ModelControllers, FollowAProperty) {
  struct Controller : FieldValueController<int> {
    std::string Notes;
    using FieldValueController::FieldValueController;
    std::unique_ptr<IController> CreateController(const int& value) override {
      return std::make_unique<NotingController>(Notes, std::to_string(value));
    }
  };
  Property<int> property(1);
  Controller controller(property, 2);
  controller.Activate();
  property.SetValue(2);
  property.SetValueWithCallChanged(2);
  property.SetValue(3);
  property.SetValue(2);
  controller.Deactivate();
  property.SetValueWithCallChanged(2);
  EXPECT_EQ(controller.Notes, "+2-2+2-2+2-2");
}

TEST(ModelControllers, EndWithAChildThatChangesTheirProperty) {
  struct Child : IController {
    Property<int>& Value;
    int& Active;
    Child(Property<int>& value, int& active) : Value(value), Active(active) {}
    void Activate() override { ++Active; }
    void Deactivate() override {
      --Active;
      Value.SetValue(Value.Value() + 1);
    }
  };
  struct Controller : FieldController<int> {
    Property<int>& Value;
    int Active = 0;
    explicit Controller(Property<int>& value) : FieldController(value), Value(value) {}
    std::unique_ptr<IController> CreateController(const int&) override {
      return std::make_unique<Child>(Value, Active);
    }
    bool IsExpectedValue(const int&) const override { return true; }
  };
  Property<int> property;
  Controller controller(property);
  controller.Activate();
  controller.Deactivate();
  EXPECT_EQ(controller.Active, 0);
}

}  // namespace
}  // namespace Tools
