// Steps that are written here, played over the real board.
#include <list>
#include <nlohmann/json.hpp>

#include "Engine/Content/ContentReader.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Map/LockGlobalMapPinsUtility.h"
#include "Zendrik.Scripts/Features/StoryLines/Playing/StoryLinePipeline.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using testing::HasSubstr;

struct StorySteps : GameTest {
  StorySteps() {
    Start();
    Executor.emplace(Scope());
  }
  ~StorySteps() override { Executor.reset(); }

  void Begin(const std::string& commands, const std::string& more = "") {
    const std::string text = R"({"StoryLineViewDescription": {)" + more + R"("Commands": [)" + commands + "]}}";
    Engine::Content& content = Contents.emplace_back();
    Engine::ReadContent(nlohmann::ordered_json::parse(text), "test", "Step_test", content,
                        [](auto&&...) { return nullptr; });
    Executor->Start(static_cast<StoryLineViewDescription&>(*content.Main()));
  }
  bool PlaysAfter(int frames) {
    for (; frames > 0; --frames) {
      Executor->CheckTaskExecuting();
      Player.Frames(1);
    }
    return Executor->CheckTaskExecuting();
  }
  std::int64_t Bet() const { return User().GetCounter("rate").Amount(); }
  void TapAt(std::string_view name) { Player.ClickAt(*Engine::Player::PlaceOf(Player.Wait(name))); }

  UiBlockController& Lock = UiBlockController::Instance();
  std::list<Engine::Content> Contents;
  std::optional<StoryLineStepExecutor> Executor;
};

const std::string InterceptBet =
    R"({"AwaitUIElementClickCommandScriptable": {"UiReferenceId": "Board/bet", "InterceptClick": true}})";

TEST_F(StorySteps, AnInterceptedClickIsKeptFromItsButtonOnceAndNotAtAllAfterAStop) {
  Begin(R"({"UiBlockEnableCommandScriptable": {}},)" + InterceptBet + R"(,{"UiBlockDisableCommandScriptable": {}})");
  ASSERT_TRUE(PlaysAfter(5));
  TapAt("DiceButton");
  TapAt("BetButton");
  EXPECT_FALSE(PlaysAfter(5));
  EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 0);
  EXPECT_EQ(Bet(), 1);
  TapAt("BetButton");
  EXPECT_EQ(Bet(), 2);

  Begin(InterceptBet);
  ASSERT_TRUE(PlaysAfter(5));
  Executor->Stop();
  TapAt("BetButton");
  EXPECT_EQ(Bet(), 3);
}

TEST_F(StorySteps, AStopTakesOnlyItsOwnExclusions) {
  Lock.AddExclusionObject("Board/dice");
  Begin(
      R"({"UiBlockAddExclusionCommandScriptable": {"UiReferenceIds": ["b", "", "c"]}}, {"DelayCommandScriptable": 9000})",
      R"("ExcludedElements": ["a"],)");
  ASSERT_TRUE(PlaysAfter(2));
  EXPECT_EQ(Lock.GetID(), " Board/dice a b c");
  Executor->Stop();
  EXPECT_EQ(Lock.GetID(), " Board/dice");
  Lock.ClearExclusion();
}

TEST_F(StorySteps, WhatIsMissingIsReportedAndLeavesNoLock) {
  Player.ExpectsErrors = true;
  Begin(R"({"UiBlockEnableCommandScriptable": {}}, {"AwaitUIElementClickCommandScriptable": "nothing"},
           {"AwaitClickOnPinCommandScriptable": "nowhere"},
           {"ExecuteActionsCommandScriptable": {"ActionIds": ["set_rate_5"]}})");
  EXPECT_TRUE(PlaysAfter(30));
  EXPECT_TRUE(BackButtonController::BlockBackButton);
  EXPECT_FALSE(PlaysAfter(45));
  EXPECT_THAT(Player.Errors,
              testing::IsSupersetOf({HasSubstr("Can't find object 'nothing'"), HasSubstr("`nowhere` not found")}));
  EXPECT_FALSE(Lock.IsActive());
  EXPECT_FALSE(BackButtonController::BlockBackButton);
  EXPECT_FALSE(Get<LockGlobalMapPinsUtility>().IsLockPin("stage_1"));
  EXPECT_EQ(Bet(), 5);
}

TEST_F(StorySteps, WaitsForWhatIsSoAlreadyEndAtOnce) {
  Begin(R"({"AwaitGradeCardIntervalIndexCommandScriptable": 0}, {"AwaitNextBuilderCommandScriptable": 0},
           {"AwaitCounterCommandScriptable": {"CounterId": "energy", "MatchedValue": 120}},
           {"WaitBottomPanelCommandScriptable": "Open"}, {"WaitUniversalRewardScreenCommandScriptable": "Close"},
           {"WaitBattleCommandScriptable": "End"}, {"WaitHeistCommandScriptable": "Close"})");
  EXPECT_FALSE(Executor->CheckTaskExecuting());
}

}  // namespace
}  // namespace Zendrik::Game
