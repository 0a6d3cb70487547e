// Steps that are written here, played over the real board.
#include <list>
#include <nlohmann/json.hpp>

#include "Engine/Application/Screen.h"
#include "Engine/Content/ContentReader.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Map/LockGlobalMapPinsUtility.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Features/StoryLines/Playing/StoryLinePipeline.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// Plays short lists of commands, written as JSON in the tests, over a running game. The fixture
// starts the game and then makes an executor of its own; Begin() turns a list into a description
// and hands it over. From then on the step advances by polling CheckTaskExecuting() between
// frames, which PlaysAfter(), PlayOut() and PlayUntilShown() do, so a test that has used Player
// directly must call one of them to let the step go on. Results are read from the user's counters,
// from what is shown and from the one UiBlockController that the whole game shares. StoryStepsAway
// begins with the map and the base at hand as well.
class PathState;

namespace {

using testing::HasSubstr;

struct StorySteps : GameTest {
  explicit StorySteps(const char* startAt = "board") {
    StartAt = startAt;
    Start();
    // Made only after Start(), since it is built on the scope of the running game.
    Executor.emplace(Scope());
  }
  // The executor goes before Contents, which holds the description it was given by reference.
  ~StorySteps() override { Executor.reset(); }

  // The text in `more` is put right before "Commands", so it must be empty or end with a comma, as
  // in `"ExcludedElements": ["a"],`.
  void Begin(const std::string& commands, const std::string& more = "") {
    const std::string text = R"({"StoryLineViewDescription": {)" + more + R"("Commands": [)" + commands + "]}}";
    // Kept until the test ends, because the executor works on a reference into it. A list does not
    // move its elements when a second Begin() adds one.
    Engine::Content& content = Contents.emplace_back();
    // ordered_json keeps the keys in the order written; plain json would sort them.
    Engine::ReadContent(nlohmann::ordered_json::parse(text), "test", "Step_test", content,
                        [](auto&&...) { return nullptr; });
    // The cast is unchecked and holds because the text above has StoryLineViewDescription as its
    // root.
    Executor->Start(static_cast<StoryLineViewDescription&>(*content.Main()));
  }
  // Polls before each frame and once more at the end, so 5 frames make 6 polls. It runs all the
  // frames even if the step ends early, and tells whether the step is still going.
  bool PlaysAfter(int frames) {
    for (; frames > 0; --frames) {
      Executor->CheckTaskExecuting();
      Player.Frames(1);
    }
    return Executor->CheckTaskExecuting();
  }
  void PlayOut() {
    Player.WaitUntil([&] { return !Executor->CheckTaskExecuting(); }, "the step's end");
  }
  void PlayUntilShown(std::string_view name) {
    // The poll stands first, so the step advances on each check. A step that is over before the
    // element appears does not satisfy the wait.
    Player.WaitUntil([&] { return Executor->CheckTaskExecuting() && Engine::Player::Shown(name); }, name);
  }
  std::int64_t Bet() const { return User().GetCounter("rate").Amount(); }
  // Clicks at the element's place on the screen, not on the element itself, so a lock or an
  // overlay can keep the tap from it.
  void TapAt(std::string_view name) { Player.ClickAt(*Engine::Player::PlaceOf(Player.Wait(name))); }

  // Shared by the whole game and not owned by the fixture, so an exclusion that a test adds itself
  // must be taken back by it.
  UiBlockController& Lock = UiBlockController::Instance();
  std::list<Engine::Content> Contents;
  // Optional, because it can be made only once the game runs and one test replaces it.
  std::optional<StoryLineStepExecutor> Executor;
};

const std::string InterceptBet =
    R"({"AwaitUIElementClickCommandScriptable": {"UiReferenceId": "Board/bet", "InterceptClick": true}})";

TEST_F(StorySteps, AnInterceptedClickIsKeptFromItsButtonOnceAndNotAtAllAfterAStop) {
  Begin(R"({"UiBlockEnableCommandScriptable": {}},)" + InterceptBet + R"(,{"UiBlockDisableCommandScriptable": {}})");
  ASSERT_TRUE(PlaysAfter(5));
  // This tap falls on the locked screen, so no roll may be counted. The next one ends the wait but
  // is kept from the button, so the bet stays 1.
  TapAt("DiceButton");
  TapAt("BetButton");
  EXPECT_FALSE(PlaysAfter(5));
  EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 0);
  EXPECT_EQ(Bet(), 1);
  // The step is over, so the same tap now reaches the button and the bet goes from 1 to 2.
  TapAt("BetButton");
  EXPECT_EQ(Bet(), 2);

  Begin(InterceptBet);
  ASSERT_TRUE(PlaysAfter(5));
  // Stopped while it still waits for the click; the next tap must reach the button, which makes
  // the bet 3.
  Executor->Stop();
  TapAt("BetButton");
  EXPECT_EQ(Bet(), 3);
}

TEST_F(StorySteps, AHintStaysUntilACommandHidesIt) {
  Begin(R"({"BubbleStoryLineCommandScriptable": {"TextLocalKey": "bet", "CloseOnFinish": false}},
           {"CursorCommandScriptable": "Board/bet"}, {"AwaitUIElementClickCommandScriptable": "Board/bet"},
           {"DelayCommandScriptable": 1000}, {"CursorCommandScriptable": {"Action": "CloseWindow"}},
           {"DelayCommandScriptable": 9000})");
  PlayUntilShown("StoryHand/Finger");
  ASSERT_TRUE(PlaysAfter(5));
  TapAt("BetButton");
  // The tap has ended the wait, but the delay of 1000 still runs, so the hand must be there. After
  // 60 more frames the delay is over and "CloseWindow" has hidden it. The last delay keeps the
  // step alive, so the bubble is checked while the step still plays.
  ASSERT_TRUE(PlaysAfter(20));
  EXPECT_TRUE(Engine::Player::Shown("StoryHand/Finger"));
  ASSERT_TRUE(PlaysAfter(60));
  EXPECT_FALSE(Engine::Player::Shown("StoryHand/Finger"));
  EXPECT_TRUE(Engine::Player::Shown("StoryBubble"));
}

TEST_F(StorySteps, TheHandStaysAtItsButtonWhenTheWindowGetsNarrower) {
  Begin(R"({"CursorCommandScriptable": "Board/bet"}, {"DelayCommandScriptable": 9000})");
  PlayUntilShown("StoryHand/Finger");
  Engine::Screen::Size = {540, 1440};
  ASSERT_TRUE(PlaysAfter(5));
  // Taps where the hand points, not at the button by name. The bet rises to 2 only if the hand has
  // followed the button to its new place.
  TapAt("StoryHand/CursorRect");
  // The size is a static value, so it is set back before the check.
  Engine::Screen::Size = Engine::Screen::DefaultSize;
  EXPECT_EQ(Bet(), 2);
}

TEST_F(StorySteps, AStopTakesOnlyItsOwnExclusions) {
  // Added by the test and not by the step, so Stop() must leave it alone.
  Lock.AddExclusionObject("Board/dice");
  Begin(
      R"({"UiBlockAddExclusionCommandScriptable": {"UiReferenceIds": ["b", "", "c"]}}, {"DelayCommandScriptable": 9000})",
      R"("ExcludedElements": ["a"],)");
  ASSERT_TRUE(PlaysAfter(2));
  // The step's own list gives "a" and its command gives "b" and "c"; the empty id leaves no entry.
  EXPECT_EQ(Lock.GetID(), " Board/dice a b c");
  Executor->Stop();
  EXPECT_EQ(Lock.GetID(), " Board/dice");
  Lock.RemoveExclusionObject("Board/dice");
}

TEST_F(StorySteps, WhatIsMissingIsReportedAndLeavesNoLock) {
  Player.ExpectsErrors = true;
  Begin(R"({"UiBlockEnableCommandScriptable": {}}, {"AwaitUIElementClickCommandScriptable": "nothing"},
           {"AwaitClickOnPinCommandScriptable": "nowhere"},
           {"ExecuteActionsCommandScriptable": {"ActionIds": ["set_rate_5"]}})");
  // A wait for something missing lasts a while before it gives up: after 30 frames the step still
  // plays and holds the back button, after 45 more it has ended.
  EXPECT_TRUE(PlaysAfter(30));
  EXPECT_TRUE(BackButtonController::BlockBackButton);
  EXPECT_FALSE(PlaysAfter(45));
  // Other errors may be reported besides these two.
  EXPECT_THAT(Player.Errors,
              testing::IsSupersetOf({HasSubstr("Can't find object 'nothing'"), HasSubstr("`nowhere` not found")}));
  EXPECT_FALSE(Lock.IsActive());
  EXPECT_FALSE(BackButtonController::BlockBackButton);
  EXPECT_FALSE(Get<LockGlobalMapPinsUtility>().IsLockPin("stage_1"));
  Player.Frames(30);
  EXPECT_FALSE(Engine::Player::Shown("exception_dialog/Root"));
  // The last command sets the bet to 5, which shows that the step went on past both failed waits.
  EXPECT_EQ(Bet(), 5);
}

TEST_F(StorySteps, WaitsForWhatIsSoAlreadyEndAtOnce) {
  Begin(R"({"AwaitGradeCardIntervalIndexCommandScriptable": 0},
           {"AwaitCounterCommandScriptable": {"CounterId": "energy", "MatchedValue": 50}},
           {"WaitBottomPanelCommandScriptable": "Open"}, {"WaitUniversalRewardScreenCommandScriptable": "Close"},
           {"WaitEventRewardScreenCommandScriptable": "Close"}, {"AwaitNewInventorySetCommand": "Close"},
           {"WaitUniversalAutoRewardScreenCommandScriptable": "Close"}, {"AwaitPvpCompleteUICommandScriptable": {}},
           {"WaitCloseAutorewardLVLUpScreenCommandScriptable": "Close"},
           {"WaitBattleCommandScriptable": "End"}, {"WaitHeistCommandScriptable": "Close"})");
  // One poll and no frame of the test's own: a single wait that holds on would keep the step
  // running here.
  EXPECT_FALSE(Executor->CheckTaskExecuting());
}

TEST_F(StorySteps, AStepCanTakeTheBoardAgainWhileItSpeaks) {
  const std::string takes = R"({"TakeBoardCommandScriptable": {}},)";
  // The board is taken twice but the block is lifted once, and even so the step must end and no
  // lock may remain.
  Begin(takes + R"({"BubbleStoryLineCommandScriptable": {"TextLocalKey": "bet", "CloseOnFinish": false}},)" + takes +
        R"({"UiBlockDisableCommandScriptable": {}})");
  PlayOut();
  EXPECT_FALSE(Lock.IsActive());
}

struct StoryStepsAway : StorySteps {
  StoryStepsAway() : StorySteps("board+map+base") {}

  // The scene goes in through `more`, hence the comma at the end of the text.
  void BeginIn(const std::string& scene, const std::string& commands) {
    Begin(commands, R"("SceneSelectionData": {"PreferScene": ")" + scene + R"("},)");
  }
  void TapWhereTheHandPoints() {
    PlayUntilShown("StoryHand/Finger");
    // A fatal failure here leaves only this helper, not the test that called it.
    ASSERT_TRUE(PlaysAfter(10));
    TapAt("StoryHand/CursorRect");
    PlayOut();
  }
};

TEST_F(StoryStepsAway, TheHandOnTheMapPointsAtAPinThatTakesTheTap) {
  const std::string pin = R"({"AwaitClickOnPinCommandScriptable": "stage_1"})";
  const auto& pins = Get<LockGlobalMapPinsUtility>();
  BeginIn("GlobalMap", R"({"WaitGlobalMapReadyCommandScriptable": {}}, {"DelayCommandScriptable": 500},
                          {"NewLocationPopupCloseBtnStateCommandScriptable": false},)" +
                           pin);
  TapWhereTheHandPoints();
  Player.Wait("GlobalMapLocationPopUpWindow");
  // The step has hidden the close button, and that outlasts the step; ClearTutorialCommand below
  // brings it back, so that it can be clicked.
  EXPECT_FALSE(Engine::Player::Shown("GlobalMapLocationPopUpWindow/Close"));
  EXPECT_FALSE(pins.IsLockPin("stage_2"));
  Begin(R"({"ClearTutorialCommand": {}})");
  PlayOut();
  Player.Run("click GlobalMapLocationPopUpWindow/Close\ngone GlobalMapLocationPopUpWindow");

  // One who leaves instead finds no hand on the board.
  Begin(pin);
  ASSERT_TRUE(PlaysAfter(10));
  // While one pin is awaited the others are locked. Leaving the map must end the wait and unlock
  // them, although nobody tapped the pin.
  EXPECT_TRUE(pins.IsLockPin("stage_2"));
  Player.Click("MiningScreen/Close");
  PlayOut();
  Player.WaitUntilGone("StoryHand");
  EXPECT_FALSE(pins.IsLockPin("stage_2"));
}

TEST_F(StoryStepsAway, AFlightOverTheMapEndsOnTheBaseThatTheHandLeadsInto) {
  BeginIn("GlobalMap", R"({"AwaitGlobalMapCutsceneCommandScriptable": {}},
                          {"GlobalMapCameraToCurrentBuilderCommandScriptable": {}},
                          {"AwaitClickOnBuilderCommandScriptable": "BUILDER_BASE_1"})");
  TapWhereTheHandPoints();
  Player.Run("wait BuilderScreen\ngone StoryHand");
}

TEST_F(StoryStepsAway, WhoHasJustLeftTheMapIsAwaitedAtNoPin) {
  for (const std::string pin : {R"({"AwaitClickOnPinCommandScriptable": "stage_1"})",
                                R"({"AwaitClickOnBuilderCommandScriptable": "BUILDER_BASE_1"})"}) {
    BeginIn("GlobalMap", R"({"WaitGlobalMapReadyCommandScriptable": {}})");
    PlayOut();
    Player.Click("MiningScreen/Close");
    // Begins right after the click, without waiting for the board, so the step meets a player who
    // is on the way out of the map. It must end by itself, as no pin will be tapped.
    Begin(pin);
    PlayOut();
    Player.Run("until DiceButton");
  }
}

TEST_F(StoryStepsAway, AStepThatLeavesItsLockToTheNextLeavesNoneIfNoneComes) {
  // Plays a step of the game's own content through the pipeline, because the handing on of a lock
  // concerns what comes after a step. Here nothing else is queued.
  StoryLinePipeline line(Scope());
  line.Enqueue("tutor_step_8");
  Player.WaitUntil([&] { return line.Update() && Engine::Player::Shown("StoryHand/Finger"); }, "the hand");
  EXPECT_TRUE(Lock.IsActive());
  TapAt("StoryHand/CursorRect");
  Player.WaitUntil([&] { return !line.Update(); }, "the step's end");
  EXPECT_FALSE(Lock.IsActive());
}

TEST_F(StoryStepsAway, TheScreenOfTheBaseIsStrippedAndRestored) {
  BeginIn("Builder", R"({"WaitBuilderReadyCommandScriptable": {}}, {"DelayCommandScriptable": 2000},
                        {"CameraScenarioCommandScriptable": {}}, {"BuilderCardsVisibilityCommandScriptable": true},
                        {"SetBuilderUIDefaultStates": {}})");
  PlayOut();
  Player.Run("gone LeaveBaseButton\nframes 45");
  // The card exists all the while and only its size on the screen changes, so the same reference
  // serves for both checks.
  const Engine::Object& card = Player.Wait("BuildingCard1/Body");
  EXPECT_EQ(card.Rectangle()->ScreenArea().Size().X, 0);
  Begin(R"({"ShowBuilderScreenBuilderCommandScriptable": {}}, {"CameraFocusNextBuilderCommandScriptable": {}})");
  PlayOut();
  Player.Run("wait LeaveBaseButton\nframes 45");
  EXPECT_GT(card.Rectangle()->ScreenArea().Size().X, 0);
}

TEST_F(StoryStepsAway, WhatBelongsToTheBoardWaitsForThePlayerToComeBack) {
  BeginIn("Builder",
          R"({"WaitBuilderReadyCommandScriptable": {}}, {"NewLocationWidgetCommandScriptable": "DisableAutoOpen"})");
  PlayUntilShown("BuilderScreen");
  // The player is in the base, so the command for the board holds the step up and WaitsForBoard
  // tells why. Going back to the board lets it finish and clears the flag.
  ASSERT_TRUE(PlaysAfter(60));
  EXPECT_TRUE(Executor->Story().WaitsForBoard);
  Player.Run("pressing LeaveBaseButton\nuntil DiceButton");
  PlayOut();
  EXPECT_FALSE(Executor->Story().WaitsForBoard);
}

TEST_F(StoryStepsAway, NobodyWhoHasJustLeftTheBoardSeesItsButtons) {
  Player.Click("ShelterButton");
  // Waits only until the board's state is left, not until the base is shown, so the step begins
  // between the two.
  Player.WaitUntil([&] { return !Get<GameStateMachineModel>().IsIn<PathState>(); }, "the way out");
  Begin(R"({"ShowDefaultMainUI": {}})");
  PlayUntilShown("BuilderScreen");
  ASSERT_TRUE(PlaysAfter(60));
  EXPECT_FALSE(Engine::Player::Shown("DiceButton"));
  Player.Run("pressing LeaveBaseButton\nuntil DiceButton");
  PlayOut();
}

TEST_F(StoryStepsAway, WhatIsSwitchedOffComesBack) {
  // Switches all four things one way, plays the step out and then taps the bet button, so each
  // call also shows whether the button works: the bet stays 1 after the first and is 2 after the
  // second.
  const auto set = [&](bool isOn) {
    const std::string flag = isOn ? "true" : "false";
    Begin(R"({"ChangeBtnEnableStateCommandScriptable": {"UiReferenceId": "Board/bet", "IsEnable": )" + flag + R"(}},
             {"AfkChestStateCommandScriptable": )" +
          flag + R"(}, {"GlobalMapBottomPanelStateCommandScriptable": )" + flag + R"(}, {"CameraMovement)" +
          (isOn ? "Enable" : "Disable") + R"(CommandScriptable": {}})");
    PlayOut();
    TapAt("BetButton");
  };
  const auto& map = Get<AutoRewardScreenViewModel>().Model();
  set(false);
  EXPECT_EQ(Bet(), 1);
  EXPECT_FALSE(map.ChestActive.Value() || map.BottomPanelActive.Value());
  EXPECT_FALSE(Get<BuilderSceneProvider>().Root()->IsEnabledInput);
  set(true);
  EXPECT_EQ(Bet(), 2);
  EXPECT_TRUE(map.ChestActive.Value() && map.BottomPanelActive.Value());
  EXPECT_TRUE(Get<BuilderSceneProvider>().Root()->IsEnabledInput);
}

TEST_F(StoryStepsAway, AFinishedBaseGivesWayToTheNext) {
  // BuildUpTo() takes the game far ahead, so the executor is let go first and made anew from the
  // scope that is there afterwards.
  Executor.reset();
  BuildUpTo(*this, "base_2_1_0");
  Executor.emplace(Scope());
  // As it is right after the last building.
  User().CurrentBuilder().SetValue(&User().Metadata().Builders.Get("BUILDER_BASE_1"));
  BeginIn("Builder", R"({"WaitBuilderReadyCommandScriptable": {}}, {"DelayCommandScriptable": 1000},
                        {"AwaitNextBuilderCommandScriptable": 1}, {"WaitBuilderReadyCommandScriptable": {}})");
  PlayUntilShown("BuilderScreen");
  ASSERT_EQ(Get<BuilderSceneProvider>().Root()->BuilderDescription->Id(), "BUILDER_BASE_1");
  // Changes the current base while the step waits for the next one. The second wait for readiness
  // then holds the step until the new base is there, so its id can be checked right after
  // PlayOut().
  User().CurrentBuilder().SetValue(&User().Metadata().Builders.Get("BUILDER_BASE_2"));
  PlayOut();
  EXPECT_EQ(Get<BuilderSceneProvider>().Root()->BuilderDescription->Id(), "BUILDER_BASE_2");
  Player.Wait("BuildingCard1");
}

}  // namespace
}  // namespace Zendrik::Game
