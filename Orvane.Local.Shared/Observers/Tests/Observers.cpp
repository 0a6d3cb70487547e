/*
 * Puts a TestPlayer through exact sequences of counter and time changes, and checks what
 * observers, stats, triggers, schedules and timers make of them. SetCounter and SetTime call the
 * listeners before they return, so the results gathered in local variables can be compared right
 * after. Many expectations are exact numbers of calls, so one more store, even of an unchanged
 * value, can break them. Each test builds its own player.
 */
#include <gmock/gmock.h>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Shared {

namespace {

using Framework::Listener;
using testing::ElementsAre;

// A round of "daily" lasts 100 + 0 + 50 = 150 and starts from the counter "start", 1000 by
// default. "once" doesn't repeat. The tests below rely on these numbers.
constexpr std::string_view Configuration = R"({
  "counters": {
    "a": "default", "b": "default", "ratio": "double", "start": {"default": {"default_value": 1000}},
    "energy": {"recovery": {"recovery_ms": 10, "recovery_amount": 1, "max_recovery_amount": 50}}
  },
  "stats": {"power": [{"mul": ["a", 2]}], "rating": [{"add": [{"stat": "power"}, "b"]}]},
  "schedules": {
    "daily": ["start", true, [{"schedule_duration": 100}, {"schedule_duration": 0}, {"schedule_gap": 50}]],
    "once": [1000, false, [{"schedule_duration": 100}, {"schedule_gap": 50}]]
  }
})";

TEST(Observers, ReportEachLeafAndAbsorbTheirOwnStores) {
  TestPlayer player(Configuration);
  Observer observer;
  observer.AddDependedData(player.User, player.Keep<AmountPointer>(R"({"add": [{"add": ["a", "a"]}, "b"]})"));
  int updates = 0;
  // The handler stores into b, which is observed itself. If such stores were reported, it would
  // call itself without end.
  const Listener listener(observer.OnUpdated, [&] { player.SetCounter("b", ++updates); });
  observer.Activate();
  observer.Activate();
  EXPECT_EQ(updates, 3);
  // a is 0 already, but storing the same value still counts as a change.
  player.SetCounter("a", 0);
  EXPECT_EQ(updates, 5) << "it is listed twice";
  observer.Deactivate();
  player.SetCounter("a", 1);
  EXPECT_EQ(updates, 5);
}

TEST(Observers, TellWhenARequirementFlips) {
  TestPlayer player(Configuration);
  auto observer = player
                      .Keep<RequirementPointer>(
                          R"([{"amount": ["greater", "energy", 1]}, {"not": {"amount": ["greater", "a", 0]}}])")
                      .Observe(player.User);
  std::vector<bool> values;
  const Listener listener(observer->OnValueChanged, [&](bool, bool value) { values.push_back(value); });
  // Energy gains 1 every 10. So activation reports false, the time 20 brings energy to 2 and
  // reports true, and 30 reports nothing because the result stays true. Then a = 1 gives false.
  // The store made while inactive only shows at the next activation, as true.
  observer->Activate();
  player.SetTime(10);
  player.SetTime(20);
  player.SetTime(30);
  player.SetCounter("a", 1);
  observer->Deactivate();
  player.SetCounter("a", 0);
  observer->Activate();
  EXPECT_THAT(values, ElementsAre(false, true, false, true));

  // Destroys the observer from within its own call. Nothing that runs after the handler may touch
  // the observer.
  const Listener ender(observer->OnValueChanged, [&](bool, bool) { observer = nullptr; });
  player.SetCounter("a", 1);
  EXPECT_FALSE(observer);
}

TEST(Observers, StayOffWhenAHandlerEndsTheirActivation) {
  TestPlayer player(Configuration);
  const auto observer =
      player.Keep<PricePointer>(R"([{"counter": ["a", 1]}, {"counter": ["b", 0]}])").Observe(player.User);
  // The first report, false because a is 0, ends the activation while Activate is still running.
  // If Activate then subscribed to changes, a = 1 would turn the value to true.
  const Listener listener(observer->OnValueChanged, [&](bool, bool) { observer->Deactivate(); });
  observer->Activate();
  player.SetCounter("a", 1);
  EXPECT_FALSE(observer->Value());
}

TEST(Observers, FollowWhatAnExpressionDependsOnForAScreen) {
  TestPlayer player(Configuration);
  const Price& price = player.Keep<PricePointer>(R"({"counter": ["energy", "b"]})");
  int calls = 0;
  {
    const SharedDataObserver observer(price, player.User, [&] { ++calls; }, DataObserverOptions::CallOnCreate);
    EXPECT_EQ(std::exchange(calls, 0), 3);
    const SharedDataObserver quiet(player.User.GetCounter("a"), [&] {
      // Unlike a handler of Observer, this function is called again for its own store. The
      // condition ends the chain after the second call.
      if (++calls == 1) player.SetCounter("a", 2);
    });
    player.SetCounter("a", 1);
    EXPECT_EQ(calls, 2);
  }
  player.SetCounter("b", 4);
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(InfluencingData(price, player.User).WriteValue().TryGetNode("1").ToString(), "4");
}

TEST(Stats, FollowTheirFormulaWhileActive) {
  TestPlayer player(Configuration);
  StatData& rating = player.User.GetStat("rating");
  EXPECT_EQ(rating.GetAmount(), 0);
  player.SetCounter("a", 4);
  EXPECT_EQ(rating.GetAmount(), 8);
  player.User.DeactivateAll();
  // An inactive stat keeps its last amount, 4 * 2 + 0 = 8. Activation works it out afresh: 8 + 1 =
  // 9.
  player.SetCounter("b", 1);
  EXPECT_EQ(rating.GetAmount(), 8);
  player.User.ActivateAll();
  EXPECT_EQ(rating.GetAmount(), 9);
}

TEST(Stats, StillFollowAfterAnErrorOfAScreen) {
  TestPlayer player(Configuration);
  StatData& rating = player.User.GetStat("rating");
  {
    const SharedDataObserver screen(rating, [] { throw Framework::InvalidOperationError("broken"); });
    // The error reaches the caller of SetCounter, yet the stat has its new amount, 1 * 2 + 0 = 2.
    // The screen must be gone before the next store, or that would throw too.
    EXPECT_EQ(ErrorOf([&] { player.SetCounter("a", 1); }), "broken");
  }
  EXPECT_EQ(rating.GetAmount(), 2);
  player.SetCounter("a", 4);
  EXPECT_EQ(rating.GetAmount(), 8);
}

TEST(Triggers, FireAtTheseMoments) {
  // Each is reset and attached at the time 1000 with a = 5. How often it has fired then, and at each of the steps.
  const std::pair<std::string_view, std::int64_t> steps[] = {{"a", 8},       {"a", 6},  {"time", 1499}, {"a", 9},
                                                             {"time", 1500}, {"a", 20}, {"a", 21}};
  // The sum of a and b fires twice at first, once for each leaf. For increase_counter only rises
  // add up: a goes from 5 to 8 and from 6 to 9, so its half gains 3 in all and passes 2.9,
  // although it ends just 2 above its start.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"("never")", "00000000"},
      {R"("instant")", "10000000"},
      {R"({"have_amount": ["a", 8]})", "01001011"},
      {R"({"have_amount": [{"add": ["a", "b"]}, 4.5]})", "21101011"},
      {R"({"increase_counter": ["a", 10]})", "00000011"},
      {R"({"increase_counter": [{"div": ["a", 2]}, 2.9]})", "00001011"},
      {R"({"time": 500})", "00000100"},
      {R"({"and": ["instant", {"have_amount": ["a", 5]}]})", "11101011"},
      {R"({"and": [{"time": 500}, {"have_amount": ["a", 7]}]})", "00000111"},
      {R"({"or": ["never", {"time": 499}]})", "00010100"},
      {R"({"or": []})", "00000000"},
  };
  for (const auto& [json, expected] : cases) {
    TestPlayer player(Configuration, 1000);
    player.SetCounter("a", 5);
    const auto trigger = player.Keep<TriggerPointer>(json).Build(player.User);
    std::string fired = "0";
    const Listener listener(trigger->Fire, [&](IUser&, const TriggerDescription&) { ++fired.back(); });
    trigger->Reset();
    trigger->Attach();
    for (const auto& [what, value] : steps) {
      fired += '0';
      what == "time" ? player.SetTime(value) : player.SetCounter(what, value);
    }
    // The listener is still subscribed, so a trigger that fired after Detach would raise the last
    // digit.
    trigger->Detach();
    player.SetCounter("a", 99);
    player.SetTime(9999);
    EXPECT_EQ(fired, expected) << json;
  }
}

TEST(Triggers, RememberTheirProgressInTheState) {
  TestPlayer player(Configuration, 1000);
  const TriggerDescription& description =
      player.Keep<TriggerPointer>(R"({"and": [{"increase_counter": ["a", 10]}, {"time": 5}]})");
  const auto trigger = description.Build(player.User);
  trigger->Reset();
  trigger->Attach();
  player.SetCounter("a", 12);
  const Framework::IValue saved = trigger->WriteValue();
  EXPECT_EQ(saved.TryGetNode("trigger_0").TryGetNode("amount").ToString(), "10");

  const auto loaded = description.Build(player.User);
  // This trigger is neither reset nor attached. Its progress and its start time come from the
  // saved value, so it is met at 1000 + 5.
  ASSERT_TRUE(loaded->ReadValue(saved));
  EXPECT_FALSE(loaded->Check());
  player.SetTime(1005);
  EXPECT_TRUE(loaded->Check());
}

TEST(Schedules, StandWhereTheTimeIs) {
  using enum ScheduleRangeType;
  // A state holds the round, then the range's position, the time of the next change, the length
  // and the type. The range of length 0 is skipped, so at 1100 the position goes from 0 to 2.
  const std::tuple<std::string_view, std::int64_t, ScheduleState> cases[] = {
      {"daily", 999, {-1, {-1, 1000, 1000, NotStarted}}},
      {"daily", 1000, {0, {0, 1100, 100, Active}}},
      {"daily", 1100, {0, {2, 1150, 50, Gap}}},
      {"daily", 1150, {1, {0, 1250, 100, Active}}},
      {"once", 1149, {0, {1, 1150, 50, Gap}}},
      {"once", 1150, {1, {-1, 253402300799999, 253402300798849, Completed}}},
  };
  TestPlayer player(Configuration);
  for (const auto& [id, ts, state] : cases) {
    EXPECT_EQ(player.Configuration.Schedules.Get(id).Calculate(player.User, ts).ToString(), state.ToString());
  }
}

TEST(Schedules, FollowTheTimeAndTheirStart) {
  TestPlayer player(Configuration);
  ScheduleData& schedules = player.User.Time().Schedule();
  ScheduleStateData& once = schedules.GetOrCreate(player.Configuration.Schedules.Get("once"));
  ScheduleStateData& daily = schedules.GetOrCreate(player.Configuration.Schedules.Get("daily"));
  EXPECT_THAT(schedules.Ordered(), ElementsAre(&daily, &once));
  std::vector<std::int64_t> ends;
  const Listener listener(daily.Changed, [&] { ends.push_back(daily.Value().RangeState.NextTs); });
  // 1400 falls into the third round, 1300 to 1450, and starts its gap. Only this state is
  // reported, not those jumped over.
  for (const std::int64_t time : {999, 1000, 1050, 1400}) player.SetTime(time);
  // The later start puts "daily" back before its first round. Otherwise 1450 would open a round
  // and report 1550.
  player.SetCounter("start", 5000);
  player.SetTime(1450);
  EXPECT_THAT(ends, ElementsAre(1100, 1450, 5000));
  EXPECT_EQ(once.Value().RangeState.Type, ScheduleRangeType::Completed);
}

TEST(Time, KeepsTimersInTheState) {
  TestPlayer player(Configuration, 100);
  TimeData& time = player.User.Time();
  EXPECT_EQ(time.StartStoredTimer("gift", 50), 150);
  EXPECT_THROW(time.StartStoredTimer("gift", 1), Framework::DuplicateKeyError);
  player.SetTime(149);
  EXPECT_FALSE(time.IsStoredTimerCompleted("gift"));
  player.SetTime(150);
  EXPECT_TRUE(time.IsStoredTimerCompleted("gift"));
  time.RemoveStoredTimer("gift");
  // A timer that doesn't exist counts as not completed, and raises no error.
  EXPECT_FALSE(time.IsStoredTimerCompleted("gift"));
}

}  // namespace

}  // namespace Zendrik::Shared
