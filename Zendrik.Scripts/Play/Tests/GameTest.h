#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "Engine/Play/Player.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

// The whole game in a test: the client with its content, the local services, a stepped clock, and a player.
//
//   TEST_F(GameTest, ARollCostsEnergy) {
//     Start();                       // until the loading screen has gone
//     Player.Click("DiceButton");
//     WaitForServer();
//     EXPECT_LT(ServerUser().GetCounter("energy").Amount(), before);
//     Restart();                     // the same player on the same data
//     Get<RollBetService>()...       // any service of the current state's scope, or above it
//   }
//
// A test fails for every error that is logged, unless it sets Player.ExpectsErrors.
namespace Zendrik::Game {

class GameTest : private Engine::TemporaryFolder, public testing::Test, public SteppedGame {
 protected:
  GameTest() : SteppedGame(static_cast<const TemporaryFolder&>(*this)) {}
  ~GameTest() override {
    Quit();
    if (!Player.ExpectsErrors) EXPECT_THAT(Player.Errors, testing::IsEmpty());
  }

  // The server gets what that sends, and the line is cut before the answer comes.
  void LoseAnswerTo(const std::function<void()>& action) {
    WaitForServer();
    const LocalServer::Player& server = Play.Services.Room.PlayerOf("player1");
    const std::int64_t index = server.NextIndex();
    Play.Services.Game.AnswerAfter = std::chrono::hours(1);
    action();
    Player.WaitUntil([&] { return server.NextIndex() > index; }, "the server");
    Play.Services.Game.AnswerAfter = {};
    Play.Services.Game.Cut();
  }
};

}  // namespace Zendrik::Game
