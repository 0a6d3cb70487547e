#include "Zendrik.Scripts/Features/Store/StoreLock.h"

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLocks.h"

namespace Zendrik::Game {
namespace {

const Services<StoreLock> services;

}  // namespace

StoreLock::StoreLock(Shared::IUser& user) : _user(user) {}

StoreLock::~StoreLock() = default;

Awaiter<> StoreLock::ScopeLoadAsync(CancellationToken token) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<FeatureLockViewDescription>("store");
  if (token.IsCancelled()) co_return;
  if (!look->Settings) {
    Unlocked.SetValue(true);  // without settings, the store is never locked
    co_return;
  }

  // The behaviour watches how far the player has come, and tells when that is far enough for the store.
  _behaviour = look->Settings->BuildBehaviour(_user);
  _changes = _behaviour->Unlocked.Changed.Listen(Framework::On<&StoreLock::OnChanged>(this));
  Unlocked.SetValue(_behaviour->Unlocked.Value());
}

void StoreLock::Dispose() {
  _changes = {};
  _behaviour = nullptr;
}

}  // namespace Zendrik::Game
