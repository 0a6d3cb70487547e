#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Engine {
class Scope;
}
namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

// Loot that is paid before its screen comes up. Counters of the rules keep what was won until the player has collected
// it, and until then each start tells it again. A service of the board's scope.
class UntoldLootController : public IScopeLoader<PathInstaller> {
 public:
  // The game may have been closed between the payment and the player's collecting it.
  Awaiter<> ScopeLoadAsync(CancellationToken) override;

 protected:
  // One counter that is paid into, and the one that keeps the amount until then.
  struct Loot {
    const char* TitleKey;
    const char* Counter;
    const char* Untold;
  };

  // The action notes that the player has collected the loot.
  UntoldLootController(Engine::Scope& scope, std::vector<Loot> loot, const char* tellAction);

  // Where it has been paid, but its own screen won't come.
  Awaiter<> TellLoot();
  void NoteLootTold();

  Shared::IUser& User;

 private:
  Engine::Scope& _scope;
  const std::vector<Loot> _loot;
  const char* const _tellAction;
};

}  // namespace Zendrik::Game
