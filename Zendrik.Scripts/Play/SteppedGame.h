#pragma once

#include <optional>

#include "Engine/Play/Player.h"
#include "Zendrik.Scripts/Play/LocalPlay.h"

namespace Zendrik::Shared {
class UserClientData;
}

namespace Zendrik::Game {

// One installation of the game with its own services, played frame by frame. Every new one has the same date, and the
// same luck unless it is given another.
class SteppedGame {
 public:
  static constexpr std::int64_t StartTime = 1'800'000'000'000;

  explicit SteppedGame(const std::filesystem::path& folder, std::uint64_t luck = 7);
  ~SteppedGame();

  // For the next launch. With questions, the connection is checked, and the player is asked for the terms and for a way
  // to sign in; without, they are a guest.
  std::filesystem::path Content = "Content";
  bool AsksQuestions = false;
  // Makes what belongs to one run of the application, such as a Photographer.
  std::function<std::shared_ptr<void>()> MakeDevices;

  // Only opens the first scene.
  void Launch();
  // Until the game is ready, and neither the loading screen nor the maker's logo covers it.
  void WaitUntilPlaying();
  void Start();
  // As when the window is closed. The services stay.
  void Quit();
  void Restart();
  // As when the process is killed: what the client has not written by now is lost, and its connection just ends.
  void Kill();
  // As when the server's process is killed, and the next one begins on its files and ports, maybe with another
  // configuration. The client hears nothing of it.
  void ReplaceServer(const Framework::Bytes& configuration = {}) noexcept;
  // Until the server has answered all that the client has queued.
  void WaitForServer();

  // The scope of the current state; where that is not open, the deepest one that is.
  Engine::Scope& Scope() const;
  template <class T>
  T& Get() const {
    return Scope().Resolve<T>();
  }
  Shared::UserClientData& User() const;
  // What the server holds of the player, once they have signed in. To begin a test with another state, Start, Quit,
  // change this one, and Start again.
  Shared::UserClientData& ServerUser();
  // The same to what both sides hold of the player, while the game runs.
  void ChangeBoth(const std::function<void(Shared::UserClientData&)>& change);

  const std::filesystem::path DataFolder;
  LocalPlay Play;
  // Where the player starts (LocalGame/NewPlayer.h), if set before the first launch; else at "board".
  std::string& StartAt = Play.Services.StartAt;
  Engine::Player Player;
  std::optional<Engine::Application> Application;

 private:
  const std::uint64_t _luck;
  std::shared_ptr<void> _devices;
};

}  // namespace Zendrik::Game
