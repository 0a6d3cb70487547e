#pragma once

#include <memory>
#include <optional>

#include "Engine/Application/Application.h"
#include "Engine/Play/Player.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Zendrik::Game {

// The running game in which the screens are tried, with a new player.
class Stage {
 public:
  Stage();
  ~Stage();

  // Has every service of a session.
  Engine::Scope& Session() { return *_session; }
  // Where the views go that have no stack of their own: a column in the middle of the screen.
  Engine::Object& Parent() const { return *_parent; }
  // Steps the frames and gathers the errors.
  Engine::Player& Player() { return *_player; }

 private:
  struct Account;

  Engine::TemporaryFolder _data;
  Engine::Application _application;
  std::optional<Engine::Player> _player;
  std::unique_ptr<Account> _account;
  std::optional<Engine::Scope> _session;
  Engine::Ref<Engine::Object> _parent;
};

}  // namespace Zendrik::Game
