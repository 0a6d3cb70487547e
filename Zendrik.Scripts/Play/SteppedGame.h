#pragma once

#include <optional>

#include "Engine/Play/Player.h"
#include "Zendrik.Scripts/Play/LocalPlay.h"

namespace Zendrik::Shared {
class UserClientData;
}

namespace Zendrik::Game {

// An installation of the game, together with its own server, for tests and the bot. They run it frame by frame, and as
// fast as possible:
//
//   SteppedGame game(folder);
//   game.Start();
//   game.Player.Click("DiceButton");
//
// Every new installation begins at the same date and with the same random numbers, so a test always sees the same game.
// Another `luck` gives other random numbers.
class SteppedGame {
 public:
  static constexpr std::int64_t StartTime = 1'800'000'000'000;

  explicit SteppedGame(const std::filesystem::path& folder, std::uint64_t luck = 7);
  ~SteppedGame();

  // Content, AsksQuestions and MakeDevices are used when the game is launched next time.
  std::filesystem::path Content = "Content";
  // If this is set, the game checks the connection, and asks the player to accept the terms and to choose how to sign
  // in. Otherwise it signs them in as a guest.
  bool AsksQuestions = false;
  // Creates objects that are needed while the application runs, such as one that takes pictures of the screen. They are
  // destroyed when the application ends.
  std::function<std::shared_ptr<void>()> MakeDevices;

  // Starts the application, but doesn't wait for anything. Closes the game first if it is running.
  void Launch();
  // Waits until the player can play: the game is ready, and the loading screen and the logo at the start are gone.
  void WaitUntilPlaying();
  // Launches the game, and waits until the player can play.
  void Start();
  // Closes the game, as when the player closes its window. The server goes on running.
  void Quit();
  void Restart();
  // Ends the game as if its process was killed: the client can't store anything more, and doesn't tell the server.
  void Kill();
  // Ends the server as if its process was killed, and starts a new one with the same files and ports. The new server
  // gets another configuration if one is given. The client isn't told.
  void ReplaceServer(const Framework::Bytes& configuration = {}) noexcept;
  // Waits until the server has answered everything that the client has sent.
  void WaitForServer();

  // Returns the scope of the current state, such as the board. A scope is a set of services. If no state has an open
  // scope, returns the innermost scope that is open. Throws an error if the game isn't running.
  Engine::Scope& Scope() const;
  // Returns a service of this scope, such as Get<PopupManager>().
  template <class T>
  T& Get() const {
    return Scope().Resolve<T>();
  }
  // Returns the player's state in the client.
  Shared::UserClientData& User() const;
  // Returns the player's state on the server. It exists once the player has signed in. To begin a test with another
  // state, call Start and Quit, change the state here, and call Start again.
  Shared::UserClientData& ServerUser();
  // Makes the same change to the player's state in the client and to that on the server, while the game runs.
  void ChangeBoth(const std::function<void(Shared::UserClientData&)>& change);

  const std::filesystem::path DataFolder;
  LocalPlay Play;
  // How much of the game a new player has already played, such as "board" or "everything": see LocalGame/NewPlayer.h.
  // It must be set before the first launch.
  std::string& StartAt = Play.Services.StartAt;
  Engine::Player Player;
  std::optional<Engine::Application> Application;

 private:
  bool CanBePlayed() const;

  const std::uint64_t _luck;
  std::shared_ptr<void> _devices;
};

}  // namespace Zendrik::Game
