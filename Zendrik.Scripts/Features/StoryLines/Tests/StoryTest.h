#pragma once

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

// For tests whose player is in the middle of a story.
namespace Zendrik::Game {

// While it lives, it reads in the game's log which commands begin, in place of the reporter that each launch brings.
class CommandWatch : public Engine::ICrashReporter {
 public:
  explicit CommandWatch(SteppedGame& game) : _game(game) {
    _game.Play.AlsoServe = [this] {
      Engine::Logger::CrashReporter = this;
      Engine::Logger::EnableCrashReports = true;
    };
  }
  ~CommandWatch() override {
    _game.Play.AlsoServe = nullptr;
    Engine::Logger::CrashReporter = nullptr;
  }

  int Count = 0;
  std::string Latest;

 private:
  void Log(const std::string& line) override {
    const auto at = line.find("StoryLine Execute ");
    if (at == line.npos) return;
    ++Count;
    Latest = line.substr(at + 18);
  }
  void RecordException(const std::exception_ptr&) override {}

  SteppedGame& _game;
};

inline bool IsTelling(const SteppedGame& game) {
  return game.Get<IStoryScenarioActiveStateProvider>().StoryScenarioIsActive();
}

// Goes on as the story says.
inline void PlayCalmly(SteppedGame& game, const std::function<bool()>& isThere, int mostRolls = 8) {
  Bot bot(game, {.Restarts = false, .OnlyRolls = true});
  bot.StopAt([&] { return isThere() || bot.EventCounts()["Roll"] > mostRolls; });
  if (!isThere()) throw Framework::Error("the story has not got there");
}

// The day's gift may come up first.
inline void EnterBase(SteppedGame& game) {
  game.Player.Run("pressing ShelterButton Collect\nuntil BuilderScreen");
}

inline void ExpectNothingOfStoryLeft() {
  EXPECT_FALSE(UiBlockController::Instance().IsActive());
  EXPECT_FALSE(BackButtonController::BlockBackButton);
  for (const char* name : {"StoryBubble", "StoryHand", "TutorialFrameOverlay", "TutorialFade"}) {
    EXPECT_FALSE(Engine::Player::Shown(name)) << name;
  }
}

inline void ExpectEqualStates(SteppedGame& game) {
  game.WaitForServer();
  EXPECT_EQ(DifferenceOfStates(game.User(), game.ServerUser()), "");
}

}  // namespace Zendrik::Game
