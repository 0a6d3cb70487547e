#pragma once

#include <cstdint>
#include <string>

namespace Zendrik::Shared {
class IUser;
struct OfferDescription;
}  // namespace Zendrik::Shared

// The mine brings the player supplies, even while they are away. It produces a unit every half minute, and stops after
// 480 units, when it is full. Then the player has to claim what it has produced. Content/Configuration/Mining.json has
// its rules.
namespace Zendrik::Game {

// All periods are in milliseconds.
class AfkMiningDataController {
 public:
  // A skip gives the player at once what the mine produces in 12 hours. The mine produces a unit every half minute, so
  // these are 1440 units.
  static constexpr std::int64_t UnitsOfASkip = 1440;

  explicit AfkMiningDataController(Shared::IUser& user) : _user(user) {}

  // Returns how long the empty mine takes until it is full.
  std::int64_t TotalPeriod() const;
  // Returns how long the mine has worked since it was empty. This never exceeds TotalPeriod.
  std::int64_t NormalizedPeriod() const;
  // Returns the time whose supplies the player gets at once by a skip. This is usually 12 hours.
  std::int64_t SkipPeriod() const;
  // Returns how long it takes until the player gets their next free skip. They get one every day.
  std::int64_t SkipCooldown() const;

  // Returns how many supplies the mine brings in a minute at its present level.
  std::int64_t CalcMiningPerMinute() const;
  // Returns 0 if there is no such level.
  std::int64_t CalcMiningPerMinute(std::int64_t level) const;

  // Returns a period as hours, minutes and seconds: "01:59:30".
  static std::string ClockText(std::int64_t period);
  static std::int64_t WholeHours(std::int64_t period) { return period / 3'600'000; }

 private:
  std::int64_t Counter(const char* id) const;

  Shared::IUser& _user;
};
using IAfkMiningData = AfkMiningDataController;

// Finds out whether the player can buy a skip, which gives them several hours' supplies at once.
class AFKPaymentService {
 public:
  explicit AFKPaymentService(Shared::IUser& user) : _user(user) {}

  // Returns the offer by which the player can buy a skip now, or null if there is none.
  const Shared::OfferDescription* TrySelectOffer() const;
  bool HasAvailableOffer() const { return TrySelectOffer() != nullptr; }

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
