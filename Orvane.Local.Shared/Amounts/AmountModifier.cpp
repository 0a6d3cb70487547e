#include "Orvane.Local.Shared/Amounts/AmountModifier.h"

#include "Orvane.Framework/Text/TypeName.h"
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
  const bool isOperation = kind == typeid(AddAmount) || kind == typeid(MulAmount) || kind == typeid(DivAmount);
  if (isOperation) {
    const auto& operation = static_cast<const BinaryOperatorAmount&>(amount);
    const std::int64_t first = GetAmountValue(*operation.First, user);
    const std::int64_t second = GetAmountValue(*operation.Second, user);
    return operation.Execute(first, second);
  }

  if (const auto* const counter = dynamic_cast<const CounterAmount*>(&amount)) {
    for (const auto& [replacedId, value] : _counters) {
      if (replacedId == counter->Counter) return value;
    }
    return amount.GetLong(user);
  }

  if (kind == typeid(RandomRangeAmount)) return _range ? *_range : amount.GetLong(user);
  if (Amount::IsPrimitive(&amount)) return amount.GetLong(user);
  throw Framework::NotSupportedError("Amount " + Framework::TypeName(kind) + " not supported.");
}

}  // namespace Zendrik::Shared
