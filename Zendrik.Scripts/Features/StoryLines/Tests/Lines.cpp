// The game's own story lines, played by the bot.
#include <fstream>
#include <regex>
#include <set>

#include "Engine/Classes/Class.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Features/StoryLines/Tests/StoryTest.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"

namespace Zendrik::Game {
namespace {

// Checks the game's own story lines in two ways. One test compares what the content names with the
// command classes, texts and interface elements that exist. The others play: they set StartAt, let
// a Bot or PlayCalmly() go on until a step is done or too many rolls were made, and then look at
// what is left on the screen. IsDone() reads progress from the user's own data, so a story that
// merely stops does not count as finished. Where money or whole states matter, the tests wait for
// the server and compare with its user.
struct StoryLines : GameTest {
  bool IsDone(std::string_view step) const { return User().GetStoryLineStep(step).Value(); }
};

// Searches the files as text, line by line, and collects the value after the key: `"TextLocalKey":
// "bet"` gives `bet`. The key is spliced into the pattern as a regular expression, so it must
// bring no capturing group of its own, or str(1) would no longer be the value. Empty values and
// arrays do not match.
std::set<std::string> MatchesIn(const std::filesystem::path& folder, const char* key) {
  const std::regex pattern(std::string("\"") + key + R"re(": "([^"]+)")re");
  std::set<std::string> found;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    std::ifstream stream(file.path());
    for (std::string line; std::getline(stream, line);) {
      // The word must stand on the same line as the key. "UIElementReferenceMono" carries it
      // itself, but a "TextLocalKey" counts only beside the name of its command.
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
    // Fatal, like the check of each command below, because both pointers are dereferenced further
    // down.
    ASSERT_TRUE(look) << id;
    for (const auto& command : look->Commands) ASSERT_TRUE(command) << id;
  }

  // Each command has its place in some line.
  std::set<std::string> unused;
  // Starts from every command class and strikes out those in use, so a new class that no line uses
  // fails the test.
  for (const Engine::Class* command : Engine::Class::DerivedFrom(typeid(StoryLineCommandScriptable)))
    unused.insert(command->Name());
  for (const auto& [id, look] : looks.GetResult()) {
    SceneSelectionData& scene = look->SceneSelectionData;
    // Commands can stand in three lists: the step's own and the two around its change of scene.
    for (const auto* commands : {&look->Commands, &scene.BeforeSceneCommands, &scene.AfterSceneCommands}) {
      for (const auto& each : *commands) {
        // typeid gives the class of the object itself only through a reference; on the pointer it
        // would name the pointer's type.
        const StoryLineCommandScriptable& command = *each;
        unused.erase(Framework::TypeName(typeid(command)));
      }
    }
  }
  // The set is sorted, so these names must stay in alphabetical order. The test also fails once a
  // line does use one of them.
  EXPECT_THAT(unused, testing::ElementsAre("AwaitIncreaseStatCommandScriptable",          // the rules may raise no stat
                                           "InventoryDownPanelStateCommandScriptable"));  // it only logs

  const std::set<std::string> keys = MatchesIn("Content/StoryLines", "TextLocalKey");
  // Without a least number, a search that finds nothing would let the loop below pass unnoticed.
  EXPECT_GT(keys.size(), 30u);
  for (const std::string& key : keys) EXPECT_TRUE(Engine::Localization::HasTerm("Dialogs/" + key)) << key;

  std::set<std::string> elements = MatchesIn("Content", "UIElementReferenceMono");
  elements.insert("Builder/card_1");  // given by the row of cards
  // Covers ids given as a field, such as "UiReferenceId", and commands whose whole value is the
  // id, such as "CursorCommandScriptable": "Board/bet". The groups are non-capturing, as
  // MatchesIn() needs.
  const std::set<std::string> named =
      MatchesIn("Content/StoryLines", R"((?:Ui\w+Id|(?:Cursor|ShowTutorialFrame|AwaitUI|UiBlock)\w*Scriptable))");
  EXPECT_GT(named.size(), 15u);
  EXPECT_THAT(named, testing::IsSubsetOf(elements));
}

struct Stretch {
  const char* From;
  const char* Last;

  // GoogleTest finds this by its name and prints the first step instead of the raw bytes of the
  // struct.
  friend void PrintTo(const Stretch& stretch, std::ostream* out) { *out << stretch.From; }
};

struct StoryStretch : StoryLines, testing::WithParamInterface<Stretch> {
  StoryStretch() { StartAt = GetParam().From; }
  bool IsOver() const { return IsDone(GetParam().Last); }
};

// With wild taps, the back key and restarts.
TEST_P(StoryStretch, AnImpatientPlayerGetsThrough) {
  Bot bot(*this, {.HasUnevenFrames = true});
  // The 31st roll ends a story that is stuck, so the check below fails instead of the bot playing
  // on.
  bot.StopAt([&] { return IsOver() || bot.EventCounts()["Roll"] > 30; });
  EXPECT_TRUE(IsOver());
  ExpectEqualStates(*this);
}

INSTANTIATE_TEST_SUITE_P(Tutorial, StoryStretch,
                         testing::Values(Stretch{"tutor_step_1", "tutor_step_4"},
                                         Stretch{"tutor_step_8", "tutor_step_50"},
                                         Stretch{"tutor_step_60", "tutor_step_63"}, Stretch{"map_1", "map_1"},
                                         Stretch{"raid_1", "raid_3"}));

TEST_F(StoryLines, TheBaseIsPaidForOnceHoweverOftenTheGameIsClosed) {
  StartAt = "tutor_step_8";
  Start();
  // Taken before the first launch is cut short. The server must end exactly 532 higher (640 -
  // 108), so a payment or a gift that is repeated after a restart shows up.
  const std::int64_t supply = User().GetCounter("supply").Amount();
  CommandWatch watch(*this);
  int restarts = 0;
  // A little later each time.
  for (; !IsDone("tutor_step_10"); Restart()) {
    // CommandWatch adds one for each command that begins, so the first pass is cut after 3
    // commands, the second after 6, the third after 9.
    watch.Count = -3 * ++restarts;
    PlayCalmly(*this, [&] { return watch.Count >= 0 || IsDone("tutor_step_10"); });
  }
  // Four passes mean that at least three ended before the step was done.
  EXPECT_GE(restarts, 4);
  WaitForServer();
  // The walls cost 108.
  EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), supply + 640 - 108);
}

struct Lesson : StoryLines, testing::WithParamInterface<const char*> {};

TEST_P(Lesson, EndsAndLeavesTheBoardFree) {
  StartAt = GetParam();
  Start();
  // The bot stops as soon as no story is being told, so the story gets two frames to begin.
  Player.Frames(2);
  Bot bot(*this, {.Restarts = false, .OnlyRolls = true});
  bot.PlayUntil([&] { return !IsTelling(*this) || bot.EventCounts()["Roll"] > 5; });
  EXPECT_FALSE(IsTelling(*this));
  EXPECT_TRUE(IsDone(GetParam()));
  Player.Frames(15);  // the bubble fades
  ExpectNothingOfStoryLeft();
}

// The parameter becomes part of the test's name, so it may hold only letters, digits and
// underscores and must not occur twice.
INSTANTIATE_TEST_SUITE_P(Later, Lesson,
                         testing::Values("quests_1", "store_1", "map_1", "pvp_1", "raid_1", "heist_1", "albums_1",
                                         "events_1", "tournament_1", "friends_1", "bases_1"),
                         [](const auto& test) { return test.param; });

TEST_F(StoryLines, TheMapsPanelIsAwayUntilTheGuideSpeaksOfTheMine) {
  StartAt = "map_1";
  Start();
  // Stops at the first bubble that waits for a click, before anyone has tapped it.
  PlayCalmly(*this, [] { return Engine::Player::Shown("StoryBubble/WaitClick"); });
  EXPECT_TRUE(Engine::Player::Shown("MiningScreen"));
  EXPECT_FALSE(Engine::Player::Shown("MiningScreen/Close"));
  EXPECT_FALSE(Engine::Player::Shown("MiningScreen/OpenPopUpReward"));
  Player.Run("pressing @StoryBubble/BubbleText\nuntil MiningScreen/OpenPopUpReward");
}

TEST_F(StoryLines, TheAlbumStaysEmptyUntilItsFirstPackIsOpened) {
  StartAt = "albums_1";
  Start();
  PlayCalmly(*this, [] { return Engine::Player::Shown("StoryBubble/WaitClick"); });
  Player.Run("frames 30\npoint StoryBubble/BubbleText\ngone StoryBubble\nframes 30");
  EXPECT_EQ(Player.TextOf("AllCardsCounter"), "0/48");
  Player.Run("back\nwait EventRewardScreen/Collect");
  EXPECT_TRUE(IsDone("albums_1"));
  ExpectNothingOfStoryLeft();
}

TEST_F(StoryLines, TheStoryOfTheBasesLeadsFromTheFarmToTheHarbour) {
  StartAt = "main_1";
  Start();
  EnterBase(*this);
  Player.Wait("StoryBubble");
  PlayCalmly(*this, [&] { return IsDone("main_1"); });
  BuildUpTo(*this, "base_1_3_4");
  // The supply is added on the server while the game is closed, and the next start goes on with
  // it.
  Quit();
  ServerUser().GetCounter("supply").Add(3000);
  Start();
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(0);
  EnterBase(*this);
  PlayCalmly(*this, [&] { return IsDone("main_2"); });
  // Whoever is quick builds and leaves before it is told.
  EnterBase(*this);
  Player.Wait("StoryBubble");
  PlayCalmly(*this, [&] { return IsDone("main_3"); });
  Player.Frames(30);
  ExpectNothingOfStoryLeft();

  // Whoever has been there is not led there again.
  Player.Run("pressing LeaveBaseButton\nuntil DiceButton");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(3);
  // The player found the way alone, so the lesson that leads there has not been played; the next
  // test shows the opposite case.
  EXPECT_FALSE(IsDone("bases_1"));
}

TEST_F(StoryLines, WhoeverTurnsBackBeforeTheHarbourIsShownIsLedThereOverTheMap) {
  StartAt = "main_3";
  Start();
  PlayCalmly(*this, [&] { return IsDone("main_3"); });
  EXPECT_TRUE(IsDone("bases_1"));
  Player.Frames(30);
  ExpectNothingOfStoryLeft();
}

}  // namespace
}  // namespace Zendrik::Game
