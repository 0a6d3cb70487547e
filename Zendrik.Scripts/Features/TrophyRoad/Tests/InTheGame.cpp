/*
 * Plays the real game through its interface to check when the popup for a reached power goal
 * appears, what it waits for and what it leaves behind. A test raises a counter or completes a
 * quest, then waits for the popup with the expected number and dismisses it. These changes don't
 * travel from the client to the server, so the helpers make them on both sides. Between actions,
 * the tests let frames pass for screens and animations.
 */
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {
namespace {

class TrophyRoadTest : public Installation {
 protected:
  void SetUp() override {
    // Start reads this, so it has to be set before.
    StartAt = "board+trophy_road+base+inventory";
    Start();
  }

  // Ten power for each.
  void BeatBosses(int count) {
    WaitForServer();
    for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetCounter("bosses_defeated").Add(count);
  }
  // Completes the goal directly, whatever the player's power is, so a test can pick any goal
  // without earning it.
  void Complete(const char* quest) {
    for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetQuest(quest).Complete();
  }
  // Waits for this very number, so a row of calls also checks the order of the popups. The click
  // only starts the closing animation, and the popup may still be there when this returns.
  void Dismiss(const std::string& points) {
    Player.Wait("TrophyCongratulationsPopup/Points=" + points);
    Player.Frames(15);
    Player.Click("TrophyContinue");
  }
  // Looks once, after 30 frames, so false means that the popup had time to come and didn't.
  bool ComesUp() {
    Player.Frames(30);
    return Player.Shown("TrophyCongratulationsPopup");
  }
};

TEST_F(TrophyRoadTest, StagesThatArePassedAtOnceOrUnderThePopupAreAnnouncedInTurn) {
  // Six bosses bring 60 power, which passes the goals 130 and 160 at once.
  BeatBosses(6);
  Complete("trophy_220");
  Player.Wait("TrophyContinue");
  // The popup for 130 is still open, so this goal has to join the queue.
  Complete("trophy_400");
  Dismiss("130");
  Player.Wait("CharacterTrophyRoadScene/Character");
  for (const char* points : {"160", "220", "400"}) Dismiss(points);
  EXPECT_FALSE(ComesUp());
  EXPECT_EQ(ServerUser().GetCounter("energy_max").Amount(), 60);
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);

  Player.Click("PowerPill");
  Player.Wait("TrophyRoadScreen/ConditionCounterValue=1,800");
  EXPECT_TRUE(Player.Shown("ConditionCounterValue=160") && Player.Shown("ConditionCounterValue=270"));
  EXPECT_FALSE(Player.Shown("ConditionCounterValue=130"));
  // PlaceOf finds nothing for an element that exists but is scrolled out of view, as 160 is below.
  EXPECT_TRUE(Player.PlaceOf(Player.Wait("ConditionCounterValue=400"))) << "it opens where the player is";
  EXPECT_FALSE(Player.PlaceOf(Player.Wait("ConditionCounterValue=160")));
  Player.Back();
  Player.WaitUntilGone("TrophyRoadScreen");
  Restart();
  EXPECT_FALSE(ComesUp());
}

TEST_F(TrophyRoadTest, AStageWithoutALookShowsWhatItBrings) {
  WaitForServer();
  Quit();
  // The content is changed between Quit and Start, so that the game loads the road without this
  // look.
  ChangeContent("TrophyRoad/TrophyLooks.set.json", R"(["trophy_130"],)", "");
  Start();
  BeatBosses(3);
  Player.Wait("TrophyCongratulationsPopup/Points=130");
  EXPECT_EQ(Player.TextOf("RewardsLayoutGroup"), "250 5");
  Dismiss("130");
}

TEST_F(TrophyRoadTest, ASecondTapOnTheButtonBuysNothingBeneath) {
  WaitForServer();
  // With plenty of supply, a tap that reaches the inventory would buy something and show in the
  // amount.
  for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetCounter("supply").Add(5000);
  Player.Click("OpenInventoryButton");
  Player.Wait("LegsCard");
  Player.Frames(30);
  Complete("trophy_160");
  const Engine::Object& button = Player.Wait("TrophyContinue");
  Player.Frames(15);
  // Keeps the place rather than the button, because the later taps must hit whatever lies there by
  // then.
  const Engine::Vector2 place = *Player.PlaceToPress(button);
  const auto supplyAfterATap = [&] {
    Player.ClickAt(place);
    Player.Frames(4);
    return User().GetCounter("supply").Amount();
  };
  const std::int64_t supply = supplyAfterATap();
  // The popup stays until its closing animation ends, so it catches this second tap.
  EXPECT_EQ(supplyAfterATap(), supply);
  Player.WaitUntilGone("TrophyCongratulationsPopup");
  Player.Frames(15);
  // Once the popup has gone, the same tap does buy. This proves that the check above wasn't passed
  // merely because nothing lay beneath.
  EXPECT_LT(supplyAfterATap(), supply);
}

TEST_F(TrophyRoadTest, TheSceneOfASetGivesTheBaseAndTheInventoryBack) {
  const auto interrupt = [&](const char* quest, const char* points, const char* screen) {
    Player.Wait(screen);
    // The camera has to come to rest before its position is taken for the comparison.
    Player.Frames(30);
    const Engine::Camera& camera = *Engine::Camera::Main();
    const Engine::Vector3 before = camera.Owner().Position();
    Complete(quest);
    Player.Wait("CharacterTrophyRoadScene/Character");
    Dismiss(points);
    Player.WaitUntilGone("CharacterTrophyRoadScene");
    Player.Wait(screen);
    Player.Frames(30);
    EXPECT_LT(Distance(camera.Owner().Position(), before), 0.1f) << screen;
  };
  Player.Click("OpenInventoryButton");
  interrupt("trophy_160", "160", "InventoryScreen");
  Player.Click("InventoryScreen/CloseButton");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(0);
  Player.Frames(30);
  Get<TrophyCongratulationsPopupUIPresenter>().BeginWait();  // ends when the player leaves the board
  Player.Click("ShelterButton");
  interrupt("trophy_320", "320", "BuildingCard1");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
}

TEST_F(TrophyRoadTest, TheStageThatTheLastUpgradeOfASetReachesComesAfterTheSet) {
  WaitForServer();
  for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetCounter("supply").Add(5000);
  Player.Click("OpenInventoryButton");
  // Four of the five pieces don't reach 160 yet. Popups for lower goals may come up on the way, so
  // the script presses TrophyContinue as well.
  for (const char* card : {"TorsoCard", "HatCard", "LegsCard", "BootsCard"})
    Player.Run(fmt::format("pressing TrophyContinue {0}/Body\nuntil {0}/Requirement", card));
  ASSERT_FALSE(User().GetQuest("trophy_160").Is(Shared::QuestStateDescription::Enum().Complete));
  Player.Run("pressing BackpackCard/Body\nuntil NewSetScreen/TapToContinue");
  ASSERT_TRUE(User().GetQuest("trophy_160").Is(Shared::QuestStateDescription::Enum().Complete));
  // The last piece completes the set and the goal together, and the popup waits while the screen
  // of the new set is open.
  EXPECT_FALSE(ComesUp());
  Player.Run("point NewSetScreen/TapToContinue");

  Player.Wait("CharacterTrophyRoadScene/Character");
  // Acts as if the dialog about a lost connection appeared. The character has to vanish at once,
  // but the popup must still work.
  Get<IConnectionTimeoutController>().OnDialogShow.Raise();
  EXPECT_FALSE(Player.Shown("CharacterTrophyRoadScene/Character"));
  Dismiss("160");
  Player.WaitUntilGone("CharacterTrophyRoadScene");
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(TrophyRoadTest, AnAnnouncementWaitsForWhoeverHoldsItBack) {
  auto& popup = Get<TrophyCongratulationsPopupUIPresenter>();
  popup.BeginWait();
  popup.CompleteWaiting(true);  // nothing was reached, so nothing waits on
  // The call before dropped the first request, so this makes a new one, which the goal below then
  // has to wait for.
  popup.BeginWait();
  BeatBosses(3);
  EXPECT_FALSE(ComesUp());
  // Announces that something else is shown first. The popup has its answer now, but goes on
  // waiting for CompleteOrderedProcess.
  popup.CompleteWaiting(true);
  EXPECT_FALSE(ComesUp());
  ASSERT_TRUE(popup.IsOrderedProcessReady());
  popup.CompleteOrderedProcess();
  EXPECT_TRUE(ComesUp());
  // The back button doesn't close this popup, so it is still there afterwards.
  Player.Back();
  EXPECT_TRUE(ComesUp());
  // The game may end while one is shown and another waits.
  Complete("trophy_220");
}

}  // namespace
}  // namespace Zendrik::Game
