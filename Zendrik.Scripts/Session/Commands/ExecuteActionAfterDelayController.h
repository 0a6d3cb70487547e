#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Makes an action without the player's doing, one second after the action's requirement is met. An action is a change
// of the player's state that the configuration defines, such as "raided". If the action can then be made again, this
// happens after another second. Each such action has a class of its own:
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
  // `actionId` names the action to make. Throws a KeyNotFoundError if the configuration doesn't have it.
  ExecuteActionAfterDelayController(Shared::IUser& user, std::string_view actionId);

  // Makes the action. A derived class can also show its result.
  virtual Shared::IMakeResult Make(Shared::IUser& user) { return Action.Make(user); }
  // Returns how many seconds to wait before the action is made.
  virtual float GetOffset() { return 1; }

  const Shared::ActionDescription& Action;

 private:
  void OnValueChanged(bool, bool isMet) { _isDirty |= isMet; }
  bool CanMakeAction() const;

  Shared::IUser& _user;
  std::unique_ptr<Shared::StateObserver> _stateObserver;
  float _offsetTime = 0;  // how many seconds are left until the action is made
  bool _isDirty = false;  // true if the action has to be made as soon as the delay is over
};

}  // namespace Zendrik::Game
