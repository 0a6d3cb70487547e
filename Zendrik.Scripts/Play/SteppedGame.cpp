#include "Zendrik.Scripts/Play/SteppedGame.h"

#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"
#include "Zendrik.Scripts/Play/WhatHolds.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {

SteppedGame::SteppedGame(const std::filesystem::path& folder, std::uint64_t luck)
    : DataFolder(folder / "Client"),
      Play(folder / "Services", {.IsStepped = true,
                                 .StartTime = StartTime,
                                 .Services = {.AllowsDeveloperMessages = true, .Seed = luck, .StartAt = "board"}}),
      _luck(luck) {
  Player.WhatHolds = WhatHolds;
}

SteppedGame::~SteppedGame() {
  Quit();
  StaticOptions::TestEnvironment = false;
}

void SteppedGame::Launch() {
  Quit();
  StaticOptions::TestEnvironment = !AsksQuestions;
  Application.emplace(Engine::ApplicationOptions{DataFolder, Content});
  if (MakeDevices) _devices = MakeDevices();
  Play.Launch(*Application);
}

void SteppedGame::WaitUntilPlaying() {
  Player.WaitUntil(
      [this] {
        return SessionScope() && !Get<LoadingScreenViewModel>().HasTemplateInstance() &&
               !Get<LoadingScreenViewModel>().IsShowed() &&
               (Get<GameLoadingStateProvider>().GameLoadingState.Value() == GameLoadStateType::GameReady ||
                Get<CustomizeScreenViewModel>().IsShown());
      },
      "the game");
  Player.WaitUntilGone("Splash/Maker");
  Player.Frames(1);  // an event after its last frame takes it away
}

void SteppedGame::Start() {
  Launch();
  WaitUntilPlaying();
}

void SteppedGame::Quit() {
  _devices.reset();
  Application.reset();
}

void SteppedGame::Restart() {
  Quit();
  Start();
}

// What it does on its way out is undone.
void SteppedGame::Kill() {
  const std::filesystem::path kept = DataFolder.parent_path() / "Kept";
  std::filesystem::copy(DataFolder, kept, std::filesystem::copy_options::recursive);
  Framework::DatagramInterceptor = [](const Framework::Datagram&) {};
  Quit();
  Framework::DatagramInterceptor = nullptr;
  std::filesystem::remove_all(DataFolder);
  std::filesystem::rename(kept, DataFolder);
}

void SteppedGame::ReplaceServer(const Framework::Bytes& configuration) noexcept {
  const LocalServer::ServicesOptions options{.Port = Play.Services.Http.Port(),
                                             .GamePort = Play.Services.Game.Port(),
                                             .AllowsDeveloperMessages = true,
                                             .Seed = _luck,
                                             .Now = &Play.Clock(),
                                             .StartAt = StartAt,
                                             .Configuration = configuration};
  std::destroy_at(&Play.Services);
  std::construct_at(&Play.Services, DataFolder.parent_path() / "Services", options);
}

void SteppedGame::WaitForServer() {
  Player.WaitUntil([this] { return Get<CommandManagerModel>().Count() == 0; }, "the server's answers");
}

Engine::Scope& SteppedGame::Scope() const {
  if (Engine::Scope* const scope = CurrentScope()) return *scope;
  throw Framework::InvalidOperationError("The game does not run.");
}

Shared::UserClientData& SteppedGame::User() const {
  return Get<Shared::UserClientData>();
}

Shared::UserClientData& SteppedGame::ServerUser() {
  return Play.Services.Room.PlayerOf("player1").State();
}

void SteppedGame::ChangeBoth(const std::function<void(Shared::UserClientData&)>& change) {
  WaitForServer();
  ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
  change(ServerUser());
  change(User());
}

}  // namespace Zendrik::Game
