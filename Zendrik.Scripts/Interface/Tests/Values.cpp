/*
 * Checks how numbers, periods, prices, requirements and progress are turned into what the player
 * sees. The formatter tests need no application, while the others load real interface files and
 * change the counters or the clock of a test player. Their usual path is to build a view model,
 * attach a view to a loaded component, open the view model, change the player and read the
 * component. An open view model passes changes on by itself, so many checks follow a change
 * without a frame between.
 */
#include <gmock/gmock.h>

#include "Engine/Content/ContentReader.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Tests/ContentTest.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLocks.h"
#include "Zendrik.Scripts/Interface/Progress/AcceleratedProgressBar.h"
#include "Zendrik.Scripts/Interface/ValueViews/ConditionViews.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

TEST(NumberFormatter, RoundsRewardsDownAndPricesUp) {
  using namespace NumberFormatter;
  // From 10,000 on, a number gets a unit and at most three digits. Rewards are cut and prices go
  // up, so 12,345 is a reward of 12.3K but costs 12.4K. The choice of unit comes after the
  // rounding: as a price, 999,999 becomes 1M and not 1,000K.
  const struct {
    std::int64_t Number;
    const char *Reward, *Price;
  } cases[] = {{9'999, "9,999", "9,999"},
               {10'000, "10K", "10K"},
               {12'345, "12.3K", "12.4K"},
               {99'999, "99.9K", "100K"},
               {100'999, "100K", "101K"},
               {999'999, "999K", "1M"},
               {1'234'567, "1.23M", "1.24M"},
               {999'999'999, "999M", "1B"},
               {1'500'000'000'000, "1.5T", "1.5T"},
               {-12'345, "-12.3K", "-12.4K"},
               {-500, "-500", "-500"},
               {INT64_MIN, "-9,224Q", "-9,223Q"},
               {123'456'789'012'345'678, "123Q", "124Q"}};
  for (const auto& [number, reward, price] : cases) {
    EXPECT_EQ(AsReward(number), reward);
    EXPECT_EQ(AsPrice(number), price);
  }
  // FormatNumber keeps the unit even when rounding up reaches 1,000 of it. Its rounding down goes
  // towards the smaller number, so -123.456K becomes -124K.
  EXPECT_EQ(FormatNumber(999'999, true), "1,000K");
  EXPECT_EQ(FormatNumber(-123'456, false), "-124K");
  EXPECT_EQ(FormatNumber(12'344, false), "12.34K");
  EXPECT_EQ(AsReward(123'456, 1'000'000), "123,000");
  EXPECT_EQ(AsReward(1234.567), "1,234.57");
  EXPECT_EQ(AsReward(99'999.9), "99.9K");
  EXPECT_EQ(AsLargeReward(1'234'567), "1,234,567");
}

// With the kit, and a player.
struct ValuesTest : Engine::ContentTest {
  ValuesTest()
      : ContentTest({{"Test.set.json", R"({
          "CounterViewDescription_coins": { "CounterViewDescription": { "Icons": "💎" } },
          "FeatureLockViewDescription_store": { "FeatureLockViewDescription": { "Settings": {
            "CompositeFeatureLockSettings": { "Locks": [{ "CounterFeatureLockSettings": ["few_coins", "coins", 5] },
                                                        { "CounterFeatureLockSettings": ["no_key", "keys"] }] } } } },
          "Tank": { "Text": "?", "FormattedText": { "Root": { "FormatText": { "Format": "{{{1}}} {0:N0}", "Params": [
            { "LongAmount": {} }, { "Localized": { "Term": "left", "Params": [{ "DoubleAmount": 2.25 }] } }] } } } } })"},
                     {"Test.en.terms", "left = {0:F1} left"}}) {
    for (const char* file :
         {"Kit.set.json", "Clips.set.json", "Palette.json", "Values.set.json", "Interface.en.terms"}) {
      std::filesystem::copy(std::filesystem::path("Content/Interface") / file, Folder / "content");
    }
    // The application is created after the copying, so that its content folder already has the kit
    // when it starts.
    Application.emplace(Engine::ApplicationOptions{Folder / "data", Folder / "content"});
    GameManager::UserData = &Player.User;
  }
  ~ValuesTest() override {
    GameManager::UserData = nullptr;
    EXPECT_THAT(Logged, testing::IsEmpty());
  }

  Engine::Object& Open(std::string_view key) {
    const auto opening = Application->Assets().Instantiate(key, nullptr);
    Step();
    return *opening.GetResult();
  }

  Shared::TestPlayer Player{R"({"counters": {"coins": "default", "keys": "default"}})"};
  // This refers to a counter inside Player, so it must be declared after Player.
  Shared::ICounterData& Coins = Player.User.GetCounter("coins");
};

TEST_F(ValuesTest, PeriodsShowTheirTwoLargestUnits) {
  // The short form has two fields whose units depend on the size: 99:23 is days and hours, 01:59
  // hours and minutes, 05:07 minutes and seconds. From 100 days on, just the days are left. Parts
  // of a unit are cut, so 100 ms less than two hours is 1h 59m.
  const struct {
    TimeSpan Period;
    const char *Short, *Full;
  } cases[] = {{2400h, "100", "100d"},        {2399h, "99:23", "99d 23h"}, {2h - 100ms, "01:59", "1h 59m"},
               {5min + 7s, "05:07", "5m 7s"}, {45s, "00:45", "45s"},       {0s, "00:00", "0s"}};
  for (const auto& [period, brief, full] : cases) {
    EXPECT_EQ(TimeExtensions::ToShortTime(period), brief);
    EXPECT_EQ(TimeExtensions::ToFullTime(period, true), full);
  }
  EXPECT_EQ(TimeExtensions::ToFullTime(5min + 7s), "5m");
}

TEST_F(ValuesTest, ACountdownFollowsThePlayersClockAndEndsOnce) {
  Engine::Object& label = Open("Countdown");
  auto& timer = *label.Find<TimerView>();
  const auto at = [&](std::int64_t time) {
    Player.SetTime(time);
    Step();
    return label.IsActive() ? label.Find<Engine::Text>()->Value() : "hidden";
  };
  timer.Set(50s);
  int ends = 0;
  const Framework::Listener end(timer.OnTimeIsUp, [&] { ++ends; });
  EXPECT_EQ(at(5'000), "45s");
  // Set takes a duration that starts at the player's present time. It is called at 5,000 ms here,
  // so the countdown ends at 5,000 + 345,000 = 350,000 ms. At 349,500 the label still shows 0s,
  // and at 351,000 it is hidden.
  timer.Set(5min + 45s);
  EXPECT_EQ(at(5'000), "5m 45s") << "the same seconds, and yet another time";
  EXPECT_EQ(at(349'500), "0s");
  EXPECT_EQ(at(351'000), "hidden");
  EXPECT_EQ(at(400'000), "hidden");
  EXPECT_EQ(ends, 1);
}

TEST_F(ValuesTest, AFormattedTextFollowsItsLeaves) {
  Engine::Object& tank = Open("Tank");
  const Engine::Text& text = *tank.Find<Engine::Text>();
  EXPECT_EQ(text.Value(), "?");
  // The numbers in braces are a path through the parameters: {1, 0} is the first parameter of the
  // localized text, which is itself the second one. In the format, doubled braces stand for a
  // literal brace, which is why the result has a pair around 0.5 left.
  ParameterReference<LongAmount>{tank.Find<FormattedText>(), {0}}.Get().SetValue(1500);
  ParameterReference<DoubleAmount>{tank.Find<FormattedText>(), {1, 0}}.Get().SetValue(0.5);
  EXPECT_EQ(text.Value(), "{0.5 left} 1,500");
  EXPECT_THROW(tank.Find<FormattedText>()->At({2}), Framework::ArgumentRangeError);
}

TEST_F(ValuesTest, APriceShowsFromTheStartWhetherItCanBePaid) {
  const Shared::CounterPrice price("coins", 12'345);
  const auto viewModel = PriceViewModelFactory(Player.User).Create(price);
  Coins.SetAmount(20'000);
  viewModel->Open();
  for (int i = 0; i < 5; ++i) Step();
  Engine::Object& object = Open("PriceView");
  auto& component = *object.Find<PriceUIComponent>();
  const auto view = PriceViewFactory().Create(*viewModel, component);
  const Engine::Object& lacking = *object.FindChild("EnoughState/Lacking");
  EXPECT_EQ(component.Amount->Value(), "12.4K");
  EXPECT_TRUE(component.Icon->Sprite()) << "it was loaded before the view came";
  EXPECT_FALSE(lacking.IsActive());
  // This is one coin less than the price. The view compares the exact amounts, not the rounded
  // 12.4K that it shows.
  Coins.SetAmount(12'344);
  EXPECT_TRUE(lacking.IsActive());
  viewModel->Close();
  // The amount would be enough again, but a closed view model no longer follows the counter, so
  // the old state stays.
  Coins.SetAmount(20'000);
  EXPECT_TRUE(lacking.IsActive());
}

TEST_F(ValuesTest, ARequirementShowsItsTargetAndACounterItsAmount) {
  const auto requirement =
      Shared::FromJson<Shared::RequirementPointer>(R"({"amount": ["greater_or_equal", "coins", 12345]})");
  const auto viewModel = RequirementViewModelFactory(Player.User).Create(*requirement);
  auto& component = *Open("RequirementView").Find<AmountRequirementUIComponent>();
  const auto view = RequirementViewFactory().Create(*viewModel, component);
  CounterViewModel counter(Coins, "/h");
  auto& counterComponent = *Open("CounterView").Find<CounterUIComponent>();
  const auto counterView = MakeView<CounterView>(counter, counterComponent);
  viewModel->Open();
  counter.Open();
  EXPECT_FALSE(viewModel->State.Value());
  Coins.SetAmount(1'234'567);
  EXPECT_TRUE(viewModel->State.Value());
  EXPECT_EQ(component.Amount->Amount->Value(), "12345");
  EXPECT_EQ(counterComponent.Amount->Value(), "1,234,567/h");
}

TEST_F(ValuesTest, ALockOfSeveralNamesTheFirstThatHolds) {
  const auto look = ViewDescriptionManager::GetViewDescription<FeatureLockViewDescription>("store");
  Step();
  const auto lock = look.GetResult()->Settings->BuildBehaviour(Player.User);
  EXPECT_EQ(lock->GetTooltipLocale(), "few_coins");
  // Exactly 5 coins open the first lock, so the tooltip moves on to the second. The whole stays
  // locked until a key is there too.
  Coins.SetAmount(5);
  EXPECT_EQ(lock->GetTooltipLocale(), "no_key");
  EXPECT_FALSE(lock->Unlocked.Value());
  Player.User.GetCounter("keys").SetAmount(1);
  EXPECT_TRUE(lock->Unlocked.Value());
}

TEST_F(ValuesTest, AGainIsPlayedMilestoneByMilestone) {
  std::vector<Shared::Milestone> milestones;
  for (const int target : {100, 300, 200, 700}) {
    const std::string trigger = fmt::format(R"({{"have_amount": ["coins", {}]}})", target);
    milestones.push_back({Shared::FromJson<Shared::TriggerPointer>(trigger), nullptr});
  }
  AcceleratedProgressBarViewModel bar(Player.User);
  std::string steps;
  bar.CreateStepsFromQuests(milestones, 250, 400, [&](int index, const Shared::Milestone&, float from, float to) {
    steps += fmt::format("{}: {} to {}; ", index, from, to);
    return AcceleratedProgressBarStep();
  });
  // The gain goes from 250 to 400. The target of 100 was passed before, and the 200 that follows
  // 300 adds no step. The range 100 to 300 starts at (250 - 100) / 200 = 0.75, and the range 300
  // to 700 ends at (400 - 300) / 400 = 0.25.
  EXPECT_EQ(steps, "1: 0.75 to 1; 3: 0 to 0.25; ");
  EXPECT_TRUE(bar.TryMoveNext());
  EXPECT_FALSE(bar.TryMoveNext());
}

}  // namespace
}  // namespace Zendrik::Game
