/*
 * Plays configurations written as JSON through a TestPlayer: a test gives rewards, sets counters
 * or moves the clock, then checks the states, counters and indexes that follow. What is tested is
 * the chain of reactions, from a counter or the time to a trigger and on to a reward that may set
 * off others. Several tests pass through Reload in mid-course, which shows that the binary image
 * holds enough to go on from. Many of the event and offer tests share the schedule in
 * WithSchedule, so their times are to be read against its rounds and gaps.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Engine/Tests/BytesInUse.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Purchases/ReceiptData.h"
#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Users/IUser.h"

// What moves by itself with the player's state and time: quests, events, offers and story lines.
namespace Zendrik::Shared {

namespace {

// A session ends, and the next one begins at that time. A state that is built anew for it comes to the same.
void Reload(TestPlayer& player, std::int64_t time) {
  // The image is taken while the player is still active, so it holds the state in mid-course. Both
  // users read it, and the time is set between reading and ActivateAll, so that activation itself
  // has to cope with the time that has passed. Set later, the clock would move within a running
  // session instead.
  const Framework::Bytes image = player.Image();
  player.User.DeactivateAll();
  UserClientData fresh(player.Configuration);
  for (UserClientData* user : {&player.User, &fresh}) {
    Framework::BinaryReadStream stream(image);
    // A failed assertion returns from Reload alone: the calling test goes on, with its user still
    // deactivated.
    ASSERT_TRUE(user->ReadImage(stream));
    user->Time().CurrentTime.SetValue(time);
    user->ActivateAll();
  }
  EXPECT_EQ(DifferenceOf(player.Image(), fresh), "");
}

std::string StateOf(TestPlayer& player, std::string_view quest) {
  return player.User.GetQuest(quest).State().Id();
}

TEST(Quests, FollowTheirTriggersAndRewards) {
  TestPlayer player(R"({
    "counters": {"kills": "default", "rolls": "default", "supply": "default", "gems": "default"},
    "quests": {
      "hunt": {"complete_trigger": {"increase_counter": ["kills", 3]}, "complete_reward": {"counter": ["gems", 1]},
               "reward_trigger": {"increase_counter": ["rolls", 1]}, "reward": {"counter": ["supply", 1]}},
      "after": {"activate_trigger": {"quest": ["hunt", "complete"]}, "complete_trigger": {"increase_counter": ["kills", 1]},
                "fail_trigger": {"time": [100]}, "claimable": true, "complete_reward": {"counter": ["gems", 10]}},
      "lost": {"activate_trigger": {"quest": ["hunt", "done"]}, "complete_trigger": "never"}}})");
  // The rows build on one another. Hunt needs three more kills than at its start. The first row
  // brings two, and the second starts it anew at 2 kills, so two more make 2 of 3 and not 4. The
  // kill in the third row completes it, pays a gem and activates the quest after, whose own count
  // begins there, so the same kill doesn't complete that one too. The roll in the third row adds
  // no supply, since a completed quest no longer heeds its reward trigger.
  const struct {
    const char* Reward;
    const char *Hunt, *After;
    int Supply, Gems;
  } steps[] = {
      {R"([{"counter": ["rolls", 1]}, {"counter": ["rolls", 1]}, {"counter": ["kills", 2]}])", "active", "inactive", 2,
       0},
      {R"([{"quest_activate": ["hunt"]}, {"counter": ["kills", 2]}])", "active", "inactive", 2, 0},
      {R"([{"counter": ["kills", 1]}, {"counter": ["rolls", 1]}])", "complete", "active", 2, 1},
      {R"([{"counter": ["kills", 1]}, {"quest_claim": ["hunt"]}])", "complete", "complete", 2, 1},
      {R"({"quest_claim": ["after"]})", "complete", "claim", 2, 11},
      {R"([{"quest_fail": ["hunt"]}, {"quest_deactivate": ["after"]}])", "failed", "inactive", 2, 11},
      {R"({"quest_complete": ["hunt"]})", "complete", "active", 2, 12},
  };
  for (const auto& step : steps) {
    SCOPED_TRACE(step.Reward);
    player.Award(step.Reward);
    // Progress has to come through the image as well: after the second row hunt goes on from 2 of
    // 3, and one kill is enough.
    Reload(player, 0);
    EXPECT_EQ(StateOf(player, "hunt"), step.Hunt);
    EXPECT_EQ(StateOf(player, "after"), step.After);
    EXPECT_EQ(player.IsMet(R"({"quest_active": ["after"]})"), StateOf(player, "after") == "active");
    EXPECT_EQ(player.IsMet(R"({"quest_complete": ["after"]})"), StateOf(player, "after") == "complete");
    EXPECT_EQ(player.Counter("supply"), step.Supply);
    // A claimable quest pays when it is claimed: the fourth row completes after with gems still at
    // 1, and the claim in the fifth makes them 11. The claim on hunt, which isn't claimable,
    // changes nothing. The last row takes hunt from failed to complete, which pays its gem again
    // and activates after once more.
    EXPECT_EQ(player.Counter("gems"), step.Gems);
  }
  // The last row left after active, so its fail trigger at 100 can still take it. Lost waits for
  // hunt to be in a state named done, which doesn't occur here.
  player.SetTime(100);
  EXPECT_EQ(StateOf(player, "after"), "failed");
  EXPECT_EQ(StateOf(player, "lost"), "inactive");
}

TEST(Quests, OneThatCompletesWhileAttachingListensToNothingMore) {
  TestPlayer player(R"({"counters": {"supply": "default"}, "quests": {"easy": {
    "complete_trigger": "instant", "reward_trigger": "instant", "fail_trigger": "instant", "reward": {"counter": ["supply", 1]}}}})");
  // Three triggers are met at once, and completion comes first. The reward trigger then has no
  // quest left to pay for, so supply stays at 0.
  EXPECT_EQ(StateOf(player, "easy"), "complete");
  EXPECT_EQ(player.Counter("supply"), 0);
}

TEST(Quests, OneThatRestartsItselfForEverIsNamed) {
  TestPlayer player(R"({"quests": {"loop": {
    "activate_trigger": "never", "complete_trigger": "instant", "complete_reward": {"quest_activate": ["loop"]}}}})");
  // Each completion activates the quest again, which completes at once, so the award would not end
  // by itself. It has to stop with an error whose text holds the quest's id.
  EXPECT_NE(ErrorOf([&] { player.Award(R"({"quest_activate": ["loop"]})"); }).find("loop"), std::string::npos);
}

// The clock starts at 1000, where both schedules open: the quests turn after 100, the milestones
// after 700. A set takes one quest from each tier of its group, in order. The milestone tells the
// groups apart: even belongs to the first, odd to the second. Daily is initialised from Player and
// must stay declared after it.
struct DailyQuests : testing::Test {
  TestPlayer Player{R"({
    "counters": {"kills": "default", "rolls": "default", "resets": "default", "open": {"default": {"default_value": 1}}},
    "randoms": {"daily": {}},
    "schedules": {"day": [1000, true, [{"schedule_duration": [100]}]], "week": [1000, true, [{"schedule_duration": [700]}]]},
    "quests": {
      "a": {"activate_trigger": "never", "complete_trigger": {"increase_counter": ["kills", 1]}},
      "b": {"activate_trigger": "never", "complete_trigger": {"increase_counter": ["kills", 1]}},
      "c": {"activate_trigger": "never", "complete_trigger": {"have_amount": ["rolls", 5]}},
      "odd": {"activate_trigger": "never", "complete_trigger": "never"},
      "even": {"activate_trigger": "never", "complete_trigger": "never"}},
    "daily_quests": {"daily": {
      "requirement": {"amount": ["equal", "open", 1]}, "quests_schedule": "day", "milestones_schedule": "week",
      "random": "daily", "reset_reward": {"counter": ["resets", 1]},
      "groups": [{"quest_tiers": [{"value": ["a", "b"]}, {"value": ["c"]}], "milestones": ["even"]},
                 {"quest_tiers": [{"value": ["c"]}, {"value": ["b"]}], "milestones": ["odd"]}]}}})",
                    1000};
  DailyQuestsData& Daily = Player.User.GetDailyQuests("daily");

  std::string Running() { return Daily.ActiveQuest.Value() ? Daily.ActiveQuest.Value()->Id() : "none"; }
};

TEST_F(DailyQuests, RunOneAfterAnotherAndThenLetGo) {
  ASSERT_EQ(Running(), "a");  // the seed 0 draws 0.146
  // A draw of 0.146 lies in the lower half, which is a out of a and b. Drawing leaves the seed as
  // it is, and the new day below moves it to 1.
  EXPECT_EQ(Player.User.GetRandom("daily").Seed(), 0);
  Reload(Player, 1050);
  Player.SetCounter("kills", 1);
  EXPECT_EQ(Running(), "c");
  Player.SetCounter("rolls", 5);
  EXPECT_EQ(Running(), "none");

  Player.SetCounter("rolls", 0);
  Player.Award(R"([{"quest_activate": ["c"]}, {"counter": ["rolls", 5]}])");
  ASSERT_EQ(StateOf(Player, "c"), "complete");
  EXPECT_EQ(Daily.Index.Value(), 2) << "the finished set no longer follows its last quest";

  Player.SetTime(1100);
  EXPECT_EQ(Daily.Index.Value(), 0);
  EXPECT_EQ(Player.User.GetRandom("daily").Seed(), 1);
  EXPECT_EQ(StateOf(Player, "c"), "inactive");
  // Rolls still stand at 5. The first quest of the new set, a or b, completes on this kill, and c
  // is met as soon as it starts, so the set runs to its end in one go.
  Player.SetCounter("kills", 2);
  EXPECT_EQ(Running(), "none") << "a quest that is met from its start doesn't hold up the set";
}

TEST_F(DailyQuests, MoveOnFromAQuestThatARewardCompletes) {
  Player.Award(R"({"quest_complete": ["a"]})");
  EXPECT_EQ(Running(), "c");
}

TEST_F(DailyQuests, DrawFromTheOldGroupWhenBothSchedulesHaveMovedOn) {
  EXPECT_EQ(StateOf(Player, "even"), "active");
  // 1700 begins both the eighth day and the second week. The quests are still drawn from the first
  // group, which gives a, while the milestones already change from even to odd. The new day at
  // 1800 draws from the second group, whose first tier is c alone.
  Reload(Player, 1700);
  EXPECT_EQ(Running(), "a");
  EXPECT_EQ(StateOf(Player, "even"), "inactive");
  EXPECT_EQ(StateOf(Player, "odd"), "active");
  EXPECT_EQ(Player.Counter("resets"), 2);

  Player.SetTime(1800);
  EXPECT_EQ(Running(), "c");
  Player.SetCounter("open", 0);
  // 2400 begins the third week, 1000 + 2 * 700, but the requirement isn't met while open is 0, so
  // no reset is paid. The count didn't grow at 1800 either: a new day alone doesn't give
  // reset_reward.
  Player.SetTime(2400);
  EXPECT_EQ(Player.Counter("resets"), 2);
}

// Active from 1000 to 1100, from 1150 to 1250, and so on.
TestPlayer WithSchedule(const std::string& more) {
  // The given text is spliced in after a comma, so it must hold at least one more top-level
  // section, with no braces around the whole. The counter named timer loses 1 per millisecond, so
  // its amount can be read as the time left.
  return TestPlayer(R"({
    "counters": {"points": "default", "gems": "default", "opened": "default", "closed": "default", "allowed": "default",
                 "timer": {"decay": {"decay_ms": 1, "decay_amount": 1}}},
    "schedules": {"often": [1000, true, [{"schedule_duration": [100]}, {"schedule_gap": [50]}]]},)" +
                    more + "}");
}

TEST(LiveEvents, APveEventPaysItsMilestonesWhileItsScheduleIsActive) {
  TestPlayer player = WithSchedule(R"("events": {"hunt": {"pve_event": {
    "requirement": {"amount": ["equal", "allowed", 0]}, "schedule": "often", "counter": "points",
    "open_reward": {"counter": ["opened", 1]}, "close_reward": {"counter": ["closed", 1]},
    "milestones": [[{"have_amount": ["points", 5]}, {"counter": ["gems", 1]}],
                   [{"have_amount": ["points", 10]}, {"counter": ["gems", 10]}],
                   [{"or": [[{"have_amount": ["points", 20]}, {"have_amount": ["gems", 100]}]]}, {"counter": ["gems", 100]}]]}}})");
  auto& hunt = Cast<PveEventData>(player.User.GetEvent("hunt"));
  EXPECT_FALSE(player.IsMet(R"({"event_active": ["hunt"]})"));

  player.SetTime(1010);
  EXPECT_TRUE(player.IsMet(R"({"any_event_active": [["hunt"]]})"));
  EXPECT_EQ(hunt.GetRemainingTime(), 90);
  player.SetCounter("points", 12);  // two at once, each ended by its own trigger
  EXPECT_EQ(player.Counter("gems"), 11);

  Reload(player, 1020);
  EXPECT_EQ(player.Counter("opened"), 1);
  // 11 gems and 100 more. The reward itself meets the other half of the or, gems at 100, while its
  // milestone is being paid.
  player.SetCounter("points", 20);
  EXPECT_EQ(player.Counter("gems"), 111) << "a reward that meets the trigger again is paid once";
  EXPECT_EQ(hunt.Milestones.Index.Value(), 3);

  for (const int time : {1030, 1040}) {
    Reload(player, time);
    EXPECT_EQ(hunt.Milestones.Index.Value(), 3) << "a finished chain is not offered again in its round";
  }

  hunt.Seen.SetValue(true);
  player.SetTime(1100);
  EXPECT_FALSE(hunt.IsActive());
  EXPECT_FALSE(hunt.Seen.Value());
  EXPECT_EQ(player.Counter("points"), 0);
  // 5 points would be enough for the first milestone, but in the gap none of them listens. The
  // round from 1150 begins the chain anew, so the same 5 points pay 1 gem there. The third
  // milestone, met by the gems already held, has to wait for the second.
  player.SetCounter("points", 5);
  EXPECT_EQ(player.Counter("gems"), 111);

  player.SetTime(1150);
  player.SetCounter("points", 5);
  EXPECT_EQ(player.Counter("gems"), 112);
  // The requirement wants exactly 0, so this closes the event in the middle of its round, and the
  // close reward is paid as at a round's end.
  player.SetCounter("allowed", 1);
  EXPECT_FALSE(hunt.IsActive());
  EXPECT_EQ(player.Counter("opened"), 2);
  EXPECT_EQ(player.Counter("closed"), 2);
}

TEST(LiveEvents, AChainThatHasBecomeShorterIsDoneForWhoeverWasPastItsEnd) {
  // Milestone i pays one gem at i points. Braces are doubled because fmt::format takes single ones
  // for placeholders.
  const auto withMilestones = [](int count) {
    std::string milestones;
    for (int i = 1; i <= count; ++i)
      milestones +=
          fmt::format(R"({}[{{"have_amount": ["points", {}]}}, {{"counter": ["gems", 1]}}])", i > 1 ? "," : "", i);
    return fmt::format(R"("events": {{"hunt": {{"pve_event": {{
      "requirement": "true", "schedule": "often", "counter": "points", "milestones": [{}]}}}}}})",
                       milestones);
  };
  TestPlayer before = WithSchedule(withMilestones(5));
  before.SetTime(1010);
  before.SetCounter("points", 3);
  // The saved state has 3 of 5 milestones paid. Where the chain now has 2 or 3, that is at or past
  // its end, and 9 points pay nothing more, which leaves 3 gems. With 4 the last one is still open
  // and makes it 4.
  for (const int count : {2, 3, 4}) {
    TestPlayer player = WithSchedule(withMilestones(count));
    player.User.DeactivateAll();
    ASSERT_TRUE(player.User.ReadValue(before.User.WriteValue()));
    player.User.ActivateAll();
    player.SetCounter("points", 9);
    EXPECT_EQ(player.Counter("gems"), std::max(count, 3));
    EXPECT_NO_THROW(player.Image());
  }
}

TEST(LiveEvents, RoundsThatArePlayedLeaveNothingBehind) {
  TestPlayer player = WithSchedule(R"("events": {"hunt": {"pve_event": {
    "requirement": "true", "schedule": "often", "counter": "points",
    "milestones": [[{"have_amount": ["points", 5]}, {"counter": ["gems", 1]}],
                   [{"increase_counter": ["points", 5]}, {"counter": ["gems", 1]}],
                   [{"or": [[{"have_amount": ["points", 20]}]]}, {"counter": ["gems", 1]}]]}}})");
  std::int64_t time = 1000;
  // The time lives outside the lambda, so the second call goes on where the first one ended, one
  // period of 150 per round. The second milestone counts from the 5 points at which it starts, so
  // it needs 10, and 15 meets it. That makes 3 gems a round and 330 for 110 rounds.
  const auto play = [&](int rounds) {
    for (; rounds > 0; --rounds, time += 150) {
      player.SetTime(time);
      for (const int points : {5, 15, 20}) player.SetCounter("points", points);
    }
  };
  play(10);
  // Ten rounds come first, so that what is allocated once is already there. The next hundred
  // together must add less than 10'000 bytes, which is under 100 bytes a round.
  const std::size_t before = Engine::BytesInUse();
  play(100);
  EXPECT_EQ(player.Counter("gems"), 330);
  EXPECT_LT(Engine::BytesInUse(), before + 10'000);
}

TEST(LiveEvents, ThoseOnAScheduleAreResetWhenItMovedOnMeanwhile) {
  TestPlayer player = WithSchedule(R"(
    "tournaments": {"cup": ["race", "points", "empty", []]},
    "events": {
      "race": {"tournament_event": {"requirement": "true", "schedule": "often", "tournament": "cup", "milestones": []}},
      "season": {"album_event": {"requirement": "true", "schedule": "often", "albums": [],
                                 "reset_reward": {"counter_set": ["gems", 0]}}}})");
  player.SetTime(1000);
  player.Award(R"([{"counter": ["points", 7]}, {"counter": ["gems", 7]}])");
  // 1099 still belongs to the first round and keeps both counters. 1160 lies in the second, so on
  // activation the events must notice that their round is over, though they are active before and
  // after: the tournament clears its counter, and the album event's reset reward sets gems to 0.
  for (const auto& [time, kept] : {std::pair{1099, 7}, {1160, 0}}) {
    Reload(player, time);
    EXPECT_EQ(player.Counter("points"), kept);
    EXPECT_EQ(player.Counter("gems"), kept);
    EXPECT_TRUE(player.IsMet(R"([{"event_active": ["race"]}, {"event_active": ["season"]}])"));
  }

  // Switching the event off isn't a reset: gems keep the 7 just added. Prolonging an album event,
  // which has no timer here, neither fails nor brings it back.
  player.Award(
      R"([{"counter": ["gems", 7]}, {"set_event_state": ["season", false]}, {"mini_event_prolong": ["season", 5]}])");
  EXPECT_FALSE(player.User.GetEvent("season").IsActive());
  EXPECT_EQ(player.Counter("gems"), 7);
}

TEST(LiveEvents, AClockThatJumpsOverTheGapComesToTheSameAsOneThatWalks) {
  // The second path goes from one round into the next without a stop in the gap. It still has to
  // close once and open again, with both counters back at 0. The 7 points paid a gem in the first
  // round, so the 5 at the end bring the second.
  for (const auto& times : {std::vector{1100, 1150, 1160}, std::vector{1160}}) {
    TestPlayer player = WithSchedule(R"(
      "tournaments": {"cup": ["race", "allowed", "empty", []]},
      "events": {
        "race": {"tournament_event": {"requirement": "true", "schedule": "often", "tournament": "cup", "milestones": []}},
        "hunt": {"pve_event": {"requirement": "true", "schedule": "often", "counter": "points",
                               "open_reward": {"counter": ["opened", 1]}, "close_reward": {"counter": ["closed", 1]},
                               "milestones": [[{"have_amount": ["points", 5]}, {"counter": ["gems", 1]}]]}}})");
    player.SetTime(1000);
    player.Award(R"([{"counter": ["points", 7]}, {"counter": ["allowed", 7]}])");
    for (const int time : times) player.SetTime(time);
    EXPECT_TRUE(player.IsMet(R"([{"event_active": ["race"]}, {"event_active": ["hunt"]}])"));
    EXPECT_EQ(player.Counter("points") + player.Counter("allowed"), 0);
    EXPECT_EQ(player.Counter("opened"), 2);
    EXPECT_EQ(player.Counter("closed"), 1);
    player.SetCounter("points", 5);
    EXPECT_EQ(player.Counter("gems"), 2);
  }
}

TEST(LiveEvents, AMiniEventIsOpenWhileItsCounterHoldsTime) {
  TestPlayer player = WithSchedule(R"("events": {"rush": {"mega_heist_event": {
    "requirement": "true", "timer": "timer", "schedule": "often", "duration": 30,
    "add_time_by_schedule_requirement": {"amount": ["equal", "allowed", 1]}}}})");
  // At 1010 the requirement becomes true within a round and adds the duration of 30. At 1020, 20
  // are left and 15 come on top, so the event ends at 1055. At 1100 the requirement becomes true
  // again, but in the gap, and adds nothing. The round that opens at 1150 finds it met and adds
  // 30.
  const struct {
    int Time;
    const char* Reward;
    int Left;
  } steps[] = {
      {1000, "[]", 0},
      {1010, R"({"counter_set": ["allowed", 1]})", 30},
      {1020, R"({"mini_event_prolong": ["rush", 15]})", 35},
      {1055, "[]", 0},
      {1100, R"([{"counter_set": ["allowed", 0]}, {"counter_set": ["allowed", 1]}])", 0},
      {1150, "[]", 30},
  };
  EventData& rush = player.User.GetEvent("rush");
  for (const auto& step : steps) {
    SCOPED_TRACE(step.Time);
    player.SetTime(step.Time);
    player.Award(step.Reward);
    EXPECT_EQ(rush.IsActive(), step.Left > 0);
    // A reload at the same moment must leave the time as it is, without adding the duration a
    // second time for a round already counted.
    Reload(player, step.Time);
    EXPECT_EQ(rush.GetRemainingTime(), step.Left);
  }
}

TEST(Offers, CountPurchasesUntilTheirOwnReset) {
  TestPlayer player = WithSchedule(R"(
    "products": {"chest": ["empty"]},
    "offers": {"plain": {"default": {"product": "chest"}},
               "limited": {"limited": {"product": "chest", "schedule": "often"}},
               "gift": {"gift": {"product": "chest", "counter": "points", "counterInterval": 60}}},
    "offer_collections": {"chain": {"schedule": "often", "offer_ids": ["plain", "gift"],
                                    "requirement": {"amount": ["equal", "allowed", 0]}}})");
  const auto bought = [&] {
    std::vector<std::int64_t> amounts;
    for (const auto& [description, offer] : player.User.Offers()) amounts.push_back(offer.BoughtAmount.Value());
    return amounts;
  };
  using Amounts = std::vector<std::int64_t>;
  // Reload reads into the same user, so this reference goes on showing the live index.
  const IntData& index = player.User.GetOfferCollection("chain").CurrentIndex;
  const char* waiting = R"({"product_waiting_action": ["chest"]})";
  player.SetTime(1000);

  ReceiptData receipt;
  receipt.OfferId.SetValue("plain");
  player.User.GetProduct("chest").SetReceipt(receipt);
  EXPECT_TRUE(player.IsMet(waiting));
  // One completed purchase counts for the three offers, as they share the product, although the
  // receipt names plain. It also sets the gift's counter to its interval of 60, and the gift is
  // free again when that counter is at 0.
  player.Award(R"([{"complete_product_action": ["chest"]}, {"change_product_available": ["chest", false]},
                   {"offer_collection_index": ["chain", 2]}])");
  EXPECT_FALSE(player.IsMet(waiting));
  EXPECT_FALSE(player.User.GetProduct("chest").IsAvailable.Value());
  EXPECT_EQ(player.Counter("points"), 60);

  Reload(player, 1050);
  EXPECT_EQ(bought(), (Amounts{1, 1, 1}));
  EXPECT_EQ(index.Value(), 2);
  player.SetCounter("points", 0);
  EXPECT_EQ(bought(), (Amounts{1, 1, 0})) << "the countdown outlasts a session";

  // While its requirement isn't met, the collection keeps its index of 2 even as the round ends,
  // and goes back to 0 once it is met again. The limited offer waits for the next round: 1150
  // clears its amount, and the reward clears that of plain, which has no schedule.
  player.SetCounter("allowed", 1);
  player.SetTime(1100);
  EXPECT_EQ(bought(), (Amounts{1, 1, 0})) << "a gap resets nothing";
  EXPECT_EQ(index.Value(), 2);
  player.SetCounter("allowed", 0);
  EXPECT_EQ(index.Value(), 0);
  player.SetTime(1150);
  player.Award(R"({"reset_offer": ["plain"]})");
  EXPECT_EQ(bought(), (Amounts{0, 0, 0}));
}

TEST(Offers, AGiftComesBackByTheClockThoughNobodyLooks) {
  TestPlayer player(R"({"counters": {"wait": {"decay": {"decay_ms": 1000, "decay_amount": 1}}},
    "actions": {"empty": {}}, "products": {"chest": ["empty"]},
    "offers": {"gift": {"gift": {"product": "chest", "counter": "wait", "counterInterval": 60}}}})");
  player.Award(R"({"complete_product_action": ["chest"]})");
  // The counter starts at 60 and loses 1 per 1000 ms, so one is left at 59'000 and none at 60'000,
  // which gives the gift back.
  player.SetTime(59'000);
  EXPECT_EQ(player.User.GetOffer("gift").BoughtAmount.Value(), 1);
  player.SetTime(60'000);
  EXPECT_EQ(player.User.GetOffer("gift").BoughtAmount.Value(), 0);
}

TEST(Awards, LeaveAStateThatCanBeWritten) {
  // The chain has two offers, so 9 and -1 are no places in it, and the timer ends before time 0.
  // Such an award must neither throw nor leave a value that the binary image can't take.
  for (const char* reward : {R"({"offer_collection_index": ["chain", 9]})",
                             R"({"offer_collection_index": ["chain", -1]})", R"({"start_timer": ["early", -5000]})"}) {
    TestPlayer player =
        WithSchedule(R"("offer_collections": {"chain": {"schedule": "often", "offer_ids": ["a", "b"]}})");
    player.Award(reward);
    EXPECT_NO_THROW(player.Image()) << reward;
  }
}

TEST(Offers, AResourceRangeGivesTheValueOfTheNearestLandingBelow) {
  TestPlayer player(R"({"resource_ranges": {"supply": [[10, 20, 20, 30], [1, 2, 3, 4]], "short": [[10, 20], [1]]}})");
  // 5 lies below the first landing and gets the first value. 25 falls back to 20, which is listed
  // twice, and takes the first of the two, so 2 and not 3. 30 matches exactly.
  for (const auto& [landing, value] : {std::pair{5, 1}, {25, 2}, {30, 4}}) {
    EXPECT_EQ(GetRewardByLandingValue(player.User, "supply", landing), value);
  }
  // Landing 20 has index 1, but the range has a single value, so the uneven lists show up as an
  // error at the lookup.
  EXPECT_THROW(GetRewardByLandingValue(player.User, "short", 20), Framework::IndexError);
}

TEST(TimeRequirements, AreObservedAsTheClockMoves) {
  TestPlayer player = WithSchedule(R"("quests": {})");
  const auto schedule = player.Keep<RequirementPointer>(R"({"schedule": ["often"]})").Observe(player.User);
  const auto ended = player.Keep<RequirementPointer>(R"({"timer_end": ["tea"]})").Observe(player.User);
  const auto started = player.Keep<RequirementPointer>(R"({"timer_started": ["tea"]})").Observe(player.User);
  // The observers are declared after the player and so are destroyed before the state they watch.
  // They are activated before the timer exists, so its start and end have to reach them as
  // changes.
  for (StateObserver* observer : {schedule.get(), ended.get(), started.get()}) observer->Activate();

  EXPECT_FALSE(started->Value());
  player.Award(R"({"start_timer": ["tea", 1100]})");
  // A second start under the same id throws and leaves the first end time of 1100 in place, as the
  // loop shows.
  EXPECT_THROW(player.Award(R"({"start_timer": ["tea", 5]})"), Framework::DuplicateKeyError);
  // A round includes its start but not its end: 1099 is in, 1100 is out. The timer has ended from
  // 1100 on, yet it counts as started until it is removed.
  for (const auto& [time, isActive] :
       {std::pair{999, false}, {1000, true}, {1099, true}, {1100, false}, {1150, true}}) {
    player.SetTime(time);
    EXPECT_EQ(schedule->Value(), isActive) << time;
    EXPECT_EQ(player.IsMet(R"({"schedule": ["often"]})"), isActive) << time;
    EXPECT_EQ(ended->Value(), time >= 1100) << time;
    EXPECT_TRUE(started->Value());
  }
  player.Award(R"({"remove_timer": ["tea"]})");
  EXPECT_FALSE(started->Value());
}

TEST(StoryLines, OnlyCompletingAStepPaysAndMarksIt) {
  TestPlayer player(R"({
    "counters": {"gems": "default", "tutorial_end_ts": "default"},
    "story_line": {"main": ["empty"]},
    "story_line_steps": {"first": {"tutorial_story_line": {"reward": {"counter": ["gems", 1]}}},
                         "second": {"builder_story_line": {"reward": {"counter": ["gems", 10]}, "builder_id": "camp"}}}})");
  // Replacing first by second neither pays for first nor marks it as completed.
  player.Award(R"([{"set_story_line_step": ["main", "first"]}, {"set_story_line_step": ["main", "second"]}])");
  EXPECT_TRUE(player.IsMet(R"({"story_line_active": ["main", "second"]})"));
  EXPECT_FALSE(player.IsMet(R"({"story_line_active": ["main", "unknown"]})"));

  // The first completion pays 10 and ends the step, so the second one finds nothing to complete
  // and gems don't reach 20.
  player.Award(R"([{"complete_current_story_line_step": ["main"]}, {"complete_current_story_line_step": ["main"]}])");
  EXPECT_EQ(player.Counter("gems"), 10);
  EXPECT_FALSE(player.IsMet(R"({"story_line_active": ["main", "second"]})"));
  EXPECT_TRUE(player.IsMet(R"({"story_line_completed": ["second"]})"));
  EXPECT_FALSE(player.IsMet(R"({"story_line_completed": ["first"]})"));

  EXPECT_FALSE(player.IsMet(R"("tutorial_complete")"));
  // The counter serves as a mark: at 0 the tutorial isn't complete, and the 1 set here makes it
  // so.
  player.SetCounter("tutorial_end_ts", 1);
  EXPECT_TRUE(player.IsMet(R"("tutorial_complete")"));
}

}  // namespace

}  // namespace Zendrik::Shared
