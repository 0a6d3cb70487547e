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

// About every half a minute, the mine produces a certain amount of supplies, which is called a unit. The higher the
// level of the mine, the larger this amount. Returns the amounts for all levels, or null if there are none.
const Shared::SelectorAmount* SuppliesByLevel(Shared::IUser& user) {
  // Despite its name, this stat is the amount for the present level. Its formula adds the list for the levels and
  // another number, which is 0 for now. Either of them may come first.
  const auto* const sum = dynamic_cast<const Shared::AddAmount*>(&*user.Metadata().Stats.Get("max_supply_sfk").Formula);
  if (!sum) return nullptr;
  const auto* list = dynamic_cast<const Shared::SelectorAmount*>(&*sum->First);
  if (!list) list = dynamic_cast<const Shared::SelectorAmount*>(&*sum->Second);
  if (!list) Engine::Logger::LogError("Not Found SelectorAmount");
  return list;
}
}  // namespace

std::int64_t AfkMiningDataController::Counter(const char* id) const {
  return _user.GetCounter(id).Amount();
}

std::int64_t AfkMiningDataController::TotalPeriod() const {
  return Counter("auto_mining_timer") * Counter("max_afk_mining_amount");
}

// Returns how long the mine has worked since it was empty. It produces supplies in units, each in about half a minute.
std::int64_t AfkMiningDataController::NormalizedPeriod() const {
  const std::int64_t timeOfUnit = Counter("auto_mining_timer");
  auto& mined = _user.GetCounter<Shared::RecoveryCounterData>("current_mining_amount");

  // Call `Amount` first, because it also updates `Ts`, the time at which the mine began the unit that it is producing
  // now.
  const std::int64_t timeOfFinishedUnits = mined.Amount() * timeOfUnit;
  const std::int64_t timeOfPresentUnit = std::max<std::int64_t>(_user.Time().Now() - mined.Ts().Value(), 0);
  return std::min(timeOfFinishedUnits + timeOfPresentUnit, TotalPeriod());  // a full mine doesn't work any more
}

std::int64_t AfkMiningDataController::SkipPeriod() const {
  return Counter("auto_mining_timer") * UnitsOfASkip;
}

// Returns how long it takes until the next free skip, which the player gets once a day.
std::int64_t AfkMiningDataController::SkipCooldown() const {
  // Both times are in milliseconds after midnight: the present time, and the time at which the free skip comes each
  // day.
  const std::int64_t timeOfDay = _user.Time().Now() % Day;
  const std::int64_t left = Counter("afk_reset_offset_tick") - timeOfDay;
  return left > 0 ? left : left + Day;  // if that time is over today, the next skip comes tomorrow
}

std::int64_t AfkMiningDataController::CalcMiningPerMinute() const {
  return CalcMiningPerMinute(Counter("afk_rewards_level"));
}

std::int64_t AfkMiningDataController::CalcMiningPerMinute(std::int64_t level) const {
  const Shared::SelectorAmount* const suppliesByLevel = SuppliesByLevel(_user);
  if (!suppliesByLevel) return 0;
  const std::int64_t timeOfUnit = Counter("auto_mining_timer");  // in milliseconds; usually half a minute
  const bool hasLevel = level >= 0 && level < std::ssize(suppliesByLevel->Values);
  if (!hasLevel || timeOfUnit < 1) return 0;
  const std::int64_t suppliesOfUnit = suppliesByLevel->Values[static_cast<std::size_t>(level)]->GetLong(_user);
  return suppliesOfUnit * Minute / timeOfUnit;
}

std::string AfkMiningDataController::ClockText(std::int64_t period) {
  return fmt::format("{:02}:{:02}:{:02}", WholeHours(period), period / Minute % 60, period / Second % 60);
}

// With such an offer, the player buys a skip: they get at once what the mine produces in several hours.
const Shared::OfferDescription* AFKPaymentService::TrySelectOffer() const {
  for (const std::string_view id : Shared::Consts::Offers::AFK_SKIP_OFFERS) {
    const Shared::OfferDescription* const offer = _user.Metadata().Offers.TryGet(id);
    if (offer && offer->Requirement->IsMet(_user)) return offer;
  }
  return nullptr;
}

}  // namespace Zendrik::Game
