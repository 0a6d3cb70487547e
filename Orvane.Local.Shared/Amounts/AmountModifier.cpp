#include "Orvane.Local.Shared/Amounts/AmountModifier.h"

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Randoms/RandomAmounts.h"

namespace Zendrik::Shared {

AmountModifier& AmountModifier::IgnoreCounterAmount(std::string counterId, std::int64_t replaceValue) {
  _counters.emplace_back(std::move(counterId), replaceValue);
  return *this;
}

AmountModifier& AmountModifier::IgnoreRandomRangeAmount(std::int64_t replaceValue) {
  if (!_range) _range = replaceValue;  // the first replacement holds
  return *this;
}

std::int64_t AmountModifier::GetAmountValue(const Amount& amount, IUser& user) const {
  return Framework::ToInteger(Evaluate(amount, user, /*isLeast=*/true).Value);
}

// Of what chance will decide, this takes the least value or the greatest.
AmountModifier::Number AmountModifier::Evaluate(const Amount& amount, IUser& user, bool isLeast) const {
  if (const auto* const pair = dynamic_cast<const PairAmount*>(&amount)) {
    // A difference or a quotient is least if its second operand is greatest.
    const bool isReversed = dynamic_cast<const SubAmount*>(pair) || dynamic_cast<const DivAmount*>(pair);
    const Number first = Evaluate(*pair->First, user, isLeast);
    const Number second = Evaluate(*pair->Second, user, isLeast != isReversed);

    const auto* const exact = dynamic_cast<const BinaryOperatorAmount*>(pair);
    if (exact && (first.HasFraction || second.HasFraction)) return {exact->Execute(first.Value, second.Value), true};
    const std::int64_t whole = pair->Execute(Framework::ToInteger(first.Value), Framework::ToInteger(second.Value));
    return {static_cast<double>(whole), false};
  }
  const auto* const choice = dynamic_cast<const ChoosingAmount*>(&amount);
  if (choice && !choice->IsChoiceDrawn()) return Evaluate(choice->GetAmount(user), user, isLeast);

  if (const auto* const counter = dynamic_cast<const CounterAmount*>(&amount)) {
    for (const auto& [replacedId, value] : _counters) {
      if (replacedId == counter->Counter) return {static_cast<double>(value), false};
    }
  }
  const auto* const range = dynamic_cast<const RandomRangeAmount*>(&amount);
  if (range && _range) {
    // The replacement is meant for factors, such as 0.8 to 1.2. But of 700 to 900 supplies, 700 are certain.
    const double least = Evaluate(*range->Min, user, /*isLeast=*/true).Value;
    return {std::max(least, static_cast<double>(*_range)), false};
  }
  if (!amount.IsDrawn()) return {amount.GetDouble(user), amount.IsDouble(user)};

  // A random range has its limits as children, and a draw has what it chooses from.
  std::optional<Number> end;
  amount.ForEachChild([&](const Amount& child) {
    const Number value = Evaluate(child, user, isLeast);
    if (!end || (isLeast ? value.Value < end->Value : value.Value > end->Value)) end = value;
  });
  return end.value_or(Number{});
}

}  // namespace Zendrik::Shared
