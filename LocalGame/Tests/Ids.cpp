// The build checks the configuration; this checks that it would say what is wrong.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "LocalGame/TrialGames.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Tests/Samples.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationIds.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared::Serialization;
using testing::AllOf;
using testing::HasSubstr;

// Spoils the game's own JSON in memory and expects an error that says what is wrong and where.
// Sources reads the files into strings, Replace changes one of them, and Compile joins them all
// and turns them into bytes, so replacements have to come before Compile. CheckIds and
// PlayTrialGames take both the sources and the bytes compiled from them. The files on disk stay as
// they are. Their directory is a relative path, so the tests have to run where
// Content/Configuration can be found.
struct Sources : std::vector<ConfigurationSource> {
  Sources() {
    for (const auto& file : std::filesystem::directory_iterator("Content/Configuration")) {
      if (file.path().extension() != ".json") continue;
      std::ifstream input(file.path());
      push_back({file.path().filename(), std::string(std::istreambuf_iterator<char>(input), {})});
    }
  }

  // Changes the first occurrence only. If `right` is no longer in the file, `find` returns npos
  // and `replace` throws std::out_of_range, so a test whose text has gone stale fails instead of
  // going on with an unspoiled configuration.
  void Replace(std::string_view file, std::string_view right, std::string_view wrong) {
    std::string& json = std::ranges::find(*this, file, &ConfigurationSource::Name)->Json;
    json.replace(json.find(right), right.size(), wrong);
  }
  Framework::Bytes Compile() const { return CompileJson<Shared::Metadata>(JoinSources(*this)); }
};

TEST(Ids, ThatLeadNowhereAreToldWithTheirPlaces) {
  // One of each way to write them: in a piece, in a short form, as a key, and in a list. The last is one that only the
  // client looks up.
  Sources sources;
  sources.Replace("Friends.json", R"("friend_gift": {"requirement": "$never", "reward": [{"counter": ["energy")",
                  R"("friend_gift": {"requirement": "$never", "reward": [{"counter": ["enregy")");
  sources.Replace("Mining.json", R"("recovery_ms": "auto_mining_timer")", R"("recovery_ms": "auto_mining_time")");
  sources.Replace("Store.json", R"("banners": ["builder_bundle")", R"("banners": ["bilder_bundle")");
  // This one renames a key, so the name that is missed is the right one, "clans", and the message
  // expected for it below names no file.
  sources.Replace("Friends.json", R"("clans": "default")", R"("clan": "default")");
  try {
    CheckIds(sources, sources.Compile());
    // Without this the test would pass when nothing is thrown at all.
    ADD_FAILURE() << "They were let through.";
  } catch (const Framework::FormatError& error) {
    EXPECT_THAT(error.what(),
                AllOf(HasSubstr("Friends.json: actions/friend_gift/reward/"), HasSubstr("\"enregy\""),
                      HasSubstr("Mining.json: counters/current_mining_amount/"), HasSubstr("\"auto_mining_time\""),
                      HasSubstr("Store.json: stores/default/banners/0: \"bilder_bundle\""),
                      HasSubstr("counters: the client needs \"clans\"")));
    // Three line breaks part four messages: all the mistakes are told at once, and nothing besides
    // them.
    EXPECT_EQ(std::ranges::count(std::string_view(error.what()), '\n'), 3);
  }
}

// CheckIds refuses whatever uses a text field that its table lacks.
TEST(Ids, AreKnownForWhatTheyNameInEveryKindOfEntry) {
  for (int seed = 0; seed < 6; ++seed) {
    const std::string json =
        Shared::Samples(seed, {"a", "b"}).Of(Framework::FieldTypeOf<Shared::Metadata>::Type).dump();
    // Samples may be refused for other reasons, and they may also pass. Only the complaint about a
    // text field that the table lacks counts as a failure.
    try {
      CheckIds({{"Samples.json", json}}, CompileJson<Shared::Metadata>(json));
    } catch (const Framework::FormatError& error) {
      EXPECT_THAT(error.what(), testing::Not(HasSubstr("doesn't say what")));
    }
  }
}

// `Right` has to stand in `File` to the letter, spaces included, because Replace searches for it
// as it is. `Problem` is a part of the message, not all of it.
struct Mistake {
  std::string_view File, Right, Wrong, Problem;
};
// Some of the problems break off within an id, as "Forks.json: tile/fork_" does, so that any of
// the entries beginning so will do.
constexpr Mistake Mistakes[]{
    {"Paths.json", R"("blackboard_road_counter_since_chance": "default")", R"("since_chance": "default")",
     "Paths.json: paths/stage_1: has not CounterDescription with id 'blackboard_road_counter_since_chance'"},
    {"Forks.json", R"({"$equal": ["path_direction", -1]})", R"("$never")",
     "nobody gets on from here: \"path_decision_"},
    {"Forks.json", R"("chunk_length": 7)", R"("chunk_length": 8)", "Forks.json: tile/fork_"},
    {"Dice.json", R"(["energy", "rate"])", R"(["energy", {"range": ["dice_roll", 1, 3, true]}])",
     "Dice.json: actions/dice_roll: must not depend on chance"},
    {"TrophyRoad.json", R"({"stat": ["power"]}, "<power>")",
     R"({"stat": ["power"]}, {"range": ["weather", 100, 200, true]})",
     "TrophyRoad.json: quests/trophy_130: must not depend on chance"},
    {"Quests.json", R"("activate_trigger": "never", )",
     R"("activate_trigger": "never", "reward_trigger": {"time": [3600000]}, "reward": {"counter": ["mine_max", 1]}, )",
     "Quests.json: quests/quest_"},
    {"Friends.json", R"({"$equal": ["fb_connected_ts", 0]})", R"("true")", "Friends.json: actions/fb_connected: "},
    {"Pvp.json", R"("combat_starting_distance": 400)", R"("combat_starting_distance": 900)",
     "Pvp.json: actions/pvp: Nobody has won"},
};

// Each is a test of its own, because a trial game takes half a minute under the sanitizers.
struct TrialGames : testing::TestWithParam<Mistake> {};
// The tests are called Paths0, Forks1, Forks2 and so on. The index keeps two mistakes in one file
// apart, and the extension is cut off because a test's name can't hold a dot.
INSTANTIATE_TEST_SUITE_P(, TrialGames, testing::ValuesIn(Mistakes), [](const auto& info) {
  return fmt::format("{}{}", info.param.File.substr(0, info.param.File.find('.')), info.index);
});

TEST_P(TrialGames, NameWhatWouldKeepPlayersFromPlaying) {
  Sources sources;
  sources.Replace(GetParam().File, GetParam().Right, GetParam().Wrong);
  // Compile runs inside the lambda and Replace outside it, so a replacement that fails isn't taken
  // for the error expected here.
  EXPECT_THAT([&] { PlayTrialGames(sources, sources.Compile()); },
              testing::ThrowsMessage<Framework::FormatError>(HasSubstr(GetParam().Problem)));
}

}  // namespace
}  // namespace Zendrik::LocalGame
