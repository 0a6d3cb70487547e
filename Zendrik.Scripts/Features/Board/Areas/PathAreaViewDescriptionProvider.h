#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

namespace PathAreaViewDescriptionHelper {
// Loads the look of the area in which the player is. The caller must release it. Throws an InvalidOperationError if the
// area has no look.
Awaiter<Ref<PathAreaViewDescription>> GetCurrentPathAreaViewDescription(Shared::IUser& user);
}  // namespace PathAreaViewDescriptionHelper

// Holds the look of the area for which the board has been built. The board is built again when the player goes to
// another path.
class PathAreaViewDescriptionProvider : public Service {
 public:
  explicit PathAreaViewDescriptionProvider(Shared::IUser& user) : _user(user) {}
  ~PathAreaViewDescriptionProvider() override;

  Awaiter<> Load();
  // Returns the look of the area, or null until Load has ended.
  const Ref<PathAreaViewDescription>& AreaViewDescription() const { return _area; }

 private:
  Shared::IUser& _user;
  Ref<PathAreaViewDescription> _area;
};

}  // namespace Zendrik::Game
