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
}  // namespace

std::int64_t AfkMiningDataController::Counter(const char* id) const {
  return _user.GetCounter(id).Amount();
}

std::int64_t AfkMiningDataController::TotalPeriod() const {
  return Counter("auto_mining_timer") * Counter("max_afk_mining_amount");
}

std::int64_t AfkMiningDataController::NormalizedPeriod() const {
  auto& mined = _user.GetCounter<Shared::RecoveryCounterData>("current_mining_amount");
  // Reading the amount moves its time stamp on.
  const std::int64_t whole = mined.Amount() * Counter("auto_mining_timer");
  return std::min(whole + std::max<std::int64_t>(_user.Time().Now() - mined.Ts().Value(), 0), TotalPeriod());
}

std::int64_t AfkMiningDataController::SkipPeriod() const {
  return Counter("auto_mining_timer") * UnitsOfASkip;
}

std::int64_t AfkMiningDataController::SkipCooldown() const {
  constexpr std::int64_t Day = 86'400'000;
  const std::int64_t left = Counter("afk_reset_offset_tick") - _user.Time().Now() % Day;
  return left > 0 ? left : left + Day;
}

std::int64_t AfkMiningDataController::CalcMiningPerMinute() const {
  return CalcMiningPerMinute(Counter("afk_rewards_level"));
}

std::int64_t AfkMiningDataController::CalcMiningPerMinute(std::int64_t level) const {
  const auto* sum = dynamic_cast<const Shared::AddAmount*>(&*_user.Metadata().Stats.Get("max_supply_sfk").Formula);
  if (!sum) return 0;
  const auto* rates = dynamic_cast<const Shared::SelectorAmount*>(&*sum->First);
  if (!rates) rates = dynamic_cast<const Shared::SelectorAmount*>(&*sum->Second);
  if (!rates) return Engine::Logger::LogError("Not Found SelectorAmount"), 0;

  const std::int64_t unitTime = Counter("auto_mining_timer");
  if (level < 0 || level >= std::ssize(rates->Values) || unitTime < 1) return 0;
  return 60'000 * rates->Values[static_cast<std::size_t>(level)]->GetLong(_user) / unitTime;
}

std::string AfkMiningDataController::ClockText(std::int64_t period) {
  return fmt::format("{:02}:{:02}:{:02}", WholeHours(period), period / 60'000 % 60, period / 1000 % 60);
}

const Shared::OfferDescription* AFKPaymentService::TrySelectOffer() const {
  for (const std::string_view id : Shared::Consts::Offers::AFK_SKIP_OFFERS) {
    const Shared::OfferDescription& offer = _user.Metadata().Offers.Get(id);
    if (offer.Requirement->IsMet(_user)) return &offer;
  }
  return nullptr;
}

}  // namespace Zendrik::Game
