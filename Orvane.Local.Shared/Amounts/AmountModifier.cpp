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
  if (!_range) _range = replaceValue;
  return *this;
}

std::int64_t AmountModifier::GetAmountValue(const Amount& amount, IUser& user) const {
  const std::type_info& kind = typeid(amount);
  if (kind == typeid(AddAmount) || kind == typeid(MulAmount) || kind == typeid(DivAmount)) {
    const auto& operation = static_cast<const BinaryOperatorAmount&>(amount);
    const std::int64_t first = GetAmountValue(*operation.First, user);
    return operation.Execute(first, GetAmountValue(*operation.Second, user));
  }
  if (const auto* counter = dynamic_cast<const CounterAmount*>(&amount)) {
    for (const auto& [id, value] : _counters) {
      if (id == counter->Counter) return value;
    }
  } else if (kind == typeid(RandomRangeAmount)) {
    if (_range) return *_range;
  } else if (!Amount::IsPrimitive(&amount)) {
    throw Framework::NotSupportedError("Amount " + Framework::TypeName(kind) + " not supported.");
  }
  return amount.GetLong(user);
}

}  // namespace Zendrik::Shared
