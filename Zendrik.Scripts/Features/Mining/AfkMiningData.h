#pragma once

#include <cstdint>
#include <string>

namespace Zendrik::Shared {
class IUser;
struct OfferDescription;
}  // namespace Zendrik::Shared

// The mine brings supply by itself, unit by unit, until it is full. Its rules are Content/Configuration/Mining.json.
namespace Zendrik::Game {

// Periods are milliseconds. A service of the session.
class AfkMiningDataController {
 public:
  static constexpr std::int64_t UnitsOfASkip = 1440;

  explicit AfkMiningDataController(Shared::IUser& user) : _user(user) {}

  // From empty to full.
  std::int64_t TotalPeriod() const;
  // How much of that it has worked.
  std::int64_t NormalizedPeriod() const;
  std::int64_t SkipPeriod() const;
  // Until the free skip is given again.
  std::int64_t SkipCooldown() const;

  // Supply, at the player's level or another; 0 for one that the configuration has no rate for.
  std::int64_t CalcMiningPerMinute() const;
  std::int64_t CalcMiningPerMinute(std::int64_t level) const;

  // "01:59:30"
  static std::string ClockText(std::int64_t period);
  static std::int64_t WholeHours(std::int64_t period) { return period / 3'600'000; }

 private:
  std::int64_t Counter(const char* id) const;

  Shared::IUser& _user;
};
using IAfkMiningData = AfkMiningDataController;

class AFKPaymentService {
 public:
  explicit AFKPaymentService(Shared::IUser& user) : _user(user) {}

  // The first offer of a skip that is on sale, or null.
  const Shared::OfferDescription* TrySelectOffer() const;
  bool HasAvailableOffer() const { return TrySelectOffer() != nullptr; }

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
