#pragma once

#include <memory>

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Says which services are called in each frame. Default: all. Unscaled: only the unpausable ones (see ScopeHooks.h),
// such as those that talk to the server. Full: none. A pause doesn't stop coroutines, animations and components.
enum class PauseState { Default, Unscaled, Full };

// Several features can pause the game at the same time, and the strictest of their states counts.
class GamePauseStateProvider {
 public:
  struct Release {
    Game::PauseState State;
    void operator()(GamePauseStateProvider* provider) const;
  };
  // Pauses the game until this object is destroyed. It must not exist longer than the provider.
  using Pause = std::unique_ptr<GamePauseStateProvider, Release>;

  const Tools::Property<Game::PauseState>& PauseState() const { return _pauseState; }
  // With Default, the game goes on, unless it is also paused by Hold.
  void SetPauseState(Game::PauseState state);
  // Pauses the game for as long as the caller keeps the result.
  [[nodiscard]] Pause Hold(Game::PauseState state);

 private:
  void Refresh();

  Tools::Property<Game::PauseState> _pauseState;
  Game::PauseState _set = Game::PauseState::Default;  // by SetPauseState
  int _holds[3] = {};                                 // how many Pauses exist, for each PauseState
};

}  // namespace Zendrik::Game
