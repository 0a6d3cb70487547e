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

void GamePauseStateProvider::Release::operator()(GamePauseStateProvider* provider) const {
  --provider->_holds[static_cast<int>(State)];
  provider->Refresh();
}

void GamePauseStateProvider::Refresh() {
  Game::PauseState deepest = _set;
  for (const Game::PauseState held : {PauseState::Unscaled, PauseState::Full}) {
    if (_holds[static_cast<int>(held)] > 0) deepest = std::max(deepest, held);
  }
  _pauseState.SetValue(deepest);
}

}  // namespace Zendrik::Game
