#pragma once

#include <optional>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Evaluates an amount for a screen, in whole numbers, with some leaves replaced so that nothing is drawn:
//
//   AmountModifier().IgnoreCounterAmount("rate", 1).IgnoreRandomRangeAmount(1).GetAmountValue(*reward.Amount, user)
//
// Of two rules for the same leaf the first holds.
class AmountModifier {
 public:
  AmountModifier& IgnoreCounterAmount(std::string counterId, std::int64_t replaceValue);
  AmountModifier& IgnoreRandomRangeAmount(std::int64_t replaceValue);

  // Knows constants, counters, ranges, sums, products and quotients; another kind throws a NotSupportedError.
  std::int64_t GetAmountValue(const Amount& amount, IUser& user) const;

 private:
  std::vector<std::pair<std::string, std::int64_t>> _counters;
  std::optional<std::int64_t> _range;
};

}  // namespace Zendrik::Shared
