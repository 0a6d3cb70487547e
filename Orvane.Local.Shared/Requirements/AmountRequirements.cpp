/*
 * Checks conditions on a player's amounts, and reports the numbers if a condition isn't met. Each
 * Check reads its amounts from the user and returns either an empty result or a CheckLeft with the
 * values it has read. AmountRequirement takes its test from the table of comparisons, which has
 * one function for whole numbers and one for doubles. CollectInfluences asks the same amounts that
 * Check reads, so a new amount in a requirement must be added to both.
 */
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"

#include <cmath>

namespace Zendrik::Shared {

namespace {

// Absorbs rounding: 0.1 + 0.2 isn't exactly 0.3 as a double, but the two still count as equal.
constexpr double EqualityTolerance = 0.00001;

// `notId` is the id of the opposite comparison.
template <class Test>
AmountComparisonRules SameForBoth(std::string_view notId, Test test) {
  // A generic lambda without captures converts to both function pointers, once with std::int64_t
  // and once with double. A capture would prevent this.
  return {.NotId = notId, .CompareLongs = test, .CompareDoubles = test};
}

}  // namespace

// Each NotId must name the exact opposite, so that one of the two is met for ordinary numbers.
// That is why Equal uses < and NotEqual uses >= with the same tolerance. The items are constructed
// in the order of their declaration in the header, not in the order of this list.
AmountComparisons::AmountComparisons()
    : Equal("equal", *this,
            {.NotId = "not_equal",
             .CompareLongs = [](std::int64_t a, std::int64_t b) { return a == b; },
             .CompareDoubles = [](double a, double b) { return std::abs(a - b) < EqualityTolerance; }}),
      NotEqual("not_equal", *this,
               {.NotId = "equal",
                .CompareLongs = [](std::int64_t a, std::int64_t b) { return a != b; },
                .CompareDoubles = [](double a, double b) { return std::abs(a - b) >= EqualityTolerance; }}),
      Greater("greater", *this, SameForBoth("less_or_equal", [](auto a, auto b) { return a > b; })),
      GreaterOrEqual("greater_or_equal", *this, SameForBoth("less", [](auto a, auto b) { return a >= b; })),
      Less("less", *this, SameForBoth("greater_or_equal", [](auto a, auto b) { return a < b; })),
      LessOrEqual("less_or_equal", *this, SameForBoth("greater", [](auto a, auto b) { return a <= b; })) {}

RequirementResult AmountRequirement::Check(IUser& user) const {
  if (!Comparison) throw Framework::NullArgumentError("An amount requirement has no \"operation\"");

  if (First->IsDouble(user) || Second->IsDouble(user)) {
    const double first = First->GetDouble(user);
    const double second = Second->GetDouble(user);
    if (Comparison->CompareDoubles(first, second)) return {};
    return std::make_unique<CheckLeft>(*Comparison, first, second);  // says why it isn't met
  }

  // Whole numbers are compared as such, because a double can't hold all of them above 2^53. Only
  // the report converts them: 9007199254740993 would appear there as 9007199254740992.
  const std::int64_t first = First->GetLong(user);
  const std::int64_t second = Second->GetLong(user);
  if (Comparison->CompareLongs(first, second)) return {};
  return std::make_unique<CheckLeft>(*Comparison, static_cast<double>(first), static_cast<double>(second));
}

void AmountRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  First->CollectInfluences(user, influences);
  Second->CollectInfluences(user, influences);
}

void AmountRequirement::DeclareFields(Fields<AmountRequirement> fields) {
  fields("operation", &AmountRequirement::Comparison);
  fields("first", &AmountRequirement::First);
  fields("second", &AmountRequirement::Second);
}

RequirementPointer AtLeast(AmountPointer first, AmountPointer second) {
  return std::make_shared<AmountRequirement>(AmountComparison::Enum().GreaterOrEqual, std::move(first),
                                             std::move(second));
}

RequirementPointer LessThan(AmountPointer first, AmountPointer second) {
  return std::make_shared<AmountRequirement>(AmountComparison::Enum().Less, std::move(first), std::move(second));
}

RequirementResult RangeRequirement::Check(IUser& user) const {
  const double min = Min->GetDouble(user);
  const double max = Max->GetDouble(user);
  const double value = Value->GetDouble(user);
  // With Min 10 and Max 20, 10 is met and 20 isn't, so a neighbouring range from 20 to 30 never
  // overlaps. If Min equals Max, no value is met.
  if (min <= value && value < max) return {};
  return std::make_unique<CheckLeft>(min, max, value);  // says why it isn't met
}

void RangeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  Min->CollectInfluences(user, influences);
  Max->CollectInfluences(user, influences);
  Value->CollectInfluences(user, influences);
}

void RangeRequirement::DeclareFields(Fields<RangeRequirement> fields) {
  fields("min", &RangeRequirement::Min);
  fields("max", &RangeRequirement::Max);
  fields("value", &RangeRequirement::Value);
}

RequirementResult BitAmountRequirement::Check(IUser& user) const {
  const std::int64_t mask = Mask->GetLong(user);
  const std::int64_t index = Index->GetLong(user);
  // The & 63 keeps the shift between 0 and 63, as a larger or negative one would be undefined.
  // With mask 5 (binary 101), index 2 gives 1 and is met, while index 1 gives 2, whose lowest bit
  // is 0.
  const bool isSet = (mask >> (index & 63)) & 1;  // index 64 is the same flag as 0
  if (isSet) return {};
  return std::make_unique<CheckLeft>(mask, static_cast<std::int32_t>(index));  // says why it isn't met
}

void BitAmountRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  Mask->CollectInfluences(user, influences);
  Index->CollectInfluences(user, influences);
}

void BitAmountRequirement::DeclareFields(Fields<BitAmountRequirement> fields) {
  fields("mask", &BitAmountRequirement::Mask);
  fields("index", &BitAmountRequirement::Index);
}

}  // namespace Zendrik::Shared
