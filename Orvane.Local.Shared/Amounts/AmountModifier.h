#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Works out an amount for a screen without drawing random numbers, or the player's next roll would differ from the
// server's. Whatever chance will decide has its least value.
//
// Some counters can have fixed numbers instead, and all random ranges too, unless more is certain. This is the supply
// that a heist gives at a bet of 1:
//
//   AmountModifier().IgnoreCounterAmount("roll_rate", 1).IgnoreRandomRangeAmount(1).GetAmountValue(amount, user)
class AmountModifier {
 public:
  AmountModifier& IgnoreCounterAmount(std::string counterId, std::int64_t replaceValue);
  AmountModifier& IgnoreRandomRangeAmount(std::int64_t replaceValue);

  std::int64_t GetAmountValue(const Amount& amount, IUser& user) const;

 private:
  struct Number {
    double Value = 0;
    bool HasFraction = false;  // false if it is calculated in whole numbers
  };
  Number Evaluate(const Amount& amount, IUser& user, bool isLeast) const;

  std::vector<std::pair<std::string, std::int64_t>> _counters;
  std::optional<std::int64_t> _range;
};

}  // namespace Zendrik::Shared
