/*
 * Plays a new player's first launch through the interface and compares what the screen shows with
 * what the server has stored. The player's side is read through User() and the server's through
 * ServerUser(), so each test that reads the server's side calls WaitForServer first. The tests
 * pick a look by hand, reload in the middle of the choice, vary the frame time during the
 * measuring, and let a bot play up to the dice button.
 */
#include "Engine/Interface/Image.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"

namespace Zendrik::Game {
namespace {

class FirstLaunch : public GameTest {
 protected:
  FirstLaunch() { StartAt = ""; }

  bool CanPress(std::string_view name) { return Player.CanBePressed(Player.Wait(name)); }
  // How many presses lead to the end of a row.
  int PressThrough(std::string_view arrow) {
    // The arrow is checked before each press, so a row that already stands at its end gives 0. An
    // arrow that never locks would keep this loop running.
    int presses = 0;
    for (; CanPress(arrow); ++presses) Player.Click(arrow);
    return presses;
  }
  std::int64_t Statistic() {
    return ServerUser()
        .ReadOnly()
        .Statistics[Shared::UserStatisticDescription::Enum().IsFirstCustomizeCompleted]
        .Value();
  }
  // Compares by Id, so a scene counts as open only while it is listed among the loaded scenes.
  bool IsOpen(std::string_view scene) {
    return std::ranges::count(Get<SceneManager>().LoadedScenes(), scene, &SceneContainer::Id) > 0;
  }
};

TEST_F(FirstLaunch, EveryChoiceReachesTheServerAndOutlastsARestart) {
  Start();
  EXPECT_FALSE(CanPress("BeardStyleSlot/Prev"));
  const Engine::Sprite* const shaven = Player.Wait("BeardStyleSlot/Icon").Find<Engine::Image>()->Sprite();
  // Seven presses from the first style lead to index 7, the last one. The single Prev after the
  // restart makes it 6, which is the value expected from the server at the end.
  EXPECT_EQ(PressThrough("BeardStyleSlot/Next"), 7);
  EXPECT_NE(Player.Wait("BeardStyleSlot/Icon").Find<Engine::Image>()->Sprite(), shaven);
  EXPECT_EQ(PressThrough("HairColorSlot/Next"), 5);
  EXPECT_EQ(PressThrough("HairStyleSlot/Next"), 11);
  EXPECT_EQ(PressThrough("SkinColorSlot/Next"), 2);

  // A woman has no beard and her own hair; the man keeps his.
  Player.Click("ChangeGender");
  Player.Frames(2);
  EXPECT_FALSE(Player.Shown("BeardStyleSlot") || CanPress("HairStyleSlot/Prev"));
  Player.Click("HairStyleSlot/Next");
  Player.Back();
  // Close hasn't been pressed yet, so after the restart the slots are there again and the
  // statistic is still 0, although the choices are kept.
  Restart();
  EXPECT_EQ(User().Customization().GetGender(), Shared::GenderType::Female);
  // The woman's row was moved one step from its start, so one step back must reach the start
  // again.
  EXPECT_EQ(PressThrough("HairStyleSlot/Prev"), 1);
  Player.Click("ChangeGender");
  Player.Click("BeardStyleSlot/Prev");
  WaitForServer();
  EXPECT_EQ(Statistic(), 0);

  // The game goes on once the screen has faded, for what follows takes its scene.
  const auto goesOn = [&] { return !User().Metadata().Actions.Get("equip_prison_set").Check(User()).IsRight(); };
  Player.WaitUntil([&] { return !IsOpen("Bench"); }, "the end of the measuring");
  Player.Click("CustomizeScreen/Close");
  // Checks at every frame in which the screen is still visible, so a step that starts too early is
  // noticed even if it lasts only one frame.
  for (; Player.Shown("CustomizeScreen"); Player.Frames(1)) EXPECT_FALSE(goesOn());
  Player.Wait("DiceButton");
  WaitForServer();
  const Shared::CharacterCustomizeData& look = ServerUser().Customization();
  EXPECT_THAT((std::array{look.BeardStyleIndex(), look.HairColorIndex.Value(), look.HairStyleIndex(),
                          look.SkinColorIndex.Value()}),
              testing::ElementsAre(6, 5, 11, 2));
  EXPECT_EQ(Statistic(), 1);
  EXPECT_FALSE(IsOpen("Bench") || IsOpen(SceneKeys::CharacterCustomization));
  EXPECT_TRUE(goesOn());

  Restart();
  EXPECT_FALSE(Player.Shown("CustomizeScreen"));
}

TEST_F(FirstLaunch, AReloadDoesNotCountAsTheChoice) {
  Start();
  const Engine::Ref<Engine::Object> screen = Player.Wait("CustomizeScreen");
  Get<ILobbyReloadController>().Reload();
  // The reference turns false once the old screen is destroyed. Without this wait, the check below
  // could find the old screen instead of the new one.
  Player.WaitUntil([&] { return !screen; }, "the end of the screen");
  WaitUntilPlaying();
  WaitForServer();
  EXPECT_TRUE(Player.Shown("CustomizeScreen"));
  EXPECT_EQ(ServerUser().GetCounter("first_customization_complete").Amount(), 0);
}

TEST_F(FirstLaunch, ASlowDeviceGetsPlainerGraphics) {
  using enum QualityTier;
  // The tier changes between 62 and 63 ms and again between 124 and 126 ms, which is about 16 and
  // 8 frames per second.
  for (const auto [milliseconds, tier] : {std::pair{62, High}, {63, Low}, {124, Low}, {126, UltraLow}}) {
    SCOPED_TRACE(milliseconds);
    Player.FrameTime = std::chrono::milliseconds(milliseconds);
    Launch();
    Player.WaitUntil([&] { return SessionScope() && IsOpen("Bench"); }, "the measuring");
    // Each round begins at High, so a lower tier can't be left over from the round before.
    Get<DeviceQualitySettingModel>().SetQuality(High);
    Player.WaitUntil([&] { return !IsOpen("Bench"); }, "its end");
    EXPECT_EQ(Get<DeviceQualitySettingModel>().CurrentProfile().QualityTier, tier);
  }
}

TEST_F(FirstLaunch, TheBotMakesASurvivorAndSeesTheIntro) {
  Start();
  AsksQuestions = true;
  Launch();
  Player.Click("license_agreement_dialog/OkButton");
  WaitUntilPlaying();
  Bot bot(*this, {});
  bool hasSeenFilm = false;
  bot.StopAt([&] {
    // Collected with |= because the film is gone by the time the dice button ends the run.
    hasSeenFilm |= Player.Shown("IntroFilm") != nullptr;
    return Player.Shown("DiceButton") != nullptr;
  });
  EXPECT_TRUE(hasSeenFilm);
  EXPECT_EQ(bot.EventCounts()["SurvivorMade"], 1);
  WaitForServer();
  EXPECT_EQ(Statistic(), 1);
}

}  // namespace
}  // namespace Zendrik::Game
