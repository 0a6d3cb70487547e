#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"

#include "Engine/Frames/Time.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

ExecuteActionAfterDelayController::ExecuteActionAfterDelayController(Shared::IUser& user, std::string_view actionId)
    : Action(user.Metadata().Actions.Get(actionId)), _user(user), _stateObserver(Action.Requirement->Observe(user)) {
  _stateObserver->OnValueChanged.Subscribe(Framework::On<&ExecuteActionAfterDelayController::OnValueChanged>(this));
}

ExecuteActionAfterDelayController::~ExecuteActionAfterDelayController() = default;

Awaiter<> ExecuteActionAfterDelayController::ScopeStartAsync(CancellationToken) {
  _offsetTime = GetOffset();
  _stateObserver->Activate();
  co_return;
}

// Called in each frame. After the action's requirement has been met, waits for a delay, and then makes the action.
void ExecuteActionAfterDelayController::ScopeTick() {
  const bool wasRequirementMet = _isDirty;
  if (!wasRequirementMet) return;

  // _offsetTime is how many seconds of the delay are left.
  _offsetTime -= Engine::Time::Delta();
  if (_offsetTime > 0) return;

  // The action may no longer be possible. If so, each of the next frames tries it again.
  const bool canBeMade = Action.Check(_user).IsRight();
  if (!canBeMade) return;
  _offsetTime = GetOffset();
  Make(_user);

  // If the action is possible once more, it is made again after the next delay.
  _isDirty = Action.Check(_user).IsRight();
}

void ExecuteActionAfterDelayController::Dispose() {
  _stateObserver->Deactivate();
}

// Makes the action that marks heists by other players as dealt with.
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
