#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Tools/Reactive/Property.h"

// How far the game has come, and the way back to the start.
namespace Zendrik::Game {

enum class GameLoadStateType { BaseLoad, LobbyLoad, SessionLoad, GameReady, FirstLaunchInitialize };

// A reload leaves the last value in place.
struct GameLoadingStateProvider {
  Tools::Property<GameLoadStateType> GameLoadingState{GameLoadStateType::BaseLoad};
};

class ILoadingScreen {
 public:
  virtual ~ILoadingScreen() = default;
  // The first state of a session is ready: the screen runs to its end and goes.
  virtual void CompleteProgress() = 0;
  virtual bool IsOnScreen() const = 0;
};

class IConnectionTimeoutController {
 public:
  virtual ~IConnectionTimeoutController() = default;

  // The reconnection dialog, whether the game is connected or not.
  virtual void ShowDialog() = 0;
  Framework::Event<> OnDialogShow;
};

class ILobbyReloadController {
 public:
  virtual ~ILobbyReloadController() = default;
  // Returns at once; the lobby ends with the frame, and the game starts again.
  virtual void Reload() = 0;

  // The version of the configuration of which the server has said that it has another, until a game has loaded.
  std::optional<std::int32_t> Outdated;
};

}  // namespace Zendrik::Game
