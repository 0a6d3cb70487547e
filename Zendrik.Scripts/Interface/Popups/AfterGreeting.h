#pragma once

#include <map>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class PopupManager;

// For what can wait. Whom other windows have met may roll before the next comes up by itself. News of what has ended
// while the player was away waits for its turn, one to a roll:
//
//   co_await _greeting.WaitForTurn(SortIndex);
//   _popups.AddRootPopup(...);
class AfterGreeting : public IStateTickable<PathState> {
 public:
  AfterGreeting(Shared::IUser& user, PopupManager& popups) : _user(user), _popups(popups) {}

  // A window or a lesson shows, or is about to.
  bool IsBusy() const;
  // The same, or a window has shown since the last roll.
  bool IsPlayerMet() const;
  // The lowest comes first, as in the PopupManager. Over at once when the greeting is, and nobody else waits.
  Awaiter<> WaitForTurn(int sortIndex);

 private:
  void StateTick() override;
  std::int64_t Rolls() const;

  Shared::IUser& _user;
  PopupManager& _popups;
  std::multimap<int, Framework::Deferred<>> _waiting;
  std::int64_t _rollsWhenMet = -1;
  bool _isOver = false;
};

}  // namespace Zendrik::Game
