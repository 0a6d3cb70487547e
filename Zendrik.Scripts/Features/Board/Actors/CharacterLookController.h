#pragma once

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

struct PathSceneProvider;
class PathViewManager;

// Turns the player's character towards the next tile when the player enters the board.
class CharacterLookController final : public IStateActivatable<PathState> {
 public:
  CharacterLookController(PathViewManager& views, PathSceneProvider& scene, Shared::IUser& user)
      : _views(views), _scene(scene), _user(user) {}

  void LookNextTile() const;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override {}

 private:
  PathViewManager& _views;
  PathSceneProvider& _scene;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
