#include "Zendrik.Scripts/Interface/Popups/AfterGreeting.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

namespace {
const Services<AfterGreeting> services;
}  // namespace

std::int64_t AfterGreeting::Rolls() const {
  return _user.GetCounter("rolls_made").Amount();
}

// What greets the player may wait for a lesson, and is as if it didn't.
bool AfterGreeting::IsBusy() const {
  return _popups.HoldsNewsBack() || _popups.IsExecutingPopups() ||
         _popups.HasAwaitingPopups({PopupTriggerEvent::PathIdle});
}

bool AfterGreeting::IsPlayerMet() const {
  return IsBusy() || _rollsWhenMet == Rolls();
}

Awaiter<> AfterGreeting::WaitForTurn(int sortIndex) {
  if (_isOver && _waiting.empty()) return Framework::ToAsync();
  return _waiting.emplace(sortIndex, Framework::Deferred<>())->second.GetAwaiter();
}

void AfterGreeting::StateTick() {
  // A popup may have found nothing to show.
  if (_popups.IsExecutingPopups() && !ScreenContext::Current().Popups.IsAvailableForPopup()) _rollsWhenMet = Rolls();
  _isOver |= !IsBusy();
  if (_waiting.empty() || IsPlayerMet()) return;
  _waiting.extract(_waiting.begin()).mapped().Complete();
}

}  // namespace Zendrik::Game
