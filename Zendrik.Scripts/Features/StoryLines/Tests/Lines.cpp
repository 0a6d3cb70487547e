// The game's own story lines, played by the bot.
#include <fstream>
#include <regex>
#include <set>

#include "Engine/Classes/Class.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

// Reads in the log which commands begin.
class CommandWatch : Engine::ICrashReporter {
 public:
  explicit CommandWatch(std::size_t every) : _every(every) {}
  ~CommandWatch() override {
    if (_other != this) Swap();
  }

  bool IsDue = false;

  // With the game's own reporter, and back.
  void Swap() {
    std::swap(Engine::Logger::CrashReporter, _other);
    std::swap(Engine::Logger::EnableCrashReports, _isOtherEnabled);
  }

 private:
  void Log(const std::string& line) override {
    if (const auto at = line.find("StoryLine Start"); at != line.npos) _step = line.substr(at);
    const auto at = line.find("StoryLine Execute");
    if (at != line.npos && !IsDue) IsDue = _seen.insert(_step + line.substr(at)).second && _seen.size() % _every == 0;
  }
  void RecordException(const std::exception_ptr&) override {}

  const std::size_t _every;
  std::set<std::string> _seen;
  std::string _step;
  ICrashReporter* _other = this;
  bool _isOtherEnabled = true;
};

struct StoryLines : GameTest {
  bool IsDone(std::string_view step) const { return User().GetStoryLineStep(step).Value(); }
  bool IsTelling() const { return Get<IStoryScenarioActiveStateProvider>().StoryScenarioIsActive(); }
  void ExpectNothingLeft() {
    EXPECT_FALSE(UiBlockController::Instance().IsActive());
    EXPECT_FALSE(BackButtonController::BlockBackButton);
    for (const char* name : {"StoryBubble", "StoryHand", "TutorialFrameOverlay", "TutorialFade"}) {
      EXPECT_FALSE(Engine::Player::Shown(name)) << name;
    }
  }

  // Closes the game soon after a command has begun, once for each that the bot lives to see begin, or for every
  // so-manyth of those. Gives the number of restarts.
  int PlayWithRestarts(const std::function<bool()>& isOver, std::size_t every) {
    if (!Application) Start();
    CommandWatch watch(every);
    for (int restarts = 0;; ++restarts) {
      watch.Swap();
      PlayCalmly([&] { return watch.IsDue || isOver(); });
      watch.Swap();
      if (!std::exchange(watch.IsDue, false)) return restarts;
      Restart();
    }
  }

  void PlayCalmly(const std::function<bool()>& isThere) {
    Bot bot(*this, {.Restarts = false, .IsCalm = true});
    bot.StopAt([&] { return isThere() || bot.Met()["Roll"] > 8; });
    if (!isThere()) throw Framework::Error("the story has not got there");
  }
  void EnterBase() { Player.Run("pressing ShelterButton\nuntil BuilderScreen"); }
};

std::set<std::string> MatchesIn(const std::filesystem::path& folder, const char* key) {
  const std::regex pattern(std::string("\"") + key + R"re(": "([^"]+)")re");
  std::set<std::string> found;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    std::ifstream stream(file.path());
    for (std::string line; std::getline(stream, line);) {
      if (line.find("Reference") == line.npos && line.find("Scriptable") == line.npos) continue;
      for (std::sregex_iterator each(line.begin(), line.end(), pattern), end; each != end; ++each)
        found.insert(each->str(1));
    }
  }
  return found;
}

TEST_F(StoryLines, AllThatTheyNameExists) {
  Start();
  std::vector<std::string> steps{"complete_tutorial"};
  for (const auto& step : User().Metadata().StoryLineSteps) steps.push_back(step.Id());
  const auto looks = ViewDescriptionManager::GetViewDescriptions<StoryLineViewDescription>(steps);
  Player.WaitUntil([&] { return looks.IsCompleted(); }, "the steps");
  for (const auto& [id, look] : looks.GetResult()) {
    ASSERT_TRUE(look) << id;
    for (const auto& command : look->Commands) ASSERT_TRUE(command) << id;
  }

  // Each command has its place in some line.
  std::set<std::string> unused;
  for (const Engine::Class* command : Engine::Class::DerivedFrom(typeid(StoryLineCommandScriptable)))
    unused.insert(command->Name());
  for (const auto& [id, look] : looks.GetResult()) {
    SceneSelectionData& scene = look->SceneSelectionData;
    for (const auto* commands : {&look->Commands, &scene.BeforeSceneCommands, &scene.AfterSceneCommands}) {
      for (const auto& each : *commands) {
        const StoryLineCommandScriptable& command = *each;
        unused.erase(Framework::TypeName(typeid(command)));
      }
    }
  }
  EXPECT_THAT(unused, testing::ElementsAre("InventoryDownPanelStateCommandScriptable"));  // it only logs

  const std::set<std::string> keys = MatchesIn("Content/StoryLines", "TextLocalKey");
  EXPECT_GT(keys.size(), 30u);
  for (const std::string& key : keys) EXPECT_TRUE(Engine::Localization::HasTerm("Dialogs/" + key)) << key;

  std::set<std::string> elements = MatchesIn("Content", "UIElementReferenceMono");
  elements.insert("Builder/card_1");  // given by the row of cards
  const std::set<std::string> named =
      MatchesIn("Content/StoryLines", R"((?:Ui\w+Id|(?:Cursor|ShowTutorialFrame|AwaitUI|UiBlock)\w*Scriptable))");
  EXPECT_GT(named.size(), 15u);
  EXPECT_THAT(named, testing::IsSubsetOf(elements));
}

struct Stretch {
  const char* From;
  const char* Last;

  friend void PrintTo(const Stretch& stretch, std::ostream* out) { *out << stretch.From; }
};

struct StoryStretch : StoryLines, testing::WithParamInterface<Stretch> {
  StoryStretch() { StartAt = GetParam().From; }
  bool IsOver() const { return IsDone(GetParam().Last); }
};

// With wild taps, the back key and restarts.
TEST_P(StoryStretch, AnImpatientPlayerGetsThrough) {
  Bot bot(*this, {});
  bot.StopAt([&] { return IsOver() || bot.Met()["Roll"] > 30; });
  EXPECT_TRUE(IsOver());
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_P(StoryStretch, ALineThatIsCutAgainAndAgainLosesNothing) {
  Start();
  CommandWatch watch(4);
  watch.Swap();
  int cuts = 0;
  PlayCalmly([&] {
    if (std::exchange(watch.IsDue, false) && ++cuts) Play.Services.Game.Cut();
    return IsOver();
  });
  EXPECT_GT(cuts, 0);
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

// It takes minutes: --gtest_also_run_disabled_tests.
TEST_P(StoryStretch, DISABLED_ARestartAtEachCommandLosesNothing) {
  EXPECT_GT(PlayWithRestarts([&] { return IsOver(); }, 1), 1);
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

INSTANTIATE_TEST_SUITE_P(Tutorial, StoryStretch,
                         testing::Values(Stretch{"tutor_step_1", "tutor_step_4"},
                                         Stretch{"tutor_step_8", "tutor_step_50"},
                                         Stretch{"tutor_step_60", "tutor_step_63"}, Stretch{"map_1", "map_1"},
                                         Stretch{"raid_1", "raid_3"}));

TEST_F(StoryLines, TheBaseIsPaidForOnceHoweverOftenTheGameIsClosed) {
  StartAt = "tutor_step_8";
  Start();
  const std::int64_t supply = User().GetCounter("supply").Amount();
  EXPECT_GE(PlayWithRestarts([&] { return IsDone("tutor_step_10"); }, 4), 3);
  WaitForServer();
  // The walls cost 108.
  EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), supply + 640 - 108);
}

struct Lesson : StoryLines, testing::WithParamInterface<const char*> {};

TEST_P(Lesson, EndsAndLeavesTheBoardFree) {
  StartAt = GetParam();
  Start();
  Player.Frames(2);
  Bot bot(*this, {.Restarts = false, .IsCalm = true});
  bot.PlayUntil([&] { return !IsTelling() || bot.Met()["Roll"] > 5; });
  EXPECT_FALSE(IsTelling());
  EXPECT_TRUE(IsDone(GetParam()));
  ExpectNothingLeft();
}

INSTANTIATE_TEST_SUITE_P(Later, Lesson,
                         testing::Values("quests_1", "store_1", "map_1", "pvp_1", "raid_1", "heist_1", "albums_1",
                                         "events_1", "tournament_1", "friends_1", "bases_1"));

TEST_F(StoryLines, TheStoryOfTheBasesLeadsFromTheFarmToTheHarbour) {
  StartAt = "main_1";
  Start();
  EnterBase();
  Player.Wait("StoryBubble");
  PlayCalmly([&] { return IsDone("main_1"); });
  BuildUpTo(*this, "base_1_3_4");
  Quit();
  ServerUser().GetCounter("supply").Add(3000);
  Start();
  Bot(*this, {.Restarts = false, .IsCalm = true}).Play(0);
  EnterBase();
  PlayCalmly([&] { return IsDone("main_3"); });
  EXPECT_TRUE(IsDone("main_2"));
  Player.Frames(30);
  ExpectNothingLeft();
}

struct NewPlayer : StoryLines, testing::WithParamInterface<unsigned> {};

// It takes minutes: --gtest_also_run_disabled_tests.
TEST_P(NewPlayer, DISABLED_MeetsEveryFeatureAndLessonIn150Rolls) {
  StartAt = "";
  Bot bot(*this, {.Seed = GetParam()});
  bot.Play(150);
  bot.PlayUntil([&] { return !IsTelling(); });
  for (const auto& step : User().Metadata().StoryLineSteps) {
    if (step.StoryLine != "main") EXPECT_TRUE(IsDone(step.Id())) << step.Id();
  }
  for (const auto& counter : User().Metadata().Counters) {
    if (counter.Id().ends_with("_open")) EXPECT_EQ(User().GetCounter(counter.Id()).Amount(), 1) << counter.Id();
  }
  std::cout << bot.Met().ToString();
}

INSTANTIATE_TEST_SUITE_P(Seeds, NewPlayer, testing::Values(1, 2, 3));

}  // namespace
}  // namespace Zendrik::Game
