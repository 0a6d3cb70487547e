/*
 * Checks amounts, counters and random streams against fixed numbers, with players made from a
 * small configuration written as JSON. Amounts are evaluated with a known seed, so that each draw
 * is predictable, and the seed afterwards tells whether anything was drawn. The same amounts are
 * also worked out for screens, which must leave the seed alone. The counter tests move the
 * player's clock by hand, and the stream tests pin exact results, as client and server must draw
 * alike.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <string>

#include "Orvane.Local.Shared/Amounts/AmountModifier.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::Shared {

namespace {

// The values are picked for their edges. The default of "ratio" is negative with a fraction, which
// tells cutting off (-2) from rounding down (-3). "capped" takes its lower limit from another
// counter, "last_afk_reset_skip" is 1 ms short of two days, and "stuck" has a recovery period of 0
// ms.
constexpr std::string_view Configuration = R"({
  "randoms": {"dice": {}},
  "counters": {
    "rate": {"default": {"default_value": 3}},
    "ratio": {"double": {"min_value": -10, "max_value": 2, "default_value": -2.75}},
    "flag": "bool",
    "capped": {"default": {"min_value": "rate", "max_value": 100}},
    "last_afk_reset_skip": {"default": {"default_value": 172799999}},
    "energy": {"recovery": {"default_value": 5, "recovery_ms": 60000, "recovery_amount": 1, "max_recovery_amount": 5}},
    "stuck": {"recovery": {"recovery_ms": 0, "recovery_amount": 0, "max_recovery_amount": 5}},
    "fuel": {"decay": {"min_value": -9, "decay_ms": 1000, "decay_amount": 2}}
  }
})";

// A new stream draws 0.1457..., then 0.6383...
TEST(Amounts, Evaluate) {
  struct Case {
    std::string_view Json;
    bool IsDouble;
    std::int64_t Long;
    double Double;
  };
  // Long isn't always Double without its fraction: 9223372036854775807 + 1 wraps around to MinLong
  // as a whole number but is 2^63 as a double, and the infinity of 1 / 0 becomes MaxLong. A range
  // may have IsDouble false and still return a fraction from GetDouble.
  const Case cases[] = {
      {R"({"add": ["rate", 4]})", false, 7, 7},
      {R"({"add": [9223372036854775807, 1]})", false, MinLong, 0x1p63},
      {R"({"sub": [0.5, 5]})", true, -4, -4.5},
      {R"({"mul": ["ratio", 2]})", true, -5, -5.5},
      {R"({"div": [-7, 2]})", true, -3, -3.5},
      {R"({"div": [1, 0]})", true, MaxLong, INFINITY},
      {R"({"rem": [-7, 2]})", false, -1, -1},
      {R"({"rem": [-9223372036854775808, -1]})", false, 0, 0},
      {R"({"rem": [7.5, 2]})", true, 1, 1.5},
      {R"({"min_amount": [2.9, 3]})", false, 2, 2},
      {R"({"max_amount": [2.5, "rate"]})", false, 3, 3},
      {R"({"ceiling": {"div": [7, 2]}})", false, 4, 4},
      {R"({"ceiling": "ratio"})", false, -2, -2},
      {R"({"selector_long_afk": [4294967297, [10, 20.5]]})", true, 20, 20.5},
      {R"({"requirement": ["false", 1, "ratio"]})", true, -2, -2.75},
      {R"({"range": ["dice", 0, 1000]})", false, 145, 145.7574994986368},
      {R"({"sub": [{"range": ["dice", 0, 1000, true]}, {"range": ["dice", 0, 1000, true]}]})", false, 145 - 638,
       145.7574994986368 - 638.3160691222209},
      {R"({"weight": ["dice", [[-5, 1], [2, 2], [10, 3.5]]]})", true, 2, 2},
      {R"({"amount_weight": ["dice", [[-5, 1], [2, 2], [10, 3]]]})", false, 3, 3},
      {R"({"amount_weight": ["dice", [[0, 1], ["flag", 2]]]})", false, 2, 2},
      {R"("now")", false, 1'700'000'000'000, 1.7e12},
      {R"("midnight_today")", false, 1'699'920'000'000, 1.69992e12},
      {R"("current_day_reset_skip")", false, 19675, 19675},
      {R"("last_day_reset_skip")", false, 1, 1},
  };
  TestPlayer player(Configuration, 1'700'000'000'000);
  RandomData& dice = player.User.GetRandom("dice");
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Json);
    const Amount& amount = player.Keep<AmountPointer>(test.Json);
    dice.SetSeed(0);
    EXPECT_EQ(amount.IsDouble(player.User), test.IsDouble);
    EXPECT_EQ(amount.GetLong(player.User), test.Long);
    // GetLong may have moved the stream on. Without the same seed again, the difference of two
    // ranges would use the third and fourth draw here, not 0.1457 and 0.6383.
    dice.SetSeed(0);
    EXPECT_DOUBLE_EQ(amount.GetDouble(player.User), test.Double);
  }
  // This stands outside the table because GetDouble gives NaN here, which equals nothing, not even
  // itself.
  EXPECT_EQ(player.Long(R"({"rem": [7, 0]})"), 7);
}

TEST(Amounts, NameWhatIsWrong) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"("gold")", "has not CounterDescription with id 'gold'"},
      {R"({"selector_long_afk": [-1, [1, 2]]})", "Invalid selector: -1, amounts count: 2"},
      {R"({"range": ["dice", 2, 1, true]})", "max must be >= min, random data: dice"},
      {R"({"weight": ["dice", []]})", "No amount to choose, random data: dice"},
      {R"({"recovery_ts": "rate"})", "Specified cast is not valid."},
  };
  TestPlayer player(Configuration);
  for (const auto& [json, error] : cases) EXPECT_EQ(ErrorOf([&] { player.Long(json); }), error);
  // The range and the weights are rejected before anything is drawn, so a failure doesn't shift
  // later rolls.
  EXPECT_EQ(player.User.GetRandom("dice").Seed(), 0);
}

TEST(Amounts, FoldConstantsThatCodeWrites) {
  TestPlayer player(Configuration);
  const auto expect = [&](const AmountPointer& amount, const std::type_info& kind, double value) {
    const Amount& made = *amount;
    EXPECT_EQ(typeid(made), kind) << value;
    EXPECT_EQ(made.GetDouble(player.User), value);
  };
  // The tolerance is 0.00001: 2.000004 is 0.000004 away from 2 and becomes whole, while 2.00002 is
  // 0.00002 away and keeps its fraction.
  expect(2.000004, typeid(LongPrimitiveAmount), 2);
  expect(2.00002, typeid(DoublePrimitiveAmount), 2.00002);
  // The product is calculated in doubles, but the constructor for doubles turns 2.0 into a whole
  // constant again.
  expect(AmountPointer(0.5) * 4, typeid(LongPrimitiveAmount), 2);
  expect(AmountPointer(1.25) + 1, typeid(DoublePrimitiveAmount), 2.25);
  // A counter can change, so this stays an operation, worked out as 3 - 1 on each evaluation.
  expect(AmountPointer("rate") - 1, typeid(SubAmount), 2);
}

TEST(Amounts, AreShownWithoutDrawing) {
  TestPlayer player(Configuration);
  // Of two replacements for the same counter the first holds, so "rate" counts as 1 and not 9.
  const auto modifier =
      AmountModifier().IgnoreCounterAmount("rate", 1).IgnoreCounterAmount("rate", 9).IgnoreRandomRangeAmount(10);
  const auto show = [&](std::string_view json) {
    return modifier.GetAmountValue(player.Keep<AmountPointer>(json), player.User);
  };
  // (1 + 5) * 10: "rate" is replaced, "energy" keeps its real 5, and the range becomes 10 because
  // its lower limit 0 is less.
  EXPECT_EQ(show(R"({"mul": [{"add": ["rate", "energy"]}, {"range": ["dice", 0, 99, true]}]})"), 60);
  EXPECT_EQ(show(R"({"range": ["dice", 700, 900, true]})"), 700);
  EXPECT_EQ(show(R"({"div": [5, 0]})"), 0);
  // max(7, 10) - 1 is 9.
  EXPECT_EQ(show(R"({"sub": [{"max_amount": [7, {"range": ["dice", 0, 99, true]}]}, "rate"]})"), 9);
  // Requirements see the real counters. "rate" is 3 there, so the range is chosen and shown as 10;
  // with the replacement 1 the requirement would fail and 3 be shown.
  EXPECT_EQ(show(R"({"requirement": [{"amount": ["greater", "rate", 1]}, {"range": ["dice", 0, 99, true]}, 3]})"), 10);
  // The weights come first in each pair. Chance decides between 800 and 50 * 1, so the lesser is
  // shown.
  EXPECT_EQ(show(R"({"weight": ["dice", [[1, 800], [1, {"mul": [50, "rate"]}]]]})"), 50);
  EXPECT_EQ(show(R"({"ceiling": {"mul": [80, {"range": ["dice", 0, 99, true]}]}})"), 800);
  EXPECT_EQ(player.User.GetRandom("dice").Seed(), 0);
}

TEST(Amounts, TellWhetherTheyDrawAndAreShownWithout) {
  TestPlayer player(Configuration);
  RandomData& dice = player.User.GetRandom("dice");
  // The final true makes the range move the stream on. Without it, as in the second case below,
  // the range reads the next number and leaves the seed as it is; it doesn't count as drawn, and
  // its real value 145 is shown.
  const std::string drawn = R"({"range": ["dice", 4, 9, true]})";
  // In the case with "sub", the range is subtracted and so taken at its greatest: (20 - 9) * 1.5
  // is 16.5, shown as 16. Where a requirement depends on a draw, the lesser of its two amounts is
  // shown.
  const std::pair<std::string, int> amounts[] = {
      {drawn, 4},
      {R"({"range": ["dice", 0, 1000]})", 145},
      {R"({"add": [1, )" + drawn + "]}", 5},
      {R"({"ceiling": )" + drawn + "}", 4},
      {R"({"mul": [{"sub": [20, )" + drawn + "]}, 1.5]}", 16},
      {R"({"weight": ["dice", [[1, 2], [3, 4]]]})", 2},
      {R"({"selector_long_afk": [{"min_amount": [0, )" + drawn + "]}, [5]]}", 5},
      {R"({"requirement": [{"amount": ["less", )" + drawn + ", 6]}, 2, 1]}", 1},
      {R"({"requirement": [{"not": [{"bit_amount": [)" + drawn + ", 3]}]}, 1, 2]}", 1},
  };
  for (const auto& [json, shown] : amounts) {
    const Amount& amount = player.Keep<AmountPointer>(json);
    dice.SetSeed(0);
    amount.GetLong(player.User);
    // Compares the claim with what happened: the seed is still 0 only if GetLong drew nothing.
    EXPECT_EQ(amount.IsDrawn(), dice.Seed() != 0) << json;
    dice.SetSeed(0);
    EXPECT_EQ(AmountToShow(amount, player.User), shown) << json;
    EXPECT_EQ(dice.Seed(), 0) << json;
  }
  EXPECT_TRUE(player.Keep<AmountPointer>(R"({"random_tile_weight_range_amount": ["dice", 1, 7]})").IsDrawn());
}

TEST(Counters, KeepTheirLimits) {
  TestPlayer player(Configuration);
  // Each entry holds the id, the amount set and the amount then read. "capped" can't go below the
  // 3 of "rate". "energy" may be set above its max_recovery_amount, which limits recovery only.
  const std::tuple<std::string_view, std::int64_t, std::int64_t> stores[] = {
      {"capped", 150, 100}, {"capped", 1, 3}, {"flag", 1, 1},  {"flag", 2, 0},
      {"ratio", 7, 7},      {"fuel", -4, 0},  {"energy", 8, 8}};
  for (const auto& [id, value, stored] : stores) {
    player.SetCounter(id, value);
    EXPECT_EQ(player.Counter(id), stored) << id;
  }
  // The upper limit of 2 applies to this setter, whereas the whole 7 above was kept.
  player.User.GetCounter<DoubleCounterData>("ratio").SetDoubleAmount(2.5);
  EXPECT_EQ(player.Double(R"("ratio")"), 2);

  // This lifts the lower limit of "capped" to 101, above its upper limit of 100. Setting it then
  // throws and leaves the earlier 3 in place.
  player.SetCounter("rate", 101);
  EXPECT_THROW(player.SetCounter("capped", 50), Framework::ArgumentError);
  EXPECT_EQ(player.Counter("capped"), 3);
}

TEST(Counters, CatchUpByWholePeriods) {
  TestPlayer player(Configuration, 300'000);
  const auto ts = [&] { return player.Long(R"({"recovery_ts": "energy"})"); };
  const auto end = [&] { return player.Long(R"({"recovery_end_time": "energy"})"); };
  // A full counter has nothing to recover, so there is no end time.
  EXPECT_EQ(end(), 0);
  player.SetCounter("energy", 2);
  player.SetCounter("fuel", 5);
  // Three are missing at 60'000 ms each: 300'000 + 180'000.
  EXPECT_EQ(end(), 480'000);

  player.SetTime(302'500);
  // Two whole periods of 1000 ms have passed, each taking 2: 5 - 4 is 1.
  EXPECT_EQ(player.Counter("fuel"), 1);
  // The third period ends here, counted from 300'000. Had the read at 302'500 started a new
  // period, nothing would be taken yet.
  player.SetTime(303'000);
  EXPECT_EQ(player.Counter("fuel"), 0) << "the half period counted";

  player.SetTime(359'999);
  EXPECT_EQ(player.Counter("energy"), 2);
  player.SetTime(420'500);
  // Recovery is worked out when the counter is read. That read adds two periods and moves the
  // start to 420'000, so the 500 ms left over aren't lost.
  EXPECT_EQ(ts(), 300'000) << "until it is read";
  EXPECT_EQ(player.Counter("energy"), 4);
  player.SetCounter("energy", 3);
  EXPECT_EQ(ts(), 420'000) << "the running period goes on";
  player.SetTime(9'000'000);
  EXPECT_EQ(player.Counter("energy"), 5);

  // A period of 0 ms must neither divide by zero nor fill the counter.
  EXPECT_EQ(player.Counter("stuck"), 0);
  EXPECT_EQ(player.Long(R"({"recovery_end_time": "stuck"})"), 0);
}

TEST(Counters, KeepTheirAmountsWhenAnUpdateChangesThem) {
  const std::string kinds[] = {
      R"("default")", R"("double")", R"("bool")",
      R"({"recovery": {"recovery_ms": 10, "recovery_amount": 1, "max_recovery_amount": 5, "max_value": 7}})",
      R"({"decay": {"decay_ms": 10, "decay_amount": 1}})"};
  const auto make = [](const std::string& kind) {
    return std::make_unique<TestPlayer>(fmt::format(R"({{"counters": {{"mine": {}}}}})", kind), /*time=*/1000);
  };
  // Goes through each pair of kinds, including a kind that stays the same. Both players are at
  // time 1000, so neither recovery nor decay can alter the 1 in between.
  for (const std::string& kind : kinds) {
    const auto before = make(kind);
    for (const int amount : {9, 1}) before->SetCounter("mine", amount);  // a full counter begins to recover
    for (const std::string& next : kinds) {
      const auto after = make(next);
      ASSERT_TRUE(after->User.ReadValue(before->User.WriteValue()));
      EXPECT_EQ(after->Counter("mine"), 1) << kind << " becomes " << next;
    }
  }

  // The amount survives a change of kind only within the new limits: 9 is cut to the max_value of
  // 7.
  const auto rich = make(kinds[0]), limited = make(kinds[3]);
  rich->SetCounter("mine", 9);
  ASSERT_TRUE(limited->User.ReadValue(rich->User.WriteValue()));
  EXPECT_EQ(limited->Counter("mine"), 7);
}

TEST(RandomStreams, DrawWhatTheServerDraws) {
  RandomData random("test");
  // With false, GetDouble leaves the stream where it is, so the next call returns the same number,
  // as a float, and then moves on.
  EXPECT_EQ(random.GetDouble(false), 0.1457574994986368);
  EXPECT_EQ(random.GetValue01(), 0.1457574963569641f);
  EXPECT_EQ(random.Seed(), -5266871216026138899);
  // The second draw, 0.6383, is taken of the six numbers 1 to 6: 1 + 3.8 is cut to 4.
  EXPECT_EQ(random.FromRange(1, 7), 4);
  EXPECT_EQ(random.Seed(), -5943561884580656571);
  // A draw is the seed times the generator's factor, divided by 2^64. With seed 1 that is the
  // factor itself: 0x2545F4914F6CDD1D / 2^64 is 0.14559...
  random.SetSeed(1);
  EXPECT_EQ(random.GetDouble(), 0.14559868381131788);
  EXPECT_EQ(random.Seed(), 33554433);
}

TEST(RandomStreams, ChooseWithinTheList) {
  RandomData random("test");
  const std::vector<int> none, one{7}, three{1, 2, 3};
  EXPECT_EQ(random.RandomElement(none), nullptr);
  EXPECT_EQ(*random.RandomElement(one), 7);
  EXPECT_EQ(random.Seed(), 0) << "neither draws";
  // Weights that are all 0 choose nothing, yet the draw has been made, unlike with an empty list.
  EXPECT_EQ(random.RandomByWeight(three, [](int) { return 0; }), nullptr);
  EXPECT_NE(random.Seed(), 0);

  // The seed whose product with the generator's factor is 2^64 - 1.
  constexpr std::uint64_t factor = 0x2545F4914F6CDD1D;
  std::uint64_t inverse = factor;
  // Newton's method for the inverse modulo 2^64. An odd number is its own inverse in the lowest 3
  // bits, and each round doubles the bits that are right: 6, 12, 24, 48, then all 64.
  for (int i = 0; i < 6; ++i) inverse *= 2 - factor * inverse;
  random.SetSeed(static_cast<std::int64_t>(-inverse));
  // 2^64 - 1 has more digits than a double holds, so the quotient rounds up to 1.0. The two
  // choices below rely on this.
  ASSERT_EQ(random.GetDouble(false), 1.0);
  // 1.0 * 3 would be index 3, one past the end; the last element is expected instead.
  EXPECT_EQ(*random.RandomElement(three, false), 3);
  // The draw reaches the full sum of 10, but must not fall to the last value, whose weight is 0.
  EXPECT_EQ(*random.RandomByWeight(three, [](int value) { return value == 3 ? 0 : 5; }), 2);
}

}  // namespace

}  // namespace Zendrik::Shared
