#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class FeatureLockBehaviour;

// Tells whether the player has come far enough for the store and its special offers.
class StoreLock : public IScopeLoader<SessionInstaller>, public IDisposable {
 public:
  explicit StoreLock(Shared::IUser& user);
  ~StoreLock() override;

  // This changes in the middle of an action, such as an upgrade. So whoever listens to the change must not make another
  // action at once.
  Tools::Property<bool> Unlocked;

  Awaiter<> ScopeLoadAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  void OnChanged(const bool&, const bool& isUnlocked) { Unlocked.SetValue(isUnlocked); }

  Shared::IUser& _user;
  std::unique_ptr<FeatureLockBehaviour> _behaviour;
  Framework::Subscription _changes;
};

}  // namespace Zendrik::Game
