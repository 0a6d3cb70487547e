#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

namespace PathAreaViewDescriptionHelper {
// The caller must release the description.
Awaiter<Ref<PathAreaViewDescription>> GetCurrentPathAreaViewDescription(Shared::IUser& user);
}  // namespace PathAreaViewDescriptionHelper

// Holds how the board's area looks.
class PathAreaViewDescriptionProvider : public Service {
 public:
  explicit PathAreaViewDescriptionProvider(Shared::IUser& user) : _user(user) {}
  ~PathAreaViewDescriptionProvider() override;

  Awaiter<> Load();
  // Returns null until Load has ended.
  const Ref<PathAreaViewDescription>& AreaViewDescription() const { return _area; }

 private:
  Shared::IUser& _user;
  Ref<PathAreaViewDescription> _area;
};

}  // namespace Zendrik::Game
