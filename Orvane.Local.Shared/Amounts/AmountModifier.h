#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Works out an amount for a screen without drawing random numbers, or the player's next roll would differ from the
// server's. Whatever chance will decide has its least value.
//
// Counters can be replaced by fixed numbers. This is what a heist gives at a bet of 1:
//
//   AmountModifier{.Counters = {{"rate", 1}}, .LeastOfRange = 1}.GetAmountValue(*reward.Amount, user)
struct AmountModifier {
  std::vector<std::pair<std::string_view, std::int64_t>> Counters;
  // If given, each random range counts at least so much. With 1, a factor from 0.8 to 1.2 doesn't count as 0.
  std::optional<std::int64_t> LeastOfRange;

  std::int64_t GetAmountValue(const Amount& amount, IUser& user) const;
};

}  // namespace Zendrik::Shared
