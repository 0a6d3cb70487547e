#pragma once

#include <memory>

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Which ticks of the scopes run: all, the unpausable ones, or none. Waits, tweens and components go on in any case.
enum class PauseState { Default, Unscaled, Full };

// The game's one pause state: the deepest of the one that is set and those that are held.
class GamePauseStateProvider {
 public:
  struct Release {
    Game::PauseState State;
    void operator()(GamePauseStateProvider* provider) const;
  };
  // Pauses for as long as it lives, and leaves the pauses of others alone. It must not outlive the provider.
  using Pause = std::unique_ptr<GamePauseStateProvider, Release>;

  const Tools::Property<Game::PauseState>& PauseState() const { return _pauseState; }
  void SetPauseState(Game::PauseState state);
  [[nodiscard]] Pause Hold(Game::PauseState state);

 private:
  void Refresh();

  Tools::Property<Game::PauseState> _pauseState;
  Game::PauseState _set = Game::PauseState::Default;
  int _holds[3] = {};
};

}  // namespace Zendrik::Game
