#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct AmountComparisonRules {
  std::string_view NotId;  // the id of the opposite: "less_or_equal" for "greater"
  bool (*CompareLongs)(std::int64_t first, std::int64_t second);
  bool (*CompareDoubles)(double first, double second);
};
using AmountComparison = StaticItem<struct AmountComparisons, AmountComparisonRules>;
struct AmountComparisons : Enum<AmountComparison> {
  AmountComparisons();

  // Fractional numbers count as equal if they differ by less than 0.00001. All other comparisons are exact.
  AmountComparison Equal, NotEqual, Greater, GreaterOrEqual, Less, LessOrEqual;
};

// {"amount": ["greater", "supply", 1000]} is met while the player has more than 1000 supply. If either amount can have
// a fraction, both are compared with their fractions.
struct AmountRequirement final : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(const AmountComparison& comparison, double first, double second)
        : Comparison(comparison), First(first), Second(second) {}

    const AmountComparison& Comparison;
    double First;
    double Second;
  };

  AmountRequirement() = default;
  AmountRequirement(const AmountComparison& comparison, AmountPointer first, AmountPointer second)
      : Comparison(&comparison), First(std::move(first)), Second(std::move(second)) {}

  const AmountComparison* Comparison = nullptr;
  AmountPointer First;
  AmountPointer Second;

  RequirementResult Check(IUser& user) const override;
  bool IsDrawn() const override { return First->IsDrawn() || Second->IsDrawn(); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<AmountRequirement> fields);
};

// AtLeast("auto_roll_enabled", 1) is met while that counter is 1 or more.
RequirementPointer AtLeast(AmountPointer first, AmountPointer second);
RequirementPointer LessThan(AmountPointer first, AmountPointer second);

// Met while Value is at least Min, and less than Max.
struct RangeRequirement final : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(double min, double max, double value) : Min(min), Max(max), Value(value) {}

    double Min;
    double Max;
    double Value;
  };

  AmountPointer Min;
  AmountPointer Max;
  AmountPointer Value;

  RequirementResult Check(IUser& user) const override;
  bool IsDrawn() const override { return Min->IsDrawn() || Max->IsDrawn() || Value->IsDrawn(); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RangeRequirement> fields);
};

// Uses a number as a set of 64 flags, as BitCounterReward does, and is met while the flag with this index is set.
struct BitAmountRequirement final : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(std::int64_t mask, std::int32_t index) : Mask(mask), Index(index) {}

    std::int64_t Mask;
    std::int32_t Index;
  };

  AmountPointer Mask;
  AmountPointer Index;

  RequirementResult Check(IUser& user) const override;
  bool IsDrawn() const override { return Mask->IsDrawn() || Index->IsDrawn(); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BitAmountRequirement> fields);
};

// Met if the player has no steps left to walk, so that they stop on the current tile.
struct StandRequirement final : Singleton<StandRequirement, Requirement> {
  RequirementResult Check(IUser& user) const override { return _noSteps->Check(user); }
  void CollectInfluences(IUser& user, Influences& influences) const override {
    _noSteps->CollectInfluences(user, influences);
  }

 private:
  RequirementPointer _noSteps = LessThan("step", 1);
};

}  // namespace Zendrik::Shared
