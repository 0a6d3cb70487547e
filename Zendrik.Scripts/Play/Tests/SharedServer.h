#pragma once

#include "Engine/Play/Player.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/Tests/Process.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

// A server for several clients, each in a process of its own. Real time counts for nothing: the server's clock stands
// until the test sets it, and those of the clients crawl.
struct SharedServer {
  explicit SharedServer(const std::string& startAt) {
    Now.Set(SteppedGame::StartTime);
    Services.emplace(Folder / "Services", LocalServer::ServicesOptions{.Seed = 5, .Now = &Now, .StartAt = startAt});
  }

  // In the client's process: opens the game, and plays it from the board on.
  void PlayAs(const std::string& name, const std::function<void(Engine::Player&)>& play) {
    const SteppedClocks device(Now);
    StaticOptions::TestEnvironment = true;
    StaticOptions::ServicesUrl = Services->Url();
    StaticOptions::Clocks = &device;
    Engine::Application application({Folder / name, "Content"});
    const Framework::Listener crawls(application.Frames().At(Engine::FramePoint::Input),
                                     [&] { Now.Set(static_cast<std::int64_t>(Now.Get()) + 1); });
    Engine::Player player;
    player.Pause = std::chrono::milliseconds(2);
    player.Patience = 600;
    application.Assets().OpenScene("Start");
    player.Run("wait DiceButton\ngone LoadingScreen");
    play(player);
    player.WaitUntil([] { return SessionScope()->Resolve<CommandManagerModel>().Count() == 0; }, "the server");
  }

  void ServeUntil(const std::function<bool()>& condition) {
    LocalServer::WaitUntil("the clients get on", [&] { return Services->Serve(), condition(); });
  }
  void ServeToTheEnd(LocalServer::Process& client) {
    ServeUntil([&] { return client.Status().has_value(); });
    ASSERT_EQ(client.Status(), 0) << client.Output();
  }

  const Engine::TemporaryFolder Folder;
  Framework::SetNow Now;
  std::optional<LocalServer::LocalServices> Services;  // begin once the clock is set
};

}  // namespace Zendrik::Game
