/*
 * Loads view descriptions through ViewDescriptionManager and checks when they enter its cache, how
 * many releases they need and when they are destroyed. A test starts a load, calls Step to let a
 * frame pass, and then reads the result. The manager's functions are static, so the tests share
 * its cache with whatever else runs in the game. The fixture also acts as the logger's crash
 * reporter: warnings about releases arrive in Warnings, while messages about missing assets are
 * read from Logged.
 */
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

#include <gmock/gmock.h>

#include "Engine/Log/Logger.h"
#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/Features/Friends/ProfileViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/RewardViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {
namespace {

using Framework::Awaiter;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

using Manager = ViewDescriptionManager;

// An asset's name is its type, an underscore and its id, so the id "supply" leads to
// CounterViewDescription_supply. The file for "wrong" has a fitting name but holds another type.
struct ViewDescriptionManagerTest : Engine::ContentTest, Engine::ICrashReporter {
  ViewDescriptionManagerTest()
      : ContentTest({{"CounterViewDescription_supply.json", R"({ "CounterViewDescription": { "LocaleId": "wood" } })"},
                     {"CounterViewDescription_energy.json", R"({ "CounterViewDescription": { "LocaleId": "bolt" } })"},
                     {"CounterViewDescription_wrong.json", R"({ "StatViewDescription": {} })"},
                     {"WeaponViewDescription_bat.json", R"({ "WeaponViewDescription": { "Icon": "bat" } })"},
                     {"bat.json", R"({ "Sprite": {} })"}}) {
    Engine::Logger::CrashReporter = this;
    Engine::Logger::EnableCrashReports = true;
  }
  ~ViewDescriptionManagerTest() override {
    // The logger's fields are static and outlive the fixture, so the pointer has to be cleared
    // before this object is gone.
    Engine::Logger::CrashReporter = nullptr;
    Engine::Logger::EnableCrashReports = false;
  }

  void Log(const std::string& line) override { Warnings.push_back(line); }
  void RecordException(const std::exception_ptr&) override {}

  // Loaded at once or in the next frame.
  template <class T>
  Ref<T> Load(std::string_view id) {
    // What is cached already completes without a frame, so Step is called only for a real load. If
    // the load throws, so does this function.
    const Awaiter<Ref<T>> load = Manager::GetViewDescription<T>(id);
    if (!load.IsCompleted()) Step();
    return load.GetResult();
  }

  std::vector<std::string> Warnings;
};

TEST_F(ViewDescriptionManagerTest, KeepsWhatItLoadedUntilTheRelease) {
  const Awaiter<Ref<CounterViewDescription>> load = Manager::GetViewDescription<CounterViewDescription>("supply");
  // A load that has begun doesn't count as loaded yet.
  EXPECT_EQ(Manager::TryGetLoadedViewDescription<CounterViewDescription>("supply"), nullptr);
  Step();
  const Ref<CounterViewDescription> supply = load.GetResult();
  EXPECT_EQ(supply->LocaleId, "wood");
  EXPECT_EQ(supply->Id(), "supply");
  EXPECT_EQ(Manager::TryGetLoadedViewDescription<CounterViewDescription>("supply"), supply);
  // This second request completes at once, but it counts as another holder.
  // TryGetLoadedViewDescription doesn't count, so two releases are needed below.
  EXPECT_EQ(Manager::GetViewDescription<CounterViewDescription>("supply").GetResult(), supply);

  Manager::Release(supply);
  Step();
  // A Ref doesn't keep its object alive, it turns false once the object is destroyed. The Step
  // before each check gives a destruction the frame it needs.
  EXPECT_TRUE(supply) << "the other one still shows it";
  Manager::Release(supply);
  Step();
  EXPECT_FALSE(supply);
  EXPECT_FALSE(Manager::GetViewDescription<CounterViewDescription>("supply").IsCompleted());
  Step();
  EXPECT_THAT(Warnings, IsEmpty());
}

TEST_F(ViewDescriptionManagerTest, AReleaseTakesNothingFromThoseWhoStillWait) {
  // The flag is taken by value because the coroutine still reads it after it was suspended.
  const auto show = [](bool isCalledOff) -> Awaiter<std::string> {
    const auto supply = co_await Manager::GetViewDescription<CounterViewDescription>("supply");
    if (isCalledOff) Manager::Release(supply);
    co_return isCalledOff ? "" : supply->LocaleId;
  };
  // Both wait for the same load. The first releases its share as soon as it resumes, and this must
  // not destroy what the second is about to read.
  const Awaiter<std::string> first = show(true), second = show(false);
  Step();
  EXPECT_EQ(second.GetResult(), "wood");
}

TEST_F(ViewDescriptionManagerTest, LoadsSeveralAtOnce) {
  // The result has one entry for each different id, in the order in which they were first named.
  // An id without an asset keeps its entry, with null in it.
  const auto load = Manager::GetViewDescriptions<CounterViewDescription>({"supply", "nothing", "energy", "supply"});
  Step();
  std::string loaded;
  for (const auto& [id, counter] : load.GetResult()) loaded += id + (counter ? " " + counter->LocaleId : "") + ", ";
  EXPECT_EQ(loaded, "supply wood, nothing, energy bolt, ");
  Manager::Release(*load.GetResult().Find("supply"));
  // The cache forgets a description at once on its last release, without waiting for a frame.
  EXPECT_EQ(Manager::TryGetLoadedViewDescription<CounterViewDescription>("supply"), nullptr)
      << "named twice, held once";
  EXPECT_EQ(Manager::GetViewDescriptions<CounterViewDescription>({}).GetResult().Count(), 0u);
}

TEST_F(ViewDescriptionManagerTest, WhatIsMissingIsAskedForOnce) {
  // The first failure is remembered, so the second request logs nothing. ReleaseAll forgets it,
  // and the next request logs the message again, which makes two.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Load<CounterViewDescription>("gold"), nullptr);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("There is no asset \"CounterViewDescription_gold\".")));
  EXPECT_EQ(Manager::TryGetLoadedViewDescription<CounterViewDescription>("gold"), nullptr);
  Manager::ReleaseAll();
  EXPECT_EQ(Load<CounterViewDescription>("gold"), nullptr);
  EXPECT_EQ(Logged.size(), 2u);

  EXPECT_THROW(Load<CounterViewDescription>("wrong"), Framework::InvalidCastError);
}

TEST_F(ViewDescriptionManagerTest, TheIconOfAWeaponStaysWithItsDescription) {
  const auto load = WeaponViewDescription::LoadIconWeaponAsync("bat");
  EXPECT_EQ(WeaponViewDescription::LoadIconWeaponAsync("spoon").GetResult(), nullptr);
  // The description comes in the first frame, and only then is its icon known and loaded, which
  // takes another.
  for (int i = 0; i < 2; ++i) Step();
  const Ref<Engine::Sprite> icon = load.GetResult();
  Step();
  EXPECT_TRUE(icon);
  Manager::ReleaseAll();
  for (int i = 0; i < 2; ++i) Step();
  EXPECT_FALSE(icon);
}

// Tries a null, a type under which nothing is cached, and an id that isn't cached under its type.
// The type named in the call selects the part of the cache, so a counter released as a plain
// ViewDescription isn't found.
TEST_F(ViewDescriptionManagerTest, WarnsOfReleasesThatReleaseNothing) {
  const auto supply = Load<CounterViewDescription>("supply");
  Manager::Release<CounterViewDescription>(nullptr);
  Manager::Release<ViewDescription>(supply);
  CounterViewDescription copy;
  copy.SetName("CounterViewDescription_copy");
  Manager::Release<CounterViewDescription>(copy);
  EXPECT_THAT(
      Warnings,
      ElementsAre(EndsWith("[client] Trying to release null ViewDescription!"),
                  EndsWith("[client] Cannot release description with id - `supply`. Not found descriptions in cache "
                           "with key - `ViewDescription`!"),
                  EndsWith("[client] Cannot release description with id - `copy`. Not found it in cached "
                           "descriptions!")));
  // None of the three calls took away the hold that Load acquired.
  EXPECT_EQ(Manager::TryGetLoadedViewDescription<CounterViewDescription>("supply"), supply);
}

}  // namespace
}  // namespace Zendrik::Game
