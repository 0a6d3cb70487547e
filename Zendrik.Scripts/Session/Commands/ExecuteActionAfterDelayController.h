#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Some actions are run by the game itself, and not by the player, such as "raided". (An action is a change of the
// player's state that the configuration defines.) This controller runs such an action one second after the
// configuration begins to allow it. If it is still allowed then, the action is run again after another second. Each of
// these actions has a class of its own:
//
//   struct RaidedActionAfterDelayController : ExecuteActionAfterDelayController {
//     explicit RaidedActionAfterDelayController(IUser& user) : ExecuteActionAfterDelayController(user, "raided") {}
//   };
namespace Zendrik::Game {

class ExecuteActionAfterDelayController : public IScopeStarter<SessionInstaller>,
                                          public IScopeTickable<SessionInstaller>,
                                          public IDisposable {
 public:
  ~ExecuteActionAfterDelayController() override;

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;
  void Dispose() override;

 protected:
  // Throws a KeyNotFoundError if the configuration has no such action.
  ExecuteActionAfterDelayController(Shared::IUser& user, std::string_view actionId);

  // A derived class can also show the action's result.
  virtual Shared::IMakeResult Make(Shared::IUser& user) { return Action.Make(user); }
  // Returns how many seconds to wait before the action is run.
  virtual float GetOffset() { return 1; }

  const Shared::ActionDescription& Action;
  Shared::IUser& User;

 private:
  void OnValueChanged(bool, bool isMet) { _isDirty |= isMet; }
  bool CanMakeAction() const;

  std::unique_ptr<Shared::StateObserver> _stateObserver;
  float _offsetTime = 0;  // how many seconds are left until the action is run
  bool _isDirty = false;  // true if the action has to be run as soon as the delay is over
};

}  // namespace Zendrik::Game
