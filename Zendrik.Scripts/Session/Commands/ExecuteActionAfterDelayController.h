#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Makes an action by itself, a short while after its requirement is met, and again for as long as it can be made:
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
  // Throws where the configuration lacks the action.
  ExecuteActionAfterDelayController(Shared::IUser& user, std::string_view actionId);

  virtual Shared::IMakeResult Make(Shared::IUser& user) { return Action.Make(user); }
  // The seconds before each time.
  virtual float GetOffset() { return 1; }

  const Shared::ActionDescription& Action;

 private:
  void OnValueChanged(bool, bool isMet) { _isDirty |= isMet; }

  Shared::IUser& _user;
  std::unique_ptr<Shared::StateObserver> _stateObserver;
  float _offsetTime = 0;
  bool _isDirty = false;
};

}  // namespace Zendrik::Game
