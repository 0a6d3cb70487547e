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
  Quit();  // if the game is still running

  // In the test environment, the game signs the player in as a guest, without asking them anything.
  StaticOptions::TestEnvironment = !AsksQuestions;
  Application.emplace(Engine::ApplicationOptions{DataFolder, Content});
  if (MakeDevices) _devices = MakeDevices();  // for example, an object that takes pictures of the screen

  // Play runs the server, and now opens the client's first scene.
  Play.Launch(*Application);
}

bool SteppedGame::CanBePlayed() const {
  if (!SessionScope()) return false;
  const LoadingScreenViewModel& loadingScreen = Get<LoadingScreenViewModel>();
  const bool isCovered = loadingScreen.HasTemplateInstance() || loadingScreen.IsShowed();
  if (isCovered) return false;

  // While a new player makes their survivor, the game isn't ready, but something can already be pressed.
  const bool isReady = Get<GameLoadingStateProvider>().GameLoadingState.Value() == GameLoadStateType::GameReady;
  return isReady || Get<CustomizeScreenViewModel>().IsShown();
}

void SteppedGame::WaitUntilPlaying() {
  Player.WaitUntil([this] { return CanBePlayed(); }, "the game");
  Player.WaitUntilGone("Splash/Maker");
  Player.Frames(1);  // the logo has faded out, but is only removed in the next frame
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

// The game runs in the process of the test, and can't really be killed. So what it does while quitting is undone.
void SteppedGame::Kill() {
  // The application writes some files while it quits.
  const std::filesystem::path kept = DataFolder.parent_path() / "Kept";
  std::filesystem::copy(DataFolder, kept, std::filesystem::copy_options::recursive);

  // Swallow all packets, so that the client can't say goodbye to the server.
  Framework::DatagramInterceptor = [](const Framework::Datagram&) {};
  Quit();
  Framework::DatagramInterceptor = nullptr;

  std::filesystem::remove_all(DataFolder);
  std::filesystem::rename(kept, DataFolder);
}

// Lets tests see how the game copes with a restart or an update of the server.
void SteppedGame::ReplaceServer(const Framework::Bytes& configuration) noexcept {
  const LocalServer::ServicesOptions options{.Port = Play.Services.Http.Port(),
                                             .GamePort = Play.Services.Game.Port(),
                                             .AllowsDeveloperMessages = true,
                                             .Seed = _luck,
                                             .Now = &Play.Clock(),
                                             .StartAt = StartAt,
                                             .Configuration = configuration};

  // Services can't be assigned, so the new ones are created in the same place in memory. In between, there are none. So
  // this function is noexcept: if the new ones can't be started, the program has to end.
  std::destroy_at(&Play.Services);
  std::construct_at(&Play.Services, DataFolder.parent_path() / "Services", options);
}

void SteppedGame::WaitForServer() {
  Player.WaitUntil([this] { return Get<CommandManagerModel>().Count() == 0; }, "the server's answers");
}

Engine::Scope& SteppedGame::Scope() const {
  Engine::Scope* const scope = CurrentScope();
  if (!scope) throw Framework::InvalidOperationError("The game is not running.");
  return *scope;
}

Shared::UserClientData& SteppedGame::User() const {
  return Get<Shared::UserClientData>();
}

Shared::UserClientData& SteppedGame::ServerUser() {
  return Play.Services.Room.PlayerOf("player1").State();
}

void SteppedGame::ChangeClientAndServer(const std::function<void(Shared::UserClientData&)>& change) {
  WaitForServer();
  // The server's clock stands still until a message comes. The change may depend on the time, so set its clock first.
  ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
  change(ServerUser());
  change(User());
}

}  // namespace Zendrik::Game
