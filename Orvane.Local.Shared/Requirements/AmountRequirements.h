#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct AmountComparisonRules {
  std::string_view NotId;  // of the opposite
  bool (*CompareLongs)(std::int64_t first, std::int64_t second);
  bool (*CompareDoubles)(double first, double second);
};
using AmountComparison = StaticItem<struct AmountComparisons, AmountComparisonRules>;
struct AmountComparisons : Enum<AmountComparison> {
  AmountComparisons();

  // Doubles are equal when less than 0.00001 lies between them; the others compare exactly.
  AmountComparison Equal, NotEqual, Greater, GreaterOrEqual, Less, LessOrEqual;
};

// Compares as doubles when either amount is one.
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
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<AmountRequirement> fields);
};

// For code: AtLeast("auto_roll_enabled", 1).
RequirementPointer AtLeast(AmountPointer first, AmountPointer second);
RequirementPointer LessThan(AmountPointer first, AmountPointer second);

// From Min up to, not including, Max.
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
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RangeRequirement> fields);
};

// A bit of the mask is set; the index counts modulo 64.
struct BitAmountRequirement final : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(std::int64_t mask, std::int32_t index) : Mask(mask), Index(index) {}

    std::int64_t Mask;
    std::int32_t Index;
  };

  AmountPointer Mask;
  AmountPointer Index;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BitAmountRequirement> fields);
};

// The player has no steps left to walk.
struct StandRequirement final : Singleton<StandRequirement, Requirement> {
  RequirementResult Check(IUser& user) const override { return _noSteps->Check(user); }
  void CollectInfluences(IUser& user, Influences& influences) const override {
    _noSteps->CollectInfluences(user, influences);
  }

 private:
  RequirementPointer _noSteps = LessThan("step", 1);
};

}  // namespace Zendrik::Shared
