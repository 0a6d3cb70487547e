#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

ExecuteActionAfterDelayController::ExecuteActionAfterDelayController(Shared::IUser& user, std::string_view actionId)
    : Action(user.Metadata().Actions.Get(actionId)), User(user), _stateObserver(Action.Requirement->Observe(user)) {
  _stateObserver->OnValueChanged.Subscribe(Framework::On<&ExecuteActionAfterDelayController::OnValueChanged>(this));
}

ExecuteActionAfterDelayController::~ExecuteActionAfterDelayController() = default;

Awaiter<> ExecuteActionAfterDelayController::ScopeStartAsync(CancellationToken) {
  _offsetTime = GetOffset();
  _stateObserver->Activate();
  co_return;
}

// Runs the action a moment after the rules begin to allow it. GetOffset returns this delay in seconds.
void ExecuteActionAfterDelayController::ScopeTick() {
  const bool wasAllowed = _isDirty;  // OnValueChanged has set this when the rules began to allow the action
  if (!wasAllowed) return;

  _offsetTime -= Engine::Time::Delta();
  if (_offsetTime > 0) return;

  // The player's state may have changed meanwhile. Then nothing is reset here, so the action is run in the first frame
  // in which it is allowed again.
  if (!CanMakeAction()) return;

  _offsetTime = GetOffset();
  Make(User);
  _isDirty = CanMakeAction();  // if it is still allowed, it is run again after the next delay
  // GetOffset may return 0, and the rules may always allow the action. So don't run it in each frame.
  if (_isDirty) _offsetTime = std::max(_offsetTime, 1.0f);
}

bool ExecuteActionAfterDelayController::CanMakeAction() const {
  return Action.Check(User).IsRight();
}

void ExecuteActionAfterDelayController::Dispose() {
  _stateObserver->Deactivate();
}

// Other players can rob this player at most three times in a row. When these heists are part of the player's state, the
// action "reset_heisted" allows the next three.
struct ExecuteHeistedActionAfterDelayController final : ExecuteActionAfterDelayController {
  explicit ExecuteHeistedActionAfterDelayController(Shared::IUser& user)
      : ExecuteActionAfterDelayController(user, "reset_heisted") {}
};

// Adds what the mine has dug since the last time to what the player can collect from it.
struct ExecuteAfkActionAfterDelayController final : ExecuteActionAfterDelayController {
  explicit ExecuteAfkActionAfterDelayController(Shared::IUser& user)
      : ExecuteActionAfterDelayController(user, "afk_stash_reward") {}
};

const Services<ExecuteHeistedActionAfterDelayController, ExecuteAfkActionAfterDelayController> services;

}  // namespace Zendrik::Game
