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
  // If set, the player has to accept the terms and to choose how to sign in. Otherwise, they are signed in as a guest.
  bool AsksQuestions = false;
  // Creates objects that are needed while the application runs, such as one that takes pictures of the screen.
  std::function<std::shared_ptr<void>()> MakeDevices;

  // Starts the application, but doesn't wait for anything.
  void Launch();
  void WaitUntilPlaying();
  // Launches the game, and waits until the player can play.
  void Start();
  // The server goes on running.
  void Quit();
  void Restart();
  // The client can't store anything more, and doesn't tell the server.
  void Kill();
  // Kills the server, and starts a new one with the same files and ports. The client isn't told.
  void ReplaceServer(const Framework::Bytes& configuration = {}) noexcept;
  // Waits until the server has answered everything that the client has sent.
  void WaitForServer();

  // Returns the innermost scope that is open, such as that of the board. Throws an error if the game isn't running.
  Engine::Scope& Scope() const;
  template <class T>
  T& Get() const {
    return Scope().Resolve<T>();
  }
  // Returns the player's state in the client.
  Shared::UserClientData& User() const;
  // The player's state on the server exists once they have signed in. To begin a test with another state, call Start
  // and Quit, change the state here, and call Start again.
  Shared::UserClientData& ServerUser();
  // Makes the same change to the player's state in the client and on the server.
  void ChangeClientAndServer(const std::function<void(Shared::UserClientData&)>& change);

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
