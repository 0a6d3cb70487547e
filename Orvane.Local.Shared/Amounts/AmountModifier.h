#pragma once

#include <optional>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Works out an amount for a screen, with fixed numbers in place of some counters and of all random ranges. A screen
// must not evaluate a random range itself: that would draw a random number, and the player's next roll would differ
// from the server's. This is the supply that a heist gives at a bet of 1:
//
//   AmountModifier().IgnoreCounterAmount("rate", 1).IgnoreRandomRangeAmount(1).GetAmountValue(*reward.Amount, user)
class AmountModifier {
 public:
  AmountModifier& IgnoreCounterAmount(std::string counterId, std::int64_t replaceValue);
  AmountModifier& IgnoreRandomRangeAmount(std::int64_t replaceValue);

  std::int64_t GetAmountValue(const Amount& amount, IUser& user) const;

 private:
  std::vector<std::pair<std::string, std::int64_t>> _counters;
  std::optional<std::int64_t> _range;
};

}  // namespace Zendrik::Shared
