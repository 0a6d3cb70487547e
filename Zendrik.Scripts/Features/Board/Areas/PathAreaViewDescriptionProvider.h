#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

namespace PathAreaViewDescriptionHelper {
// The caller releases it. Fails for an area without a look.
Awaiter<Ref<PathAreaViewDescription>> GetCurrentPathAreaViewDescription(Shared::IUser& user);
}  // namespace PathAreaViewDescriptionHelper

// Holds the look of the area that the player was in when the scope loaded.
class PathAreaViewDescriptionProvider : public Service {
 public:
  explicit PathAreaViewDescriptionProvider(Shared::IUser& user) : _user(user) {}
  ~PathAreaViewDescriptionProvider() override;

  Awaiter<> Load();
  // Absent until it is loaded.
  const Ref<PathAreaViewDescription>& AreaViewDescription() const { return _area; }

 private:
  Shared::IUser& _user;
  Ref<PathAreaViewDescription> _area;
};

}  // namespace Zendrik::Game
