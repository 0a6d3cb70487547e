#include "Zendrik.Scripts/Session/Scopes/GamePauseStateProvider.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {

const Engine::Services<GamePauseStateProvider> services;

void GamePauseStateProvider::SetPauseState(Game::PauseState state) {
  _set = state;
  Refresh();
}

GamePauseStateProvider::Pause GamePauseStateProvider::Hold(Game::PauseState state) {
  ++_holds[static_cast<int>(state)];
  Pause pause(this, {state});
  Refresh();
  return pause;
}

// Called when a Pause is destroyed.
void GamePauseStateProvider::Release::operator()(GamePauseStateProvider* provider) const {
  --provider->_holds[static_cast<int>(State)];
  provider->Refresh();
}

// Several parts of the game can pause it at the same time, by SetPauseState (`_set`) and by Hold.
void GamePauseStateProvider::Refresh() {
  Game::PauseState strictest = _set;
  for (const Game::PauseState state : {PauseState::Unscaled, PauseState::Full}) {
    const bool isHeld = _holds[static_cast<int>(state)] > 0;
    if (isHeld) strictest = std::max(strictest, state);
  }
  _pauseState.SetValue(strictest);
}

}  // namespace Zendrik::Game
