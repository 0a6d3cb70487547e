/*
 * Checks what actions, prices, requirements and rewards do to a player, and how often they draw
 * from the dice stream. Each test makes its own TestPlayer, and the table tests make a new one for
 * each row, so no state passes between cases. Outcomes are read from the result objects, from the
 * counters and from Draws. The draws matter because client and server both carry out an action:
 * one draw more or less would change the rolls that follow.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Prices/AFKSkipPrice.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::Shared {

namespace {

using testing::ElementsAre;

// The start values lie near a limit or make changes easy to tell. For example, "supply" starts at
// 95 with a maximum of 100, so a gain of 10 shows as 5. "debt" may fall to -100, so a price can
// take it below zero.
constexpr std::string_view Configuration = R"({
  "randoms": {"dice": {}},
  "counters": {
    "supply": {"default": {"max_value": 100, "default_value": 95}},
    "debt": {"default": {"min_value": -100, "default_value": 5}},
    "ratio": {"double": {"default_value": 1.5}},
    "flag": {"bool": {"default_value": 1}},
    "energy": {"recovery": {"recovery_ms": 10, "recovery_amount": 1, "max_recovery_amount": 50}},
    "step": "default", "free_skip_afk_amount": "default", "bought_pay_skip_amount": "default",
    "raid_opponent_selector": {"default": {"default_value": 2}}, "heist_opponent_selector": "default",
    "tutorial_end_ts": "default"
  },
  "actions": {
    "buy": {"requirement": "stand", "price": {"counter": ["supply", 60]}, "reward": {"counter_set": ["step", "supply"]}},
    "twice": {"price": [{"counter": ["debt", 5]}, "free", {"counter": ["debt", 5]}]},
    "skip": {"price": "afk_price"}
  }
})";

// How often the stream has been drawn from.
int Draws(TestPlayer& player) {
  // Draws from a new stream until its seed equals that of the player's dice, and counts the steps.
  // This relies on the player's stream starting from the same seed. The limit of 99 ends the loop
  // if the seeds never meet.
  RandomData fresh("fresh");
  int draws = 0;
  for (; fresh.Seed() != player.User.GetRandom("dice").Seed() && draws < 99; ++draws) fresh.GetDouble();
  return draws;
}

TEST(Actions, CheckThenTellThenPayThenAward) {
  TestPlayer player(Configuration);
  const ActionDescription& buy = player.Configuration.Actions.Get("buy");
  std::vector<std::int64_t> seen;
  // Notes the balance at each event: 95 before the payment and 95 - 60 = 35 after it.
  const auto see = [&](const ActionDescription&, IUser&) { seen.push_back(player.Counter("supply")); };
  const Framework::Listener before(buy.OnCheckedBeforeMake, see), after(buy.OnMade, see);

  const IMakeResult made = player.Make("buy");
  EXPECT_EQ(Cast<const CounterPrice::Result>(*made.AsRight().PayResult).Amount, 60);
  EXPECT_EQ(player.Counter("step"), 35) << "the reward sees the payment";
  EXPECT_THROW(made.AsLeft(), Framework::InvalidCastError);

  const Framework::Bytes image = player.Image();
  // Now 35 is left and the price is 60. The requirement fails as well, and the result holds both
  // reasons.
  const IMakeResult refused = player.Make("buy");
  EXPECT_EQ(Cast<const AmountRequirement::CheckLeft>(refused.AsLeft().CheckRequirement.AsLeft()).First, 35);
  EXPECT_EQ(Cast<const CounterPrice::CheckLeft>(refused.AsLeft().CheckPrice.AsLeft()).Amount, 60);
  EXPECT_THROW(refused.AsRight(), Framework::InvalidCastError);
  // The image was taken before the refused attempt, so an empty difference means that a refusal
  // changes nothing.
  EXPECT_EQ(DifferenceOf(image, player.User), "");
  // Still two entries: a refused action raises neither event.
  EXPECT_THAT(seen, ElementsAre(95, 35));
}

// Each part of a composite price is checked by itself against the whole balance, not against what
// the parts before it leave. With a debt of 5, both prices of 5 pass, and paying them gives 5 - 5
// - 5 = -5.
TEST(Prices, EachSeeTheFullBalance) {
  TestPlayer player(Configuration);
  EXPECT_EQ(GetOfType<CounterPrice::Result>(*player.Make("twice").AsRight().PayResult).size(), 2u);
  EXPECT_EQ(player.Counter("debt"), -5);
  const IMakeResult refused = player.Make("twice");
  std::vector<bool> failed;
  for (const PriceResult& child : Cast<const CompositePrice::CheckLeft>(refused.AsLeft().CheckPrice.AsLeft()).Results)
    failed.push_back(child.IsLeft());
  // At -5 both counter prices fail, while "free" between them passes. The results keep the order
  // of the parts and include those that passed.
  EXPECT_THAT(failed, ElementsAre(true, false, true));
}

TEST(Prices, TakeFreeSkipsBeforeBoughtOnes) {
  TestPlayer player(Configuration);
  player.SetCounter("free_skip_afk_amount", 1);
  player.SetCounter("bought_pay_skip_amount", 1);
  EXPECT_TRUE(Exists<AFKSkipPrice::SuccessResult::Free>(*player.Make("skip").AsRight().PayResult));
  EXPECT_TRUE(Exists<AFKSkipPrice::SuccessResult::Pay>(*player.Make("skip").AsRight().PayResult));
  // With both counters used up, the refusal names the bought skips, the last ones tried.
  EXPECT_EQ(Cast<const CounterPrice::CheckLeft>(player.Make("skip").AsLeft().CheckPrice.AsLeft()).Counter.Id(),
            "bought_pay_skip_amount");
  // Paying without a check when no skip is left gives a FailResult and doesn't throw.
  EXPECT_TRUE(Exists<AFKSkipPrice::FailResult>(*AFKSkipPrice::Instance()->Pay(player.User)));
}

TEST(Requirements, Check) {
  // Each row has a requirement, whether it is met and how often it draws. "equal" and "not_equal"
  // allow a small difference, but the other comparisons don't: 1.000004 equals 1 and is also
  // greater than 1. The two numbers near 9007199254740992 would be the same as doubles, so they
  // must be compared as integers. A range contains its lower end but not its upper one. Bit
  // numbers wrap at 64: 64 means bit 0, and -1 means bit 63. In the last two rows the result is
  // settled early, yet the rest is still evaluated, which costs one draw.
  const std::tuple<std::string_view, bool, int> cases[] = {
      {R"({"amount": ["equal", 1.000004, 1]})", true, 0},
      {R"({"amount": ["not_equal", 1.000004, 1]})", false, 0},
      {R"({"amount": ["not_equal", {"div": [0, 0]}, 1]})", false, 0},
      {R"({"amount": ["greater", 1.000004, 1]})", true, 0},
      {R"({"amount": ["less_or_equal", 1.000004, 1]})", false, 0},
      {R"({"amount": ["greater_or_equal", "debt", 5]})", true, 0},
      {R"({"amount": ["less", 9007199254740992, 9007199254740993]})", true, 0},
      {R"({"range": [0, 10, 0]})", true, 0},
      {R"({"range": [0, 10, 10]})", false, 0},
      {R"({"bit_amount": [5, 64]})", true, 0},
      {R"({"bit_amount": [5, 1]})", false, 0},
      {R"({"bit_amount": [-9223372036854775808, -1]})", true, 0},
      {R"({"and": []})", true, 0},
      {R"({"or": []})", false, 0},
      {R"({"not": "stand"})", false, 0},
      {R"(["false", {"range": [0, 9, {"range": ["dice", 0, 5, true]}]}])", false, 1},
      {R"({"or": ["false", "true", {"range": [8, 9, {"range": ["dice", 0, 5, true]}]}]})", true, 1},
  };
  for (const auto& [json, isMet, draws] : cases) {
    TestPlayer player(Configuration);
    EXPECT_EQ(player.IsMet(json), isMet) << json;
    // Evaluating too little would go unnoticed in the result alone, as a skipped part changes only
    // the number of draws.
    EXPECT_EQ(Draws(player), draws) << json;
  }
}

TEST(Requirements, KeepEachFailureApart) {
  TestPlayer player(Configuration);
  // The same requirement object is checked twice, at 95 and at 7. The first result must keep its
  // 95, so a result can't live in the shared requirement.
  const RequirementPointer rich = AtLeast("supply", 99);
  const RequirementResult first = rich->Check(player.User);
  player.SetCounter("supply", 7);
  // Joining drops True and flattens the inner pair, so three parts remain: rich, LessThan and
  // rich.
  const RequirementResult second = (Requirement::True() & rich & (LessThan(1, 2) & rich))->Check(player.User);
  EXPECT_EQ(Cast<const AmountRequirement::CheckLeft>(first.AsLeft()).First, 95);
  const auto& results = Cast<const AndRequirement::CheckLeft>(second.AsLeft()).Results;
  ASSERT_EQ(results.size(), 3u);
  EXPECT_TRUE(results[1].IsRight());
  EXPECT_EQ(Cast<const AmountRequirement::CheckLeft>(results[2].AsLeft()).First, 7);
  // Joining with False gives False itself, not a pair.
  EXPECT_EQ(rich & Requirement::False(), Requirement::False());
}

// What the result tells of the counters, as "id difference>new value".
std::string Changes(const IAwardResult& result) {
  std::string text;
  ForEach<ICounterAwardResult>(result, [&](const ICounterAwardResult& change) {
    // The difference keeps its fraction, but the new value is a whole number: 1.5 + 0.75 = 2.25 is
    // written as "+0.75>2".
    text += fmt::format("{}{} {:+}>{}", text.empty() ? "" : ", ", change.Counter.Id(), change.GetDoubleDiff(),
                        change.GetLongValueNew());
  });
  return text;
}

// A new stream draws 0.1457..., then 0.6383...
TEST(Rewards, Award) {
  // Each row has a reward, the changes it reports and its draws. Adding stops at the maximum, but
  // setting doesn't: "supply" gets to 150. Bit 67 means bit 3, so a debt of 5 becomes 13. The
  // count 4294967298 is 2^32 + 2 and is cut to 32 bits, which leaves 2 rounds; the amount is read
  // anew in each, hence 5, 10, 20. If all weights are 0, "weight" gives nothing, while
  // "amount_weight" gives its last entry. An empty list doesn't draw at all.
  const std::tuple<std::string_view, std::string_view, int> cases[] = {
      {R"({"counter": ["supply", 10]})", "supply +5>100", 0},
      {R"({"counter_set": ["supply", 150]})", "supply +55>150", 0},
      {R"({"counter": ["ratio", 0.75]})", "ratio +0.75>2", 0},
      {R"({"counter_set": ["ratio", 0.25]})", "ratio -1.25>0", 0},
      {R"({"counter": ["flag", 1]})", "flag -1>0", 0},
      {R"([{"bit_counter_reward": ["debt", true, 67]}, {"bit_counter_reward": ["debt", false, 0]}])",
       "debt +8>13, debt -1>12", 0},
      {R"([{"reset_recovery_ts": "energy"}, {"counter": ["energy", 1]}])", "energy +35>35, energy +1>1", 0},
      {R"({"repeated_reward": [4294967298, {"counter": ["debt", "debt"]}]})", "debt +5>10, debt +10>20", 0},
      {R"({"requirement": ["false", {"counter": ["debt", 1]}]})", "", 0},
      {R"({"requirement": ["stand", {"counter": ["step", 1]}, {"counter": ["debt", 1]}]})", "step +1>1", 0},
      {R"({"selector_reward": ["flag", ["empty", {"counter": ["step", 2]}]]})", "step +2>2", 0},
      {R"({"repeated_reward": [2, {"probability": ["dice", 0.5, {"counter": ["step", 1]}]}]})", "step +1>1", 2},
      {R"({"weight": ["dice", [[0, {"counter": ["step", 1]}], [5, {"counter": ["step", 2]}]]]})", "step +2>2", 1},
      {R"({"weight": ["dice", [[0, {"counter": ["step", 1]}]]]})", "", 1},
      {R"({"weight": ["dice", []]})", "", 0},
      {R"({"amount_weight": ["dice", [["step", "empty"], [0, {"counter": ["step", 3]}]]]})", "step +3>3", 1},
      {R"({"weight_requirement": ["dice", [[99, "false", "empty"], [0, "true", {"counter": ["step", 4]}], [9, "false", "empty"]]]})",
       "step +4>4", 1},
  };
  for (const auto& [json, changes, draws] : cases) {
    // The clock stands at 35, which is the value that "reset_recovery_ts" reports.
    TestPlayer player(Configuration, 35);
    EXPECT_EQ(Changes(*player.Award(json)), changes) << json;
    EXPECT_EQ(Draws(player), draws) << json;
  }
}

// The period of this counter draws, so each read shows in the stream.
TEST(Rewards, ReadACounterAsOftenAsTheServerDoes) {
  // The number beside each reward is how often it reads "energy": setting the counter takes one
  // read, but adding to it takes three. Saving a read here would shift the dice stream against the
  // server's.
  const std::pair<std::string_view, int> cases[] = {
      {R"({"counter": ["energy", 1]})", 3},
      {R"({"counter_set": ["energy", 1]})", 1},
      {R"({"bit_counter_reward": ["energy", true, 0]})", 3},
      {R"({"limited_counter_reward": ["energy", 1, 9]})", 4},
      {R"({"reset_recovery_ts": "energy"})", 0},
      {R"({"sync_stash_counters": ["mine", ["energy"]]})", 1},
      {R"({"set_stash_counter_from_user": ["mine", "energy", 1]})", 2},
  };
  for (const auto& [json, reads] : cases) {
    TestPlayer player(R"({
      "randoms": {"dice": {}},
      "stashes": {"mine": {}},
      "counters": {"energy": {"recovery": {
        "recovery_ms": {"range": ["dice", 10, 20, true]}, "recovery_amount": 1, "max_recovery_amount": 50}}}
    })");
    player.Award(json);
    EXPECT_EQ(Draws(player), reads) << json;
  }
}

TEST(Rewards, NameWhatIsWrong) {
  TestPlayer player(Configuration);
  EXPECT_EQ(ErrorOf([&] { player.Award(R"({"repeated_reward": [-1, "empty"]})"); }), "Size can't be negative");
  // The selector counts from 0, so with one reward the index 1 is already out of range.
  EXPECT_EQ(ErrorOf([&] { player.Award(R"({"selector_reward": [1, ["empty"]]})"); }),
            "Invalid amount: 1, rewards count: 1");
  EXPECT_THROW(player.Award(R"({"weight_requirement": ["dice", [[1, "false", "empty"]]]})"),
               Framework::NullArgumentError);
  // The draw belongs to "weight_requirement", which draws before it finds that no entry is
  // allowed. The two errors above come without a draw.
  EXPECT_EQ(Draws(player), 1);
}

TEST(Rewards, CompleteTheTutorial) {
  TestPlayer player(Configuration, 777);
  player.Award(R"("complete_tutorial")");
  // The selector starts at 2 in the configuration, so 0 shows that the reward has set it.
  EXPECT_EQ(player.Counter("raid_opponent_selector"), 0);
  EXPECT_EQ(player.Counter("tutorial_end_ts"), 777);
}

TEST(Rewards, TellWhatTheyWouldGive) {
  TestPlayer player(Configuration);
  // The requirement is never met, so the reward that is due is the second one, with 1.
  const auto branches = FromJson<RewardPointer>(
      R"({"requirement": ["false", {"counter": ["supply", 100]}, {"counter": ["supply", 1]}]})");
  const RewardPointer all =
      FromJson<RewardPointer>(R"([{"counter": ["supply", 10]}, {"counter": ["step", 2]}])") + Reward::Empty() +
      FromJson<RewardPointer>(R"([{"counter": ["supply", 5]}, {"counter_set": ["debt", 7]}])") + branches;
  using Is = CounterValue;
  // Sums the plain gains for each counter: 10 + 5 = 15. The "counter_set" and the gains behind a
  // requirement are left out.
  EXPECT_THAT(GetCountersValues(*all, player.User), ElementsAre(Is{"supply", 15}, Is{"step", 2}));
  // Here the branch that is due counts too: 10 + 5 + 1 = 16.
  EXPECT_EQ(GetCounterValue(*all, "supply", player.User), 16);
  EXPECT_THAT(GetCounterInfoFrom(*branches, player.User, false), ElementsAre(Is{"supply", 1}));
  // Gains are listed one by one here, not summed. Within a list the first branch is shown, with
  // 100, whereas the requirement alone, just above, gave the 1 that is due.
  EXPECT_THAT(GetCounterInfoFrom(*all, player.User, false),
              ElementsAre(Is{"supply", 10}, Is{"step", 2}, Is{"supply", 5}, Is{"debt", 7}, Is{"supply", 100}));
  EXPECT_EQ(TryGetFriendReferralCounters(Cast<const CompositeReward>(*all))->Rewards.size(), 2u);
  EXPECT_EQ(TryGetFriendReferralCounters(CompositeReward({branches})), nullptr);
  // The gains of 10, 2, 5 and 100 don't pass the condition, so the search has to go into the
  // second branch. It returns the very object in the tree, not a copy.
  EXPECT_EQ(
      TryGet<CounterReward>(*all, [&](const CounterReward& gain) { return gain.Amount->GetLong(player.User) < 2; }),
      Cast<const RequirementReward>(*branches).FalseReward.get());

  const auto offer = FromJson<RewardPointer>(R"([
      {"requirement": ["false", {"counter": ["supply", 100]}, {"repeated_reward": [2, {"counter": ["supply", 1]}]}]},
      {"weight": ["dice", [[1, {"counter": ["supply", 50]}], [1, {"counter": ["supply", 1000]}]]]},
      {"repeated_reward": [{"range": ["dice", 1, 9, true]}, {"counter": ["supply", 3]}]},
      {"repeated_reward": [{"ceiling": {"requirement": ["true", {"range": ["dice", 1, 9, true]}, 1]}},
                           {"counter": ["supply", 3]}]}, "empty",
      {"requirement": [{"not": [{"amount": ["less", {"range": ["dice", 1, 9, true]}, 5]}]}, {"counter": ["supply", 7]},
                       "empty"]}])");
  std::string amounts;
  // Parts that don't depend on the dice are opened: the unmet requirement leads to a reward
  // repeated twice, which gives "11". The four parts whose outcome, count or condition draws stay
  // whole and show as "?". "empty" adds nothing.
  for (const Reward* part : GetDueParts(*offer, player.User)) {
    const auto* const gain = dynamic_cast<const CounterReward*>(part);
    amounts += gain ? std::to_string(gain->Amount->GetLong(player.User)) : "?";
  }
  EXPECT_EQ(amounts, "11????");

  const auto find = FromJson<RewardPointer>(R"([
      {"counter": ["supply", {"add": [10, {"range": ["dice", 3, 9, true]}]}]},
      {"requirement": [{"amount": ["less", {"range": ["dice", 1, 9, true]}, 5]}, {"counter": ["supply", 7]}, "empty"]}])");
  // 13 is 10 + 3. The 7 isn't added, as its requirement depends on the dice, but the list below
  // does name it.
  EXPECT_EQ(GetCounterValue(*find, "supply", player.User), 13);
  EXPECT_THAT(GetCounterInfoFrom(*find, player.User), ElementsAre(Is{"supply", 13}, Is{"supply", 7}));
  EXPECT_EQ(Draws(player), 0) << "looking must not change the next roll";
}

}  // namespace

}  // namespace Zendrik::Shared
