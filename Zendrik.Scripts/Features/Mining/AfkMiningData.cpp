#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {
const Engine::Services<AfkMiningDataController, AFKPaymentService> services;

constexpr std::int64_t Second = 1000, Minute = 60 * Second, Day = 24 * 60 * Minute;  // in milliseconds
}  // namespace

std::int64_t AfkMiningDataController::Counter(const char* id) const {
  return _user.GetCounter(id).Amount();
}

std::int64_t AfkMiningDataController::TotalPeriod() const {
  return Counter("auto_mining_timer") * Counter("max_afk_mining_amount");
}

// Returns for how many milliseconds the mine has worked since it was empty. The mine produces supplies in units, each
// of which takes half a minute. The result is the time of all finished units, plus the time that has passed of the
// present unit.
std::int64_t AfkMiningDataController::NormalizedPeriod() const {
  const std::int64_t timeOfUnit = Counter("auto_mining_timer");
  auto& mined = _user.GetCounter<Shared::RecoveryCounterData>("current_mining_amount");

  // Read the amount before the timestamp `Ts`, at which the present unit was begun. Reading the amount brings both up
  // to date.
  const std::int64_t finishedUnits = mined.Amount() * timeOfUnit;
  const std::int64_t presentUnit = std::max<std::int64_t>(_user.Time().Now() - mined.Ts().Value(), 0);
  return std::min(finishedUnits + presentUnit, TotalPeriod());  // a full mine doesn't work any more
}

std::int64_t AfkMiningDataController::SkipPeriod() const {
  return Counter("auto_mining_timer") * UnitsOfASkip;
}

std::int64_t AfkMiningDataController::SkipCooldown() const {
  // Every day at the same time, the player gets a free skip, which gives them several hours' supplies at once. The
  // counter holds this time of the day, in milliseconds after midnight.
  const std::int64_t timeOfDay = _user.Time().Now() % Day;
  const std::int64_t left = Counter("afk_reset_offset_tick") - timeOfDay;
  return left > 0 ? left : left + Day;  // if that time is over today, the next skip comes tomorrow
}

std::int64_t AfkMiningDataController::CalcMiningPerMinute() const {
  return CalcMiningPerMinute(Counter("afk_rewards_level"));
}

// Returns how many supplies the mine brings in a minute at this level.
std::int64_t AfkMiningDataController::CalcMiningPerMinute(std::int64_t level) const {
  // The mine produces supplies in units, each of which takes half a minute. The configuration has a formula for the
  // supplies of a unit. This formula is a sum, and one of its two parts lists the supplies for each level of the mine.
  const auto* sum = dynamic_cast<const Shared::AddAmount*>(&*_user.Metadata().Stats.Get("max_supply_sfk").Formula);
  if (!sum) return 0;
  const auto* suppliesByLevel = dynamic_cast<const Shared::SelectorAmount*>(&*sum->First);
  if (!suppliesByLevel) suppliesByLevel = dynamic_cast<const Shared::SelectorAmount*>(&*sum->Second);
  if (!suppliesByLevel) {
    Engine::Logger::LogError("Not Found SelectorAmount");
    return 0;
  }

  const std::int64_t unitTime = Counter("auto_mining_timer");
  const bool hasLevel = level >= 0 && level < std::ssize(suppliesByLevel->Values);
  if (!hasLevel || unitTime < 1) return 0;
  const std::int64_t supplies = suppliesByLevel->Values[static_cast<std::size_t>(level)]->GetLong(_user);
  return Minute * supplies / unitTime;
}

std::string AfkMiningDataController::ClockText(std::int64_t period) {
  return fmt::format("{:02}:{:02}:{:02}", WholeHours(period), period / Minute % 60, period / Second % 60);
}

// Returns the offer by which the player can buy a skip now, or null if there is none. A skip gives them at once what
// the mine produces in several hours.
const Shared::OfferDescription* AFKPaymentService::TrySelectOffer() const {
  for (const std::string_view id : Shared::Consts::Offers::AFK_SKIP_OFFERS) {
    const Shared::OfferDescription& offer = _user.Metadata().Offers.Get(id);
    if (offer.Requirement->IsMet(_user)) return &offer;
  }
  return nullptr;
}

}  // namespace Zendrik::Game
