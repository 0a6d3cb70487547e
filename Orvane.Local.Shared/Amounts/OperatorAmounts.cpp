/*
 * Works out constants, operators and choices, mostly by asking the operands and combining their
 * numbers. A caller picks GetLong or GetDouble; the operators that keep fractions first ask
 * IsDouble which way to calculate, so that whole numbers don't pass through a double and lose
 * digits. Asking isn't free: a ChoosingAmount chooses anew on each call, even for IsDouble, so a
 * change in the number or order of calls can change what is drawn.
 */
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"

#include <fmt/format.h>

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"

namespace Zendrik::Shared {

using Framework::ToInteger;

void LongPrimitiveAmount::DeclareFields(Fields<LongPrimitiveAmount> fields) {
  fields("value", &LongPrimitiveAmount::Value, 0);
}

std::int64_t DoublePrimitiveAmount::GetLong(IUser&) const {
  return ToInteger(Value);
}

void DoublePrimitiveAmount::DeclareFields(Fields<DoublePrimitiveAmount> fields) {
  fields("value", &DoublePrimitiveAmount::Value, 0);
}

void PairAmount::CollectInfluences(IUser& user, Influences& influences) const {
  First->CollectInfluences(user, influences);
  Second->CollectInfluences(user, influences);
}

void PairAmount::ForEachChild(FunctionRef<void(const Amount&)> visit) const {
  visit(*First);
  visit(*Second);
}

// The order matters, as a list in the configuration fills the fields in turn: {"sub": [0.5, 5]} is
// -4.5, not 4.5.
void PairAmount::DeclareFields(Fields<PairAmount> fields) {
  fields("first", &PairAmount::First);
  fields("second", &PairAmount::Second);
}

bool BinaryOperatorAmount::IsDouble(IUser& user) const {
  // The second operand isn't asked if the first may have a fraction. Asking both regardless could
  // add a draw.
  return First->IsDouble(user) || Second->IsDouble(user);
}

// A fraction is only cut off at the end: 1.5 * 2 is 3.
std::int64_t BinaryOperatorAmount::GetLong(IUser& user) const {
  if (IsDouble(user)) return ToInteger(GetDouble(user));

  const std::int64_t first = First->GetLong(user);
  const std::int64_t second = Second->GetLong(user);
  return Execute(first, second);
}

double BinaryOperatorAmount::GetDouble(IUser& user) const {
  const double first = First->GetDouble(user);
  const double second = Second->GetDouble(user);
  return Execute(first, second);
}

std::int64_t DivAmount::Execute(std::int64_t first, std::int64_t second) const {
  // GetLong never gets here, because IsDouble is always true for a quotient, but AmountModifier
  // does. The tests expect 0 for 5 / 0, which a plain division would leave undefined.
  return Divide(first, second);
}

std::int64_t RemainderAmount::Execute(std::int64_t first, std::int64_t second) const {
  return Remainder(first, second);
}

double RemainderAmount::Execute(double first, double second) const {
  // The result has the sign of the first operand: -7 and 2 give -1. A second operand of 0 gives
  // NaN.
  return std::fmod(first, second);
}

std::int64_t WholePairAmount::GetLong(IUser& user) const {
  const std::int64_t first = First->GetLong(user);
  const std::int64_t second = Second->GetLong(user);
  return Execute(first, second);
}

std::int64_t CeilingAmount::GetLong(IUser& user) const {
  // A whole operand is already its own ceiling, and stays exact beyond 2^53. For a fraction, -2.75
  // becomes -2 and 3.5 becomes 4.
  return Amount->IsDouble(user) ? ToInteger(GetDouble(user)) : Amount->GetLong(user);
}

double CeilingAmount::GetDouble(IUser& user) const {
  return std::ceil(Amount->GetDouble(user));
}

void CeilingAmount::DeclareFields(Fields<CeilingAmount> fields) {
  fields("amount", &CeilingAmount::Amount);
}

const Amount& SelectorAmount::GetAmount(IUser& user) const {
  // The cast comes before the check and keeps the low 32 bits, so 4294967297 selects Values[1].
  const auto index = static_cast<std::int32_t>(Selector->GetLong(user));
  if (index < 0 || index >= std::ssize(Values)) {
    throw Framework::ArgumentError(fmt::format("Invalid selector: {0}, amounts count: {1}", index, Values.size()));
  }
  return *Values[static_cast<std::size_t>(index)];
}

void SelectorAmount::ForEachChild(FunctionRef<void(const Amount&)> visit) const {
  // The selector is left out, since AmountModifier takes the least child if the choice is drawn.
  // With a selector of 0 and the single value 5, it would show 0 instead of 5. IsChoiceDrawn
  // covers the selector's own draws.
  for (const AmountPointer& value : Values) visit(*value);
}

void SelectorAmount::DeclareFields(Fields<SelectorAmount> fields) {
  fields("selector", &SelectorAmount::Selector);
  fields("values", &SelectorAmount::Values);
}

void RequirementAmount::CollectInfluences(IUser& user, Influences& influences) const {
  Requirement->CollectInfluences(user, influences);
  // Both amounts count, whichever is chosen now, because the requirement may choose the other one
  // later.
  TrueAmount->CollectInfluences(user, influences);
  FalseAmount->CollectInfluences(user, influences);
}

void RequirementAmount::ForEachChild(FunctionRef<void(const Amount&)> visit) const {
  visit(*TrueAmount);
  visit(*FalseAmount);
}

void RequirementAmount::DeclareFields(Fields<RequirementAmount> fields) {
  fields("requirement", &RequirementAmount::Requirement);
  fields("true", &RequirementAmount::TrueAmount);
  fields("false", &RequirementAmount::FalseAmount);
}

}  // namespace Zendrik::Shared
