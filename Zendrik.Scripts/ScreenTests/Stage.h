#pragma once

#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

namespace Zendrik::Game {

// The running game in which the screens are tried: a new player on the board, whose dice are held.
class Stage {
 public:
  Stage();

  // The board's scope, and through it the session's.
  Engine::Scope& Session() { return _game.Scope(); }
  // Where the views go that have no stack of their own: a column in the middle of the screen.
  Engine::Object& Parent() const { return *_parent; }
  // For client and server alike: a game whose states differ is loaded anew.
  void SetCounter(const std::string& id, std::int64_t amount);
  // Steps the frames and gathers the errors.
  Engine::Player& Player() { return _game.Player; }

 private:
  Engine::TemporaryFolder _folder;
  SteppedGame _game{_folder};
  Engine::Ref<Engine::Object> _parent;
};

}  // namespace Zendrik::Game
