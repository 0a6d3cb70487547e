// What gets in the way of the game's own lines: another line, an encounter, a way out of the base, a cut line.
#include <set>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/ScrollView.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapSceneRoot.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/Raids/AttackStates.h"
#include "Zendrik.Scripts/Features/StoryLines/Tests/StoryTest.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

// The helpers that ask about progress read the client's user, not the server's. A step can
// therefore count as ended here before the server knows of it, which the test with the cut line
// relies on.
struct StoryHolds : GameTest {
  static bool IsLocked() { return UiBlockController::Instance().IsActive(); }
  bool HasEnded(std::string_view step) const { return User().GetStoryLineStep(step).Value(); }
  // Gives an empty string while no base is loaded, so that a bot can ask for it in whatever scene
  // it is.
  std::string ShownBase() const {
    const auto* const base = Get<BuilderSceneProvider>().Root();
    return base ? base->BuilderDescription->Id() : "";
  }
  // The guide has just said how the dice roll by themselves.
  void ComeToAutoRollWithALessonDue() {
    StartAt = "tutor_step_65";
    Start();
    PlayCalmly(*this, [] { return Engine::Player::Shown("StoryHand/Finger") != nullptr; }, 60);
    // The lesson becomes due only now, when the hand is already shown, so that it meets a tutorial
    // step that is under way. Client and server are changed together, so that they still agree on
    // the user.
    ChangeClientAndServer([](Shared::IUser& user) {
      user.GetCounter("quests_open").SetAmount(1);
      user.GetStoryLine("quests").SetStep(user.Metadata().StoryLineSteps.Get("quests_1"));
    });
    // Pressing where the hand points opens the menu. Closing the menu brings the bubble with which
    // the callers begin.
    Player.Run("frames 30\npoint StoryHand/CursorRect");
    Player.Run("wait SettingsButton\nframes 30\nclick MenuPanel/CloseButton\nwait StoryBubble/WaitClick");
  }
  // The bubble is on top if there is a place where it can be pressed, so a window that covers it
  // makes this false. It has to be shown when this is called, because the result of Shown is
  // dereferenced.
  static bool IsHintOnTop() {
    return Engine::Player::PlaceToPress(*Engine::Player::Shown("StoryBubble/Animation")).has_value();
  }
  void ExpectHintBelow(const std::string& button, const std::string& window) {
    SCOPED_TRACE(window);
    // Without this check, a hint that had been covered from the start would pass the next one. The
    // last check shows that the hint was only covered and comes back into reach when the window
    // closes. The window needs a child named Close.
    EXPECT_TRUE(IsHintOnTop());
    Player.Run("click " + button + "\nwait " + window + "\nframes 15");
    EXPECT_FALSE(IsHintOnTop());
    Player.Run("click " + window + "/Close\ngone " + window + "\nframes 5");
    EXPECT_TRUE(IsHintOnTop());
  }
  void TapUntilEnded(std::string_view step) {
    // Each tap sends away one bubble, and the 25 frames let the next one come. Eight taps are the
    // limit, so a step that hangs fails the test instead of blocking it. The ASSERT leaves just
    // this helper; the calling test goes on after a failure.
    for (int taps = 0; taps < 8 && !HasEnded(step); ++taps) Player.Run("point StoryBubble/WaitClick\nframes 25");
    ASSERT_TRUE(HasEnded(step));
  }
};

TEST_F(StoryHolds, TwoLessonsThatAreDueTogetherTakeTheBoardInTurn) {
  StartAt = "pvp_1";
  Start();
  Quit();
  // This is set while the game is closed, so the next start finds both lessons due at the same
  // moment. If it were set during play, pvp_1 would simply have come first.
  ServerUser().GetStoryLine("heist").SetStep(ServerUser().Metadata().StoryLineSteps.Get("heist_1"));
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30");
  EXPECT_THAT(Player.TextOf("StoryBubble"), testing::HasSubstr("airdrop"));
  TapUntilEnded("pvp_1");
  EXPECT_FALSE(HasEnded("heist_1"));
  // No tap or roll lies between the end of the first lesson and this bubble: the second lesson has
  // to take the board by itself.
  Player.Run("wait StoryBubble/WaitClick\nframes 30");
  EXPECT_THAT(Player.TextOf("StoryBubble"), testing::HasSubstr("vault"));
  EXPECT_TRUE(IsLocked());
}

TEST_F(StoryHolds, ALessonThatIsDueSwitchesAutoRollOffAndTakesTheBoardAfterTheRoll) {
  StartAt = "board+quests";
  Start();
  Get<DiceRollUIPresenter>().SetStateWithNotification(RollButtonState::Held);
  const auto rolls = [&] { return User().GetCounter("rolls_made").Amount(); };
  // The init capture keeps the count from before the wait. The test goes on only after a roll has
  // been counted, which shows that the button really rolls by itself.
  Player.WaitUntil([&, before = rolls()] { return rolls() > before; }, "a roll");
  // Counted anew after that roll. If the count went from 0 to 1, it has to be 1 still when the
  // lesson locks the screen: the lesson may not let another roll slip in.
  const std::int64_t before = rolls();
  ChangeClientAndServer(
      [](Shared::IUser& user) { user.GetStoryLine("quests").SetStep(user.Metadata().StoryLineSteps.Get("quests_1")); });
  Player.WaitUntil([&] { return IsLocked(); }, "the lesson");
  EXPECT_EQ(rolls(), before);
  EXPECT_FALSE(Get<ClientData>().IsAutoDiceRoll.Value());
}

TEST_F(StoryHolds, TheTapThatSendsTheGuideAwayBuysNothing) {
  StartAt = "store_1";
  Start();
  PlayCalmly(*this,
             [] { return Engine::Player::Shown("StoreScreen") && Engine::Player::Shown("StoryBubble/WaitClick"); });
  // The same button is pressed twice. The first press lands on it while the guide speaks and may
  // only send her away; the second has to open the dialog, which shows that the button itself
  // works.
  Player.Run("frames 30\npoint energy_pack_1/BuyButton\ngone StoryBubble\nframes 30");
  EXPECT_FALSE(Engine::Player::Shown("LocalShopDialog"));
  Player.Run("click energy_pack_1/BuyButton\nwait LocalShopDialog");
}

// The parameters are the step to start at and the screen on which the guide speaks.
struct SpokenList : StoryHolds, testing::WithParamInterface<std::pair<const char*, const char*>> {};

TEST_P(SpokenList, MovesWithTheSwipeThatSendsTheGuideAway) {
  const auto [lesson, screen] = GetParam();
  StartAt = lesson;
  Start();
  PlayCalmly(*this, [&] { return Engine::Player::Shown(screen) && Engine::Player::Shown("StoryBubble/WaitClick"); });
  Player.Frames(30);
  const auto& list = *Player.Wait(screen).FindInChildren<Engine::ScrollView>();
  const Engine::Vector2 before = list.NormalizedPosition();
  // The drag starts in the middle of the list, while the bubble is still there. This one gesture
  // has to scroll the list and send the guide away, and it may not count as a press on an item
  // that lies under the finger.
  Player.DragFrom(list.Rectangle().ScreenArea().Center(), {0, 300});
  EXPECT_LT(list.NormalizedPosition().Y, before.Y);
  EXPECT_FALSE(Engine::Player::Shown("StoryBubble") || Engine::Player::Shown("LocalShopDialog"));
}

INSTANTIATE_TEST_SUITE_P(, SpokenList,
                         testing::Values(std::pair("store_1", "StoreScreen"), std::pair("albums_1", "AlbumScreen")));

// Has the parameters of SpokenList, but is a suite of its own, so that it can run with more
// screens: those of quests_1 and friends_1 too, which the test of the swipe doesn't cover.
struct SpokenScreen : SpokenList {};

TEST_P(SpokenScreen, IsNotClosedByTheBackKeyBeforeTheGuideIsSentAway) {
  const auto [lesson, screen] = GetParam();
  StartAt = lesson;
  Start();
  PlayCalmly(*this, [&] { return Engine::Player::Shown(screen) && Engine::Player::Shown("StoryBubble/WaitClick"); });
  Player.Run("frames 30\nback\nframes 30");
  EXPECT_TRUE(Engine::Player::Shown(screen));
  // The counterpart of the check above: once the bubble is gone, the same key closes the same
  // screen. Otherwise a screen that ignores the key altogether would pass.
  Player.Run("point StoryBubble/BubbleText\ngone StoryBubble\nback");
  Player.WaitUntilGone(screen);
}

INSTANTIATE_TEST_SUITE_P(, SpokenScreen,
                         testing::Values(std::pair("quests_1", "QuestsScreen"), std::pair("store_1", "StoreScreen"),
                                         std::pair("albums_1", "AlbumScreen"),
                                         std::pair("friends_1", "FriendsScreen")));

TEST_F(StoryHolds, ThePopupThatComesWhileTheGuideSpeaksHasTheBackKey) {
  StartAt = "store_1";
  Start();
  PlayCalmly(*this,
             [] { return Engine::Player::Shown("StoreScreen") && Engine::Player::Shown("StoryBubble/WaitClick"); });
  ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("opening_gift_given").SetAmount(0); });
  // The key is pressed twice. The first press belongs to the popup and closes it. The second comes
  // when the popup is gone, and has to leave both the screen and the bubble as they are.
  Player.Run("wait EventRewardScreen/Collect\nframes 30\nback\ngone EventRewardScreen\nback\nframes 30");
  EXPECT_TRUE(Engine::Player::Shown("StoreScreen") && Engine::Player::Shown("StoryBubble"));
}

TEST_F(StoryHolds, ARoadThatThePlayerHasOpenedBeforeTheHandCameCanBeClosed) {
  StartAt = "map_1";
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("MiningRewardScreen"); });
  Player.Run(
      "click Collect\ngone MiningRewardScreen\nclick Landing1/Pin\n"
      "wait GlobalMapLocationPopUpWindow");
  // A hint that isn't shown counts as 0, so it passes as long as the window's order is above 0. If
  // the window itself were gone, it would count as 0 too, and the comparison would fail.
  const auto height = [](const char* screen) {
    const auto* const shown = Engine::Player::Shown(screen);
    return shown ? shown->Find<Engine::Canvas>()->SortingOrder : 0;
  };
  // The order is checked in each of 60 frames, because a hint that comes up late could lie above
  // the window for a moment and be gone again at the end.
  for (int frame = 0; frame < 60; ++frame, Player.Frames(1)) {
    for (const char* hint : {"StoryBubble", "TutorialFrameOverlay"})
      ASSERT_LT(height(hint), height("GlobalMapLocationPopUpWindow")) << hint;
  }
  Player.Run("click GlobalMapLocationPopUpWindow/Close\ngone GlobalMapLocationPopUpWindow\ngone StoryBubble");
}

TEST_F(StoryHolds, ASwipeAcrossTheMapDoesNotLeaveTheHandBehind) {
  StartAt = "map_1";
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("MiningRewardScreen"); });
  // The swipe moves the pin before the hand comes. The press then goes to where the hand points,
  // not to the pin by name, so the window opens only if the hand has followed the map.
  Player.Run(
      "click Collect\ngone MiningRewardScreen\nwait StoryBubble\ndrag CharacterPin 0 -500\n"
      "wait StoryHand/Finger\nframes 30\npoint StoryHand/CursorRect\nwait GlobalMapLocationPopUpWindow");
}

TEST_F(StoryHolds, AMapThatIsLeftAsItTurnsToThePinCanBeDraggedAtTheNextVisit) {
  StartAt = "map_1";
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("MiningRewardScreen"); });
  Player.Run("click Collect\ngone MiningRewardScreen");
  // Declared before the binding whose listener writes to it: locals are destroyed in reverse
  // order, so the flag outlives the listener.
  bool hasTurned = false;
  Bindings turn;
  turn.Listen(Get<GlobalMapSceneProvider>().Root()->AnimateCameraCutsceneCompleteTrigger,
              [&](GlobalMapCameraScenarioType) { hasTurned = true; });
  Player.WaitUntil([&] { return hasTurned; }, "the camera");
  // The map is left as soon as the trigger has been seen, with no frames waited in between.
  // Whatever the lesson does to the camera then has no time to finish on this visit.
  Player.Back();
  Player.Wait("DiceButton");
  Player.Run("frames 30\nclick FlaggedGlobalMapButton\nwait CharacterPin\nframes 90");
  const Engine::Vector2 before = *Engine::Player::PlaceOf(Player.Wait("CharacterPin"));
  Player.Drag("CharacterPin", {0, -300});
  // The pin is dragged by 300, and more than 50 counts as moved. The margin allows for a map that
  // doesn't follow the finger exactly, but not for one that stays put.
  EXPECT_GT(Distance(*Engine::Player::PlaceOf(Player.Wait("CharacterPin")), before), 50);
}

TEST_F(StoryHolds, AHintOnTheMapLiesBelowTheWindowsThatThePlayerOpens) {
  StartAt = "map_1";
  Start();
  ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("store_open").SetAmount(1); });
  PlayCalmly(*this, [] { return Engine::Player::Shown("MiningRewardScreen"); });
  Player.Run("click Collect\ngone MiningRewardScreen\nwait StoryHand/Finger\nframes 30");
  // Two windows are opened one after the other over the same hint. The second call begins by
  // checking that the hint has survived the first.
  ExpectHintBelow("PowerPill", "TrophyRoadScreen");
  ExpectHintBelow("SupplyPill", "StoreScreen");
}

TEST_F(StoryHolds, AHintInARaidLiesBelowTheListOfOthers) {
  StartAt = "raid_1";
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick\nwait StoryHand/Finger\nframes 30");
  ExpectHintBelow("SwitchOpponent", "Opponents");
}

// Her frame has come under the lock.
TEST_F(StoryHolds, TheTutorialsLastHintLiesBelowWhatThePlayerOpensAtOnce) {
  ComeToAutoRollWithALessonDue();
  EXPECT_TRUE(IsHintOnTop());
  // The helper returns as soon as the bubble is there, and the menu is opened without waiting any
  // frames, so the hint is met at its very beginning.
  Player.Run("click OpenMenuButton\nwait SettingsButton\nframes 15");
  EXPECT_FALSE(IsHintOnTop());
}

TEST_F(StoryHolds, AnEncounterWaitsForTheLockToGo) {
  StartAt = "board+pvp";
  Start();
  Quit();
  // The encounter is scheduled directly on the server while the game is closed, so the client
  // learns of it when it starts.
  ServerUser().Metadata().Actions.Get("schedule_first_pvp").Reward->Award(ServerUser());
  Start();
  Player.Click("DiceButton");
  // The test takes the lock itself, so no lesson is needed. The dice are pressed first, since the
  // lock would keep the press from them.
  UiBlockController::Instance().BlockUi();
  // Once this holds, an encounter is pending. Without this wait, the loop below could pass merely
  // because there was nothing to show yet.
  Player.WaitUntil([&] { return User().PvpData().PvpAwaiting.Value() >= 0; }, "the encounter");
  for (int frame = 0; frame < Player.FramesOf(8); ++frame) {
    ASSERT_FALSE(Engine::Player::Shown("PvpNotification"));
    Player.Frames(1);
  }
  UiBlockController::Instance().UnlockUi();
  Player.Wait("PvpNotification");
}

TEST_F(StoryHolds, AStepOfTheBaseLetsGoWhenTheBaseIsLeftAndBeginsAnew) {
  StartAt = "main_1";
  Start();
  const char* const enter = "pressing ShelterButton\nuntil StoryBubble/WaitClick\nframes 20";
  Player.Run(enter);
  ASSERT_TRUE(IsLocked());
  const std::string first = Player.TextOf("StoryBubble");
  // The base is left through the state machine, because the lock keeps the player from the button.
  // Both the lock and the back key have to be free afterwards, or the player would be stuck on the
  // board.
  Get<ZendrikStateMachine>().SwitchToPath(false);
  Player.Run("wait DiceButton\nframes 15\ngone StoryBubble");
  EXPECT_FALSE(IsLocked());
  EXPECT_FALSE(BackButtonController::BlockBackButton);

  Player.Run(enter);
  // The same words as at the first visit show that the step has begun from its start and not from
  // where it was left.
  EXPECT_EQ(Player.TextOf("StoryBubble"), first);
}

// Two fingers are as quick as that.
TEST_F(StoryHolds, AStepOfTheBaseWaitsForAScreenThatWasOpenedOnTheWayThere) {
  StartAt = "main_1";
  Start();
  Player.Wait("ShelterButton");
  Player.Frames(10);
  // Both buttons are pressed before either press can take the other button away. The base and the
  // trophy road are then on their way at the same time.
  for (const char* button : {"PowerPill", "ShelterButton"})
    Player.ClickAt(*Engine::Player::PlaceOf(*Engine::Player::Shown(button)), 0);
  Player.Run("wait BuilderScreen\nwait TrophyRoadScreen/Close");
  // Gives the step time to begin in spite of the open screen, which it must not do. Closing that
  // screen has to be enough to bring the bubble.
  Player.Frames(Player.FramesOf(5));
  EXPECT_FALSE(Engine::Player::Shown("StoryBubble"));
  Player.Run("click TrophyRoadScreen/Close\nwait StoryBubble/WaitClick");
  EXPECT_TRUE(IsLocked());
  TapUntilEnded("main_1");
}

// The lesson leads through a base that is not begun.
TEST_F(StoryHolds, NobodyEntersTheBaseBeforeItsLessonTakesTheBoard) {
  StartAt = "tutor_step_5";
  Start();
  Quit();
  ServerUser().GetCounter("rolls_made").SetAmount(5);
  Start();
  Player.Click("DiceButton");
  // The place is looked up once and then pressed again and again, even if the button itself is no
  // longer there. The taps begin right after the roll and end with the lock, so they cover the
  // whole gap between the two.
  const auto place = *Engine::Player::PlaceOf(Player.Wait("ShelterButton"));
  for (int taps = 0; !IsLocked(); ++taps) {
    ASSERT_LT(taps, Player.FramesOf(30));
    Player.ClickAt(place, 0);
  }
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<PathState>());
  // The server had 5 rolls, and the one press on the dice makes 6.
  EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 6);
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] { return HasEnded("tutor_step_50"); });
}

TEST_F(StoryHolds, ThePrizesOfTheFirstNewSetWaitForTheGuide) {
  Start();
  Quit();
  ServerUser().GetCounter("inventory_open").SetAmount(1);
  // The exact price leaves nothing over, so the fifth card completes the set with the last of the
  // supply.
  ServerUser().GetCounter("supply").SetAmount(750);  // the price of the set
  Start();
  Player.Run("click OpenInventoryButton\nwait InventoryScreen\nframes 30");
  for (const std::string card : {"HatCard", "TorsoCard", "LegsCard", "BootsCard"})
    Player.Run("pressing " + card + "/Body\nuntil " + card + "/Requirement");
  Player.Run("pressing BackpackCard/Body\nuntil StoryBubble/WaitClick\nframes 90");
  EXPECT_TRUE(Engine::Player::Shown("NewSetScreen"));
  // The screen of the set is open already, but its way on appears only after the guide has been
  // sent away. Otherwise one tap could serve both her and the prizes.
  EXPECT_FALSE(Engine::Player::Shown("NewSetScreen/TapToContinue"));
  Player.Run(
      "point StoryBubble/BubbleText\nwait NewSetScreen/TapToContinue\nframes 15\npoint "
      "NewSetScreen/TapToContinue\ngone NewSetScreen");
  EXPECT_FALSE(IsLocked());
}

TEST_F(StoryHolds, ALessonThatWaitsForAnEncounterHoldsNoFinishedBase) {
  StartAt = "pvp_1";
  Start();
  BuildUpTo(*this, "base_1_3_4");
  Quit();
  ServerUser().GetCounter("supply").Add(3000);
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30");
  TapUntilEnded("pvp_1");
  Player.Run("pressing ShelterButton\nuntil BuilderScreen");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] { return ShownBase() == "BUILDER_BASE_2"; });
  // The line is still active although the bot has reached the next base. This shows that the
  // lesson was really waiting all along; a line that had ended would hold up nothing anyway.
  EXPECT_TRUE(Get<IStoryScenarioActiveStateProvider>().StoryScenarioIsActive());
}

// The lesson's step begins anew there, and brings up the HUD.
TEST_F(StoryHolds, AForkAndABossKeepTheBoardToThemselvesAlsoAfterARestart) {
  StartAt = "tutor_step_65";
  Start();
  // The order matters: the second round goes on from where the first has stopped, so the fork has
  // to come before the boss.
  for (const auto& [screen, button] :
       {std::pair{"ForkScreen", "RightWay/Go"}, std::pair{"BossFightScreen", "ContinueButton"}}) {
    SCOPED_TRACE(screen);
    PlayCalmly(*this, [&] { return Engine::Player::Shown(screen) != nullptr; }, 60);
    Restart();
    Player.Wait(screen);
    Player.Frames(30);
    for (const char* panel : {"BottomPanel", "DungeonScreen"}) EXPECT_FALSE(Engine::Player::Shown(panel)) << panel;
    Player.Click(button);
    // The panels were only held back: as soon as the fork or the boss is done with, the HUD has to
    // come up.
    for (const char* panel : {"BottomPanel", "DungeonScreen"}) Player.Wait(panel);
  }
}

// Whoever needs many rolls for the first boss has the next lesson due by then.
TEST_F(StoryHolds, ALessonThatIsDueWhileTheGuideSpeaksLetsHerFinish) {
  ComeToAutoRollWithALessonDue();
  Player.Frames(30);
  // These are still the words of the tutorial, although the quests lesson has been due since
  // before the bubble came. After the tap, the bubble, the hand and the frame have to be there
  // together under the lock.
  EXPECT_THAT(Player.TextOf("StoryBubble"), testing::HasSubstr("by themselves"));
  Player.Run("point StoryBubble/BubbleText\nwait StoryHand/Finger\nframes 30");
  EXPECT_TRUE(IsLocked());
  EXPECT_TRUE(Engine::Player::Shown("StoryBubble"));
  EXPECT_TRUE(Engine::Player::Shown("TutorialFrameOverlay"));
}

TEST_F(StoryHolds, TheFirstTrapIsThereAsTheGuideSpeaksOfItAndHerBubbleFadesAway) {
  StartAt = "attacks_1";
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30");
  EXPECT_EQ(User().GetCounter("mine").Amount(), 0);
  Player.Run("point StoryBubble/BubbleText\nframes 40");
  EXPECT_THAT(Player.TextOf("StoryBubble"), testing::HasSubstr("from me"));
  EXPECT_EQ(User().GetCounter("mine").Amount(), 1);
  Player.Run("point StoryBubble/BubbleText");
  // Collects the different opacities of the bubble until it is gone. One that vanishes at once
  // gives a single value, while a fade such as 1, 0.6, 0.2 gives three. The opacity is read only
  // after Shown has found the bubble in that frame.
  std::set<float> seen;
  const auto& bubble = *Player.Wait("StoryBubble/Animation").Find<Engine::CanvasGroup>();
  for (; Player.Shown("StoryBubble"); Player.Frames(1)) seen.insert(bubble.Alpha);
  EXPECT_GE(seen.size(), 3u);
}

TEST_F(StoryHolds, ALessonWhoseAttackIsCalledOffEnds) {
  StartAt = "heist_1";
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick");
  Player.WaitUntil([&] { return HasEnded("heist_1"); }, "the lesson's end");
  // The attack is called off after the first step has ended, when the line has already gone on.
  // The action is made on the user directly, and the ASSERT makes sure that it was allowed.
  ASSERT_TRUE(User().Metadata().Actions.Get("call_off_heist").Make(User()).IsRight());
  Player.Frames(5);
  EXPECT_FALSE(Get<IStoryScenarioActiveStateProvider>().StoryScenarioIsActive());
}

TEST_F(StoryHolds, TheHandPointsAtAChestThoughAFrameTakesLongAsTheRaidBegins) {
  StartAt = "raid_1";
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick\nwait RaidScreen");
  // One single frame lasts a second, just as the raid appears; exchange returns the usual frame
  // time, which is then restored. An animation could skip to its end in such a frame, and a hand
  // placed by it would miss the chest.
  const auto frameTime = std::exchange(Player.FrameTime, std::chrono::seconds(1));
  Player.Frames(1);
  Player.FrameTime = frameTime;
  // The press goes to where the hand points. The hand disappears only if it has really pointed at
  // something that takes the lesson further.
  Player.Run("wait StoryHand/Finger\nframes 30\npoint StoryHand/CursorRect\ngone StoryHand");
}

struct StoryPick : StoryHolds, testing::WithParamInterface<int> {};

// By how long the chests are shown: the guide may only begin to speak of them.
TEST_P(StoryPick, TakesTheHintAwayWhileTheServerStillJudgesIt) {
  StartAt = "raid_1";
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick\nwait Aim0");
  Player.Frames(GetParam());
  // The answer to the pick is held back far longer than the 45 frames below, so the hint has to go
  // because of the press alone. The step itself must not end yet.
  Play.Services.Game.AnswerAfter = std::chrono::hours(1);
  Player.Run("click Aim0\nframes 45");
  EXPECT_FALSE(Engine::Player::Shown("StoryBubble") || Engine::Player::Shown("StoryHand"));
  EXPECT_FALSE(HasEnded("raid_2"));
  Play.Services.Game.AnswerAfter = {};
  // The delay is lifted and the line is cut as well, so the pick has to survive a new connection
  // before the lesson can go on to the end of raid_3.
  Play.Services.Game.Cut();
  PlayCalmly(*this, [&] { return HasEnded("raid_3"); });
}

INSTANTIATE_TEST_SUITE_P(, StoryPick, testing::Values(0, 60));

struct StorySwap : StoryHolds, testing::WithParamInterface<bool> {};

// By whether the guide has just begun to speak of the chests. If not, she speaks of those of the next opponent.
TEST_P(StorySwap, LeavesNoHintBeforeAClosedDoor) {
  StartAt = "raid_1";
  Start();
  Player.Run(
      "wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick\nclick SwitchOpponent\nwait OpponentItem/Go");
  if (GetParam()) Player.Wait("StoryHand/Finger");
  Player.Click("OpponentItem/Go");
  // The test sets this itself instead of waiting for the character, so the swap can go on as soon
  // as it is ordered.
  Get<RaidSceneProvider>().Root()->CharacterHolder->CharacterProvider->IsCharacterRaidReady = true;
  Player.Run("wait ScreenFader\ngone ScreenFader\nframes 15");
  EXPECT_FALSE(Engine::Player::Shown("StoryBubble") || Engine::Player::Shown("StoryHand"));
  // If the hand had come before the swap, the test ends with the hints gone. Otherwise the lesson
  // has yet to speak, and the name in its bubble has to be that of the new target, not of the one
  // left behind.
  if (GetParam()) return;
  Player.Run("wait Aim0\nwait StoryHand/Finger\nframes 15");
  EXPECT_THAT(Player.TextOf("StoryBubble"), testing::HasSubstr(Player.TextOf("Target/Name")));
}

INSTANTIATE_TEST_SUITE_P(, StorySwap, testing::Bool());

// A step whose hand is shown in one scene, and the button that leads out of that scene.
struct Way {
  const char* Step;
  const char* Button;
};

struct StoryWays : StoryHolds, testing::WithParamInterface<Way> {};

TEST_P(StoryWays, AreNoLongerShownOnceTheirSceneIsLeft) {
  const auto& [step, button] = GetParam();
  StartAt = step;
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("StoryHand/Finger") != nullptr; });
  Player.Frames(30);
  // Makes sure that the frame was there before the press, or its absence at the end would prove
  // nothing.
  EXPECT_TRUE(Engine::Player::Shown("TutorialFrameOverlay/MaskSprite"));
  const std::string words = Player.TextOf("StoryBubble");
  const auto& states = Get<GameStateMachineModel>();
  const auto* const before = states.State();
  Player.ClickAt(*Engine::Player::PlaceOf(Player.Wait(button)), 0);
  // Waits until the button is gone and the state has changed, since either can happen first. The
  // old state is only compared by its address and not used, as it may be destroyed by then.
  for (int frames = 0; Engine::Player::Shown(button) || states.State() == before; ++frames) {
    ASSERT_LT(frames, Player.FramesOf(10));
    Player.Frames(1);
  }
  // The words fade, and the next ones may follow at once.
  const auto isSaid = [&] { return Engine::Player::Shown("StoryBubble") && Player.TextOf("StoryBubble") == words; };
  // A short grace for the fade. Only the old words count as left behind, so a bubble with the
  // words of the next step passes. The hand and the mask get no grace beyond this.
  for (int frames = Player.FramesOf(0.2); frames > 0 && isSaid(); --frames) Player.Frames(1);
  EXPECT_FALSE(isSaid());
  for (const char* name : {"StoryHand", "MaskSprite"}) EXPECT_FALSE(Engine::Player::Shown(name)) << name;
}

// The step gives each test its name, which works because these ids have only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Tutorial, StoryWays,
                         testing::Values(Way{"tutor_step_8", "ShelterButton"}, Way{"tutor_step_50", "LeaveBaseButton"},
                                         Way{"tutor_step_60", "OpenInventoryButton"}),
                         [](const auto& test) { return test.param.Step; });

TEST_F(StoryHolds, TheShadeFadesEvenlyWhileTheWindowThatItLedToOpens) {
  StartAt = "quests_1";
  Start();
  Player.Run("wait StoryHand/Finger\nframes 30\npoint QuestsButton");
  const auto& frame = *Player.Wait("TutorialFrameOverlay/MaskSprite").Find<Engine::CanvasGroup>();
  bool hasOutlastedButton = false;
  // The mask has to keep its full opacity in every frame in which the overlay is still shown; it
  // may not fade by itself. The flag makes sure that the overlay was seen at least once after the
  // button had gone, which is the moment in question.
  for (; Engine::Player::Shown("TutorialFrameOverlay"); Player.Frames(1)) {
    EXPECT_EQ(frame.Alpha, 1);
    hasOutlastedButton |= !Engine::Player::Shown("QuestsButton");
  }
  EXPECT_TRUE(hasOutlastedButton);
}

TEST_F(StoryHolds, NothingOfTheBasesLessonLiesOverTheBoard) {
  StartAt = "tutor_step_50";
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("StoryHand/Finger") != nullptr; });
  Player.Run("frames 30\npoint LeaveBaseButton");
  // Unlike in the test of the ways above, there is no grace here: in the first frame in which the
  // board is the current state, the hints have to be gone already.
  Player.WaitUntil([&] { return Get<GameStateMachineModel>().IsIn<PathState>(); }, "the board");
  for (const char* name : {"StoryBubble", "StoryHand", "TutorialFrameOverlay"}) {
    EXPECT_FALSE(Engine::Player::Shown(name)) << name;
  }
}

struct StoryFirstVisit : StoryHolds, testing::WithParamInterface<const char*> {};

TEST_P(StoryFirstVisit, ShowsNoWayOutOfTheBaseBeforeTheFirstWeapon) {
  StartAt = GetParam();
  Start();
  // Some of the steps start on the board and others may start in the base, so the hand is followed
  // only if the base isn't shown yet.
  if (!Engine::Player::Shown("BuilderScreen")) {
    Player.Run("wait StoryHand/Finger\nframes 15\npoint StoryHand/CursorRect\nwait BuilderScreen");
  }
  for (int frames = Player.FramesOf(4); frames > 0; --frames) {
    const Engine::Object* const button = Engine::Player::Shown("LeaveBaseButton");
    // The button may exist, but then it has to be fully transparent. It is looked at in every
    // frame, since a short flash would be a way out too.
    EXPECT_FALSE(button && button->Find<Engine::CanvasGroup>()->Alpha > 0);
    Player.Frames(1);
  }
  EXPECT_TRUE(Engine::Player::Shown("StoryBubble"));
}

INSTANTIATE_TEST_SUITE_P(Tutorial, StoryFirstVisit, testing::Values("tutor_step_8", "tutor_step_10", "tutor_step_30"),
                         [](const auto& test) { return test.param; });

// Each of the first rolls leads to a tile of its own, of which she speaks next.
TEST_F(StoryHolds, NobodyRollsBeforeTheGuideHasSaidWhereTo) {
  StartAt = "tutor_step_1";
  Start();
  PlayCalmly(*this, [&] { return HasEnded("tutor_step_1"); });
  Quit();
  // Launch is used instead of Start so that the test can tap while the game is still coming up.
  // WaitUntilPlaying makes up for it further down.
  Launch();
  bool hasTapped = false;
  while (!IsLocked()) {
    Player.Frames(1);
    const Engine::Object* const dice = Engine::Player::Shown("DiceButton");
    // Each round begins with a frame, so this goes on waiting until the dice can be pressed. From
    // then on they are pressed in every frame until the lock comes.
    if (!dice || !Engine::Player::CanBePressed(*dice)) continue;
    Player.ClickAt(*Engine::Player::PlaceOf(*dice), 0);
    hasTapped = true;
  }
  // If the dice could not be pressed at all before the lock, the count below would prove nothing.
  EXPECT_TRUE(hasTapped);
  EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 1);
  WaitUntilPlaying();
  PlayCalmly(*this, [&] { return HasEnded("tutor_step_4"); });
  EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 3);
}

// The lesson's map has no way out of its own.
TEST_F(StoryHolds, AWeaponThatWaitsInTheSecondBaseLeadsToNoMapWithoutAButton) {
  StartAt = "bases_1";
  Start();
  Quit();
  for (int card = 0; card < 5; ++card) {
    const std::string id = "base_2_1_" + std::to_string(card);
    // Card numbers without a building are skipped. The cards that exist, from base_2_1_0 to
    // base_2_1_4, are raised on the server while the game is closed.
    if (ServerUser().Metadata().Buildings.Contains(id)) ServerUser().GetBuilding(id).GradeIndex.SetValue(3);
  }
  ServerUser().GetCounter("supply").SetAmount(5000);  // it waits until it can be paid for
  Start();
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([] { return Engine::Player::Shown("WeaponScreen"); });
  // The way out of the workshop has to lead to the board, and the bot then has to be able to play
  // on from there.
  Player.Run("frames 30\nclick LeaveWorkshopButton\nwait DiceButton");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
}

// What leads to its scene may fail under the lock.
TEST_F(StoryHolds, ALessonWhoseSceneCannotBeLoadedBeginsAnew) {
  StartAt = "tutor_step_60";
  Player.ExpectsErrors = true;
  Start();
  Player.Wait("StoryHand/Finger");
  ASSERT_TRUE(IsLocked());
  // The test raises the signal itself instead of making a scene fail. The lock has to be gone as
  // soon as Raise returns, with no frame in between; the step then locks the screen again when it
  // begins anew.
  Get<ZendrikStateMachine>().OnLedBack.Raise();
  EXPECT_FALSE(IsLocked());
  Player.Wait("StoryHand/Finger");
  EXPECT_TRUE(IsLocked());
  PlayCalmly(*this, [&] { return HasEnded("tutor_step_62"); });
}

// Their event may be over by the time that the game is opened again.
TEST_F(StoryHolds, ALessonWaitsForItsEventAndHoldsUpNothing) {
  StartAt = "events_1";
  Start();
  Player.Wait("StoryBubble");
  const auto left = std::chrono::milliseconds(User().GetEvent("pve_event_0").GetRemainingTime());
  ASSERT_GT(left.count(), 0);
  Quit();
  // The clock passes the end of the event by five seconds while the game is closed: with 90
  // minutes left, it moves on by 90 minutes and 5 seconds. The lesson therefore starts without its
  // event.
  Play.Pass(left + std::chrono::seconds(5));
  Start();
  ASSERT_FALSE(User().GetEvent("pve_event_0").IsActive());
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(2);
  EXPECT_FALSE(HasEnded("events_1"));
  EXPECT_TRUE(Get<IStoryScenarioActiveStateProvider>().StoryScenarioIsActive());
  // The line waits, but the base stays open. The two questions have different answers here, so
  // they can't be replaced by one.
  EXPECT_FALSE(Get<IStoryScenarioActiveStateProvider>().HoldsBase());

  Player.WaitUntil(
      [&] {
        Play.Pass(std::chrono::minutes(10));
        return User().GetEvent("pve_event_0").IsActive();
      },
      "the next event");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] { return HasEnded("events_1"); });
}

TEST_F(StoryHolds, ALessonThatLosesItsEventWhileItPlaysBeginsAnewWithTheNext) {
  StartAt = "events_1";
  Start();
  // The tournament comes later.
  ChangeClientAndServer([](Shared::UserClientData& user) { user.GetCounter("all_boosts_due").SetAmount(1); });
  const auto passEvent = [&](std::string_view event, bool isActive) {
    Player.WaitUntil(
        [&] {
          // The state is checked before time passes, so the clock doesn't run on once the event is
          // as wanted. Time moves in steps of ten minutes, and the game gets to react between
          // them.
          if (User().GetEvent(event).IsActive() == isActive) return true;
          Play.Pass(std::chrono::minutes(10));
          return false;
        },
        event);
  };
  // The guide speaks before the hand comes.
  for (const auto& [lesson, event, part] : {std::tuple{"events_1", "pve_event_0", "StoryBubble"},
                                            {"events_1", "pve_event_0", "StoryHand/Finger"},
                                            {"tournament_1", "tournament_event_0", "StoryBubble"},
                                            {"tournament_1", "tournament_event_0", "StoryHand/Finger"}}) {
    SCOPED_TRACE(testing::Message() << lesson << " " << part);
    Player.Frames(15);  // the bubble of the last lesson fades
    PlayCalmly(*this, [&] { return Engine::Player::Shown(part); });
    ASSERT_TRUE(IsLocked());
    passEvent(event, false);
    Player.WaitUntil([] { return !IsLocked(); }, "the board");
    Player.Frames(3);
    ExpectNothingOfStoryLeft();
    EXPECT_FALSE(HasEnded(lesson));
    passEvent(event, true);
    // The comparison is made with a string_view, since two plain pointers would be compared by
    // address.
    if (part != std::string_view("StoryBubble"))
      PlayCalmly(*this, [&] { return HasEnded(lesson) && !Engine::Player::Shown("StoryBubble"); });
  }
}

// Each step is played without the line, and the next begins with the reload that a long absence of it brings.
TEST_F(StoryHolds, ACutLineLosesNoStepAndLeavesNoLock) {
  StartAt = "tutor_step_8";
  Player.ExpectsErrors = true;  // of the line
  Start();
  const std::int64_t supply = User().GetCounter("supply").Amount();
  for (const char* step : {"tutor_step_8", "tutor_step_10"}) {
    WaitForServer();
    // Refusing comes before cutting, or the client could be back at once and the step would be
    // played with the line after all.
    Play.Services.Game.RefuseWith = "already_connected";
    Play.Services.Game.Cut();
    Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] { return HasEnded(step); });
    // The client has ended the step, but the server doesn't know of it yet. Otherwise the step
    // would not have been played without the line.
    ASSERT_FALSE(ServerUser().GetStoryLineStep(step).Value());
    Play.Pass(std::chrono::seconds(60));
    Player.Wait("LoadingScreen");
    // The reload may come while a step holds the lock, and the loading screen must not inherit it.
    EXPECT_FALSE(IsLocked());
    Play.Services.Game.RefuseWith.reset();
    WaitUntilPlaying();
    WaitForServer();
    // The step is still ended after the reload, so what was played without the line has not been
    // lost.
    ASSERT_TRUE(HasEnded(step));
  }
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  // The walls cost 108.
  EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), supply + 640 - 108);
}

}  // namespace
}  // namespace Zendrik::Game
