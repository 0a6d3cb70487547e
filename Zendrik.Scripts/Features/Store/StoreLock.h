#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class FeatureLockBehaviour;

// The lock "store", for which everything waits that offers something.
class StoreLock : public IScopeLoader<SessionInstaller>, public IDisposable {
 public:
  explicit StoreLock(Shared::IUser& user);
  ~StoreLock() override;

  // It changes inside the action that opens the store.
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
