#include "Zendrik.Scripts/Play/Bot/Bot.h"

#include <fmt/format.h>

#include "Engine/Content/Assets.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using BotTest = GameTest;

TEST_F(BotTest, MeetsEverythingOnTheBoardAndNothingGoesWrong) {
  StartAt = "board+map";  // which shows the way to new locations
  Bot bot(*this, {});
  const auto hasMetAll = [&] { return bot.EventCounts().Missing().empty() && bot.EventCounts()["OutOfEnergy"] > 0; };
  bot.PlayUntil([&] { return hasMetAll() || bot.EventCounts()["Roll"] >= 1000; });
  EXPECT_TRUE(hasMetAll()) << bot.EventCounts().ToString();
}

TEST_F(BotTest, NoticesWhatGoesWrong) {
  Bot bot(*this, {.Restarts = false, .OnlyRolls = true});
  const auto expectFailure = [&](int rolls, const char* words) {
    EXPECT_THAT([&] { bot.Play(rolls); }, testing::ThrowsMessage<Framework::Error>(testing::HasSubstr(words)));
  };
  bot.Play(0);

  ServerUser().GetCounter("mine").Add(1);
  expectFailure(0, R"("mine" is null in the client and 1 on the server)");
  ServerUser().GetCounter("mine").Add(-1);

  LongAmount& supply = Get<TopPanelUIPresenter>().View()->Supply.Get();
  supply.SetValue(7);
  expectFailure(0, "Supply\" shows 7 in place of 0");
  supply.SetValue(0);

  Engine::Object& button = Player.Wait("ShelterButton");
  button.SetLocalScale({9, 9, 1});
  expectFailure(1, "\"BottomPanel\" lies over");
  button.SetLocalScale({1, 1, 1});

  auto& hand = Get<StoryLineFistViewModel>();
  hand.ShowInstantly();
  expectFailure(1, "the guide's hand points at nothing");
  hand.HideInstantly();

  // The configuration may name what has no look yet. Anything else that is missing is a fault.
  EXPECT_EQ(ViewDescriptionManager::GetViewDescription<CounterViewDescription>("amber").GetResult(), nullptr);
  bot.Play(1);
  EXPECT_EQ(bot.EventCounts()["MissingLook"], 1);
  EXPECT_TRUE(Engine::Assets::Current().Load<Engine::Object>("Amber").IsDone());
  expectFailure(1, "There is no asset \"Amber\"");

  Get<IDiceRollProvider>().CanExecute = false;
  Player.FrameTime = std::chrono::milliseconds(300);
  expectFailure(1, "nothing has happened");
}

TEST(BotRuns, RepeatBySeed) {
  const auto play = [](unsigned seed) {
    const Engine::TemporaryFolder folder;
    SteppedGame game(folder);
    Bot bot(game, {.Seed = seed, .HasUnevenFrames = true});
    bot.Play(15);
    return fmt::format("{} s\n{}", bot.SecondsPlayed(), bot.EventCounts().ToString());
  };
  const std::string first = play(3);
  EXPECT_EQ(play(3), first);
  EXPECT_NE(play(4), first);
}

}  // namespace
}  // namespace Zendrik::Game
