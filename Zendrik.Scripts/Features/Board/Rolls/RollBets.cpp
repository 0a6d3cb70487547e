#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"

#include <fmt/format.h>

#include <ranges>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

const Shared::ActionDescription& RollBetInfoConfiguration::GetAction(const Shared::Metadata& metadata) const {
  return metadata.Actions.Get(Action);
}

std::string RollBetInfoConfiguration::Text() const {
  return fmt::format("{0}{1}", GetRateSymbol(), Value);
}

// Leaves out the bets that the player's configuration doesn't have.
RollBetService::RollBetService(const RollBetInfoConfigurations& bets, Shared::IUser& user)
    : _user(user), _levels(bets.Levels) {
  std::erase_if(_levels, [&](const auto& level) { return !user.Metadata().Actions.TryGet(level->Action); });
}

bool RollBetService::IsAvailable(const RollBetInfoConfiguration& level) const {
  return level.GetAction(_user.Metadata()).Requirement->IsMet(_user);
}

bool RollBetService::TrySet(const RollBetInfoConfiguration& level) {
  return level.GetAction(_user.Metadata()).Make(_user).IsRight();
}

// `lastRateIndex` is the index of the present bet.
void RollBetService::ChangeRateByClick(int lastRateIndex) {
  const int count = static_cast<int>(_levels.size());
  for (int distance = 1; distance < count; ++distance) {
    const int next = (lastRateIndex + distance) % count;  // after the highest bet, goes on with the lowest
    if (TrySet(*_levels.at(next))) return;
  }
}

int RollBetService::FindRateIndex(std::int64_t rateValue) const {
  for (int i = 0; i < std::ssize(_levels); ++i) {
    if (_levels[i]->Value == rateValue) return i;
  }
  return -1;
}

void RollBetService::DropRate() {
  for (const auto& level : std::views::reverse(_levels)) {
    if (TrySet(*level)) return;
  }
}

void RollBetService::LowerToAvailableRate() {
  const std::int64_t rate = _user.GetCounter("rate").Amount();  // the player's bet
  const RollBetInfoConfiguration* nearest = TryFindAvailableNearestRate(rate);
  const bool isRateTooHigh = nearest && nearest->Value < rate;
  if (!isRateTooHigh) return;

  // Each bet has an action that sets it. This action shouldn't fail, because the bet is available.
  const Shared::IMakeResult made = nearest->GetAction(_user.Metadata()).Make(_user);
  const bool hasFailed = made.IsLeft();
  if (hasFailed) {
    const bool canPay = made.AsLeft().CheckPrice.IsRight();
    const char* const reason = canPay ? "requirement" : "price";
    Engine::Logger::LogError(fmt::format("Failed making action {0}: {1}", nearest->Action, reason));
  }
}

const RollBetInfoConfiguration* RollBetService::TryFindAvailableNearestRate(std::int64_t currentRateValue) const {
  const RollBetInfoConfiguration* nearest = nullptr;
  // `_levels` begins with the lowest bet. If a bet isn't available, those above it count as unavailable, too.
  for (const auto& level : _levels) {
    if (!IsAvailable(*level) || level->Value > currentRateValue) break;
    nearest = level.Get();
  }
  return nearest;
}

const RollBetInfoConfiguration& RollBetService::GetPossibleMaxRate() const {
  for (auto i = std::ssize(_levels) - 1; i > 0; --i) {
    if (IsAvailable(*_levels[i])) return *_levels[i];
  }
  return *_levels.at(0);
}

const RollBetInfoConfiguration* RollBetService::GetBetConfiguration(int index) const {
  return index >= 0 && index < std::ssize(_levels) ? _levels[index].Get() : nullptr;
}

// Lowers the player's bet if it is no longer available. This is checked when the player enters the board, and when the
// High Roller event begins or ends, during which higher bets are available.
class RateController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  RateController(Shared::IUser& user, RollBetService& bets) : _user(user), _bets(bets) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _highRoller = _user.GetEvent("mini_event_high_roller")
                      .OnStateChanged.Listen(Framework::On<&RateController::OnStateChanged>(this));
    _bets.LowerToAvailableRate();
    co_return;
  }
  void StateDeactivate() override { _highRoller = {}; }
  void StateTick() override {
    if (!_hasEventChanged) return;
    _hasEventChanged = false;
    _bets.LowerToAvailableRate();
  }

 private:
  // The event may begin or end while an action is being made, such as a roll. To lower the bet is an action, too, and
  // no action may be made within another one. So StateTick does it in the next frame.
  void OnStateChanged(bool) { _hasEventChanged = true; }

  Shared::IUser& _user;
  RollBetService& _bets;
  bool _hasEventChanged = false;
  Framework::Subscription _highRoller;
};

namespace {
const Engine::Register<RollBetInfoConfiguration, RollBetInfoConfigurations> classes;
const Services<RollBetService, RateController> services;
}  // namespace

}  // namespace Zendrik::Game
