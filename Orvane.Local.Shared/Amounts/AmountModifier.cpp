#include "Orvane.Local.Shared/Amounts/AmountModifier.h"

#include <algorithm>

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

// The caller may have given fixed numbers that replace certain counters, or all random ranges.
std::int64_t AmountModifier::GetAmountValue(const Amount& amount, IUser& user) const {
  const std::type_info& kind = typeid(amount);
  if (const auto* const pair = dynamic_cast<const PairAmount*>(&amount)) {
    const std::int64_t first = GetAmountValue(*pair->First, user);
    const std::int64_t second = GetAmountValue(*pair->Second, user);
    if (kind == typeid(MinAmount)) return std::min(first, second);
    if (kind == typeid(MaxAmount)) return std::max(first, second);
    return static_cast<const BinaryOperatorAmount&>(amount).Execute(first, second);
  }
  const auto* const choice = dynamic_cast<const ChoosingAmount*>(&amount);
  if (choice && !choice->IsChoiceDrawn()) return GetAmountValue(choice->GetAmount(user), user);

  if (const auto* const counter = dynamic_cast<const CounterAmount*>(&amount)) {
    for (const auto& [replacedId, value] : _counters) {
      if (replacedId == counter->Counter) return value;
    }
    return amount.GetLong(user);
  }

  if (kind == typeid(RandomRangeAmount)) return _range ? *_range : amount.GetLong(user);
  if (!amount.IsDrawn()) return amount.GetLong(user);
  if (const auto* const rounded = dynamic_cast<const CeilingAmount*>(&amount)) {
    return GetAmountValue(*rounded->Amount, user);
  }

  // Chance will choose one of several amounts, and only when the player gets it. Until then, the least counts.
  std::optional<std::int64_t> least;
  amount.ForEachChild([&](const Amount& option) {
    const std::int64_t value = GetAmountValue(option, user);
    least = std::min(least.value_or(value), value);
  });
  return least.value_or(0);
}

}  // namespace Zendrik::Shared
