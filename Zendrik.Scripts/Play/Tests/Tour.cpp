#include <gmock/gmock.h>

#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

namespace Zendrik::Game {
namespace {

TEST(Tour, TakesANewPlayerFromTheTermsToTheSecondArea) {
  constexpr int seedOfTheScript = 5;
  const Engine::TemporaryFolder folder;
  SteppedGame game(folder, seedOfTheScript);
  game.AsksQuestions = true;
  // A picture takes a frame in which no time passes.
  game.Player.TakePicture = [](const std::filesystem::path&) { Engine::FrameLoop::Current().Step({}); };
  game.Launch();
  game.Player.Run(Engine::ReadWholeFile("tools/tour.play"));
  EXPECT_EQ(game.Player.TextOf("BiomePanel"), "A new land! Dusty Flats");
  EXPECT_FALSE(game.Player.Shown("PlayerHealthBar")) << "left over from the boss";
}

}  // namespace
}  // namespace Zendrik::Game
