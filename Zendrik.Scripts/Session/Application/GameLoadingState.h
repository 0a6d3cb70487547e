#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Tools/Reactive/Property.h"

// Interfaces around the loading of the game.
namespace Zendrik::Game {

// BaseLoad comes before the sign-in. In FirstLaunchInitialize, a new player makes their character.
enum class GameLoadStateType { BaseLoad, LobbyLoad, SessionLoad, GameReady, FirstLaunchInitialize };

// When the game is loaded again, the last value stays until the lobby opens.
struct GameLoadingStateProvider {
  Tools::Property<GameLoadStateType> GameLoadingState{GameLoadStateType::BaseLoad};
};

class ILoadingScreen {
 public:
  virtual ~ILoadingScreen() = default;
  // Call this when the first game state of a session is ready. The loading screen then fills its bar and closes.
  virtual void CompleteProgress() = 0;
  virtual bool IsOnScreen() const = 0;
};

// The dialog that tells the player that the game is reconnecting.
class IConnectionTimeoutController {
 public:
  virtual ~IConnectionTimeoutController() = default;

  // Shows the dialog even if the game is connected.
  virtual void ShowDialog() = 0;
  Framework::Event<> OnDialogShow;
};

// Loads the game again, without ending the program.
class ILobbyReloadController {
 public:
  virtual ~ILobbyReloadController() = default;
  // Returns at once. At the end of the frame, the lobby is closed, and the game starts again.
  virtual void Reload() = 0;

  // Set if the server has refused this client because the two have different versions of the game's rules. The value is
  // the client's version. It is reset when the game has been loaded successfully.
  std::optional<std::int32_t> Outdated;
};

}  // namespace Zendrik::Game
