// The path's graph, the rules that lay its tiles, walking on it, and the dice.
#include <gmock/gmock.h>

#include <set>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/PathGenerator/TileGenerator.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/EnvironmentRewards.h"
#include "Orvane.Local.Shared/Paths/Forks.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"

namespace Zendrik::Shared {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Tiles are single letters: s(tart), B(oss), F(ork), X (a crossroad that is no fork), m(ystery), n (outside the pool),
// and ordinary ones.
constexpr const char* BoardJson = R"json({
  "define": {
    "tile(type, pool, stand)": {"default": ["", "", 100, "<pool>", "<type>", "<stand>", {"counter": ["passed", 1]}]},
    "plain": {"$tile": ["Default", true, {"counter": ["supply", 1]}]},
    "mystery": {"tile_weight": ["dice", ["a", "b", "c"]]},
    "always(tile)": {"custom": ["", {"direct": ["<tile>"]}, "true", "empty", "empty", "empty", "empty"]},
    "cycle(tiles)": {"cycle_tiles": ["", {"index": ["<tiles>", "cycle"]}, "true", "empty", "empty", "empty", "empty"]},
    "every(kind, frequency, key, tile)":
      {"<kind>": ["", {"direct": ["<tile>"]}, "true", "empty", "empty", "empty", "empty", "<frequency>", "<key>"]},
    "boss(frequency)": {"$every": ["every_x_tiles", {"const": ["<frequency>"]}, "boss", "B"]},
    "fork(frequency)": {"$every": ["fork", {"const": ["<frequency>"]}, "fork", "F"]},
    "log(digit)": {"counter_set": ["log", {"add": [{"mul": ["log", 10]}, "<digit>"]}]},
    "logging(requirement, before, apply, skip, after)": {"custom": ["", {"direct": ["a"]}, "<requirement>",
      {"$log": ["<before>"]}, {"$log": ["<after>"]}, {"$log": ["<skip>"]}, {"$log": ["<apply>"]}]},
    "variant(template, digit)": ["", "branch_length", "<template>", 0, 0, {"$log": ["<digit>"]}, {"$log": [9]}]
  },
  "randoms": {"dice": {}, "weather": {}},
  "counters": {
    "step": "default", "tile_index": "default", "supply": "default", "passed": "default", "log": "default",
    "roll_rate": {"default": {"default_value": 3}}, "branch_length": {"default": {"default_value": 6}},
    "path_direction": {"default": {"min_value": -1}},
    "blackboard_main_counter_chunk_completed": "bool", "blackboard_main_counter_boss": "default",
    "blackboard_main_counter_fork": "default", "blackboard_main_counter_cycle": "default",
    "blackboard_side_counter_cycle": "default", "blackboard_side_counter_next_boss": "default",
    "blackboard_side_counter_own": {"default": {"default_value": 5}}
  },
  "blackboards": {"main": [["chunk_completed", "boss", "fork", "cycle"]], "side": [["cycle", "next_boss", "own"]]},
  "tile": {
    "s": {"$tile": ["Start", false, "empty"]}, "B": {"$tile": ["Boss", false, "empty"]},
    "X": {"$tile": ["Crossroad", false, "empty"]}, "n": {"$tile": ["Default", false, "empty"]},
    "a": "$plain", "b": "$plain", "c": "$plain", "l": "$plain", "r": "$plain",
    "m": {"default": ["", "", 100, true, "Default", "$mystery"]},
    "F": {"fork": {"view_description": "", "idle_view_description": "", "default_weight": 1, "special_chunk_type": 6,
                   "special_chunk_tile": 2, "chunk_length": 7,
                   "variants": [{"$variant": ["left", 1]}, {"$variant": ["right", 2]}]}}
  },
  "path_templates": {
    "left": [[{"$always": ["l"]}], "main", "s", [], 0, ""],
    "right": [[{"$always": ["r"]}], "side", "s", [], 0, ""]
  },
  "biomes": {"wet": [[[5, "false", "snow"], [1, "true", "rain"], [0, "true", "snow"]]], "dry": {}},
  "paths": {"first": ["", "", "road", "wet", 0], "second": ["", "", "road", "dry", 0], "third": ["", "", "road", "dry", 0]}
})json";

// Joins the shared board with a path template "road" that the test fills in. `rules` and
// `freeTiles` are spliced in as raw JSON list items, so several of them need commas in between.
// Without rules there is nothing to generate from, and the test lays its tiles by hand.
struct BoardPlayer : TestPlayer {
  explicit BoardPlayer(const std::string& rules = "", const std::string& freeTiles = "")
      : TestPlayer(Serialization::JoinSources({{"board", BoardJson},
                                               {"road", R"({"path_templates": {"road": [[)" + rules +
                                                            R"(], "main", "s", [)" + freeTiles + R"(], 0, ""]}})"}})) {
    Award(R"({"set_path": ["first"]})");
  }

  // Tests go on using these two references after another path is set. That works because ResetPath
  // clears the current path's data and doesn't replace the object.
  PathGraphData& Graph = User.CurrentPath().GraphData;
  DiceRollRandomSharedData& Dice = User.CurrentPath().DiceRollRandom;

  // Gives the last of them. Without a parent they begin a new board.
  int Lay(std::string_view letters, std::optional<int> parent = {}) {
    if (!parent) Graph.Clear();
    // Each letter becomes a child of the one before. Two calls with the same parent give it two
    // branches, and the one laid first gets direction 0. Without a parent at least one letter is
    // needed, or there is no last tile to return.
    for (const char letter : letters) {
      const TileDescription& tile = Configuration.Tiles.Get(std::string(1, letter));
      parent = parent ? Graph.AddTile(*parent, tile) : Graph.AddStartTile(tile);
    }
    return *parent;
  }
  // "aF(l|r)", with a blank before each chunk and a dot after the end of a variant.
  std::string Draw(std::optional<int> from = {}) {
    const int id = from.value_or(Graph.RootTileId());
    const TileNodeData& node = Graph.Tiles[id];
    // The root gets no blank, since `from` is empty for it. Elsewhere a chunk begins where
    // ChunkStartTileId is the tile's own id.
    std::string text = (from && node.ChunkStartTileId.Value() == id ? " " : "") + node.Tile.Value()->Id();
    if (node.EndOfFork.Value()) text += ".";
    if (node.Children.Count() == 1) text += Draw(node.Children[0].Value());
    if (node.Children.Count() == 2)
      text += "(" + Draw(node.Children[0].Value()) + "|" + Draw(node.Children[1].Value()) + ")";
    return text;
  }
  void Walk(int steps, int direction = 0) {
    for (int i = 0; i < steps; ++i) {
      // The first step takes `direction`. Later ones use 0, which is the single child on a plain
      // stretch and the left branch at a fork.
      SetCounter("path_direction", i == 0 ? direction : 0);
      Award(R"({"make_step": ["path_direction"]})");
    }
  }
  void Generate() { Award(R"("generate_tiles")"); }
  std::int64_t Board(std::string_view key) { return User.GetBlackboard("main").GetCounter(key).Amount(); }
  // Built anew on each call, so what the rules remember from one tile to the next has to be in the
  // user's blackboards.
  TileGenerator Generator() { return {User, Configuration.PathTemplates.Get("road")}; }
};

// Ids begin at -6 with the six start tiles, so the first tile after them is 0, B is 6, and 16
// steps end on 10. That is four steps past B, and the whole board is still there. At the fifth
// step the twelve tiles before B go.
TEST(PathGraph, DropsWhatLiesBeforeTheLastSpecialChunkOnceThatIsFiveStepsBehind) {
  BoardPlayer player;
  player.Lay("ssssssaaaaaaBbbbbbcccccc");
  player.Walk(6 + 10);
  EXPECT_EQ(player.Graph.CurrentTileId(), 10);
  EXPECT_EQ(player.Draw(), "ssssss aaaaaa Bbbbbb cccccc");
  EXPECT_EQ(player.Graph.TilesPassedProgressData.Value(), 4);
  player.Walk(1);
  EXPECT_EQ(player.Draw(), "Bbbbbb cccccc");
  // Now the first c is five steps behind as well. Its chunk isn't a special one, so the board
  // still begins at B and keeps 12 tiles.
  player.Walk(6);
  EXPECT_EQ(player.Graph.Tiles.Count(), 12);
  EXPECT_EQ(player.Counter("tile_index"), 23);
}

TEST(PathGraph, WalksBothBranchesInOrderAndForgetsTheOneNotTaken) {
  BoardPlayer player;
  const int fork = player.Lay("ssssssF");
  // The fork is 0, the left branch 1 to 6 and the right one 7 to 18, where B at 13 begins a chunk
  // of its own.
  const int leftEnd = player.Lay("llllll", fork), rightEnd = player.Lay("rrrrrrBaaaaa", fork);
  player.Walk(5);

  std::string ahead;
  // The player is on -1, one step before the fork. Nearer tiles come first, and at the same
  // distance the left branch comes before the right.
  for (const TileAhead& tile : player.Graph.GetTilesForwardWithDistance(3)) {
    ahead += tile.Tile->Id() + std::to_string(tile.Distance);
  }
  EXPECT_EQ(ahead, "F1l2r2l3r3");
  EXPECT_TRUE(player.Graph.GetTilesForwardWithDistance(0).empty());
  EXPECT_THAT(player.Graph.GetLeafsWithDistance(),
              ElementsAre(TileWithDistance{leftEnd, 7}, TileWithDistance{rightEnd, 13}));
  // Both branches belong to the fork's chunk, so asking for the end of the left one also gives 7
  // to 12 on the right.
  EXPECT_THAT(player.Graph.GetChunkTiles(leftEnd), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
  EXPECT_EQ(player.Graph.GetChunkType(leftEnd), ChunkType::Crossroad);
  EXPECT_EQ(player.Graph.GetDistanceRecursively(leftEnd, rightEnd), -1);

  player.Walk(1);
  player.Graph.SetCurrentTile(8);  // two steps to the right at once
  // The jump skips 7, but 7 is still the child of the fork that leads to the new tile, so it is
  // the one recorded.
  EXPECT_EQ(player.Graph.SelectedChild.Value(), 7);
  // Ten steps from 8 end on 18, five past B. All tiles before 13 go, and with the fork goes the
  // choice that was made there.
  player.Walk(10);
  EXPECT_EQ(player.Draw(), "Baaaaa");
  EXPECT_EQ(player.Graph.Tiles.Count(), 6);
  EXPECT_EQ(player.Graph.SelectedChild.Value(), PathGraphData::NoSelectedChild);
}

// A graph is either read whole or refused, in both formats. The tiles here are -6 to 5, so 77
// doesn't exist and 5 is the last one. A link from 5 to 1 closes a circle, a link from -3 to 1
// gives that tile a second parent, and the chunk of 2 begins at 0, not at -3. An empty graph is
// valid.
TEST(PathGraph, IsReadOnlyAsATreeWithThePlayerOnIt) {
  const struct {
    const char* What;
    std::function<void(PathGraphData&)> Damage;
    bool IsRead = false;
  } cases[] = {
      {"nothing", [](PathGraphData&) {}, true},
      {"no tiles", [](PathGraphData& graph) { graph.Clear(); }, true},
      {"a tile that is none", [](PathGraphData& graph) { graph.Tiles[2].Tile.SetValue(nullptr); }},
      {"a missing child", [](PathGraphData& graph) { graph.Tiles[5].AddChild(77); }},
      {"a circle", [](PathGraphData& graph) { graph.Tiles[5].AddChild(1); }},
      {"a tile with two ways to it", [](PathGraphData& graph) { graph.Tiles[-3].AddChild(1); }},
      {"a chunk that begins elsewhere", [](PathGraphData& graph) { graph.Tiles[2].ChunkStartTileId.SetValue(-3); }},
      {"a root that is gone", [](PathGraphData& graph) { graph.RootTileIdData.SetValue(77); }},
      {"a player beside the board", [](PathGraphData& graph) { graph.CurrentTileIdData.SetValue(77); }},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    BoardPlayer player;
    player.Lay("ssssssaaaaaa");
    test.Damage(player.Graph);
    // Each format is read into a fresh player, so the second result can't depend on what the first
    // read left behind.
    EXPECT_EQ(BoardPlayer().Graph.ReadValue(player.Graph.WriteValue()), test.IsRead);
    Framework::BinaryWriteStream image;
    player.Graph.WriteBinary(image);
    Framework::BinaryReadStream stream(image.Written());
    EXPECT_EQ(BoardPlayer().Graph.ReadImage(stream), test.IsRead);
  }
}

TEST(Steps, GoOnlyWhereTheDirectionNamesAChild) {
  BoardPlayer player;
  const int fork = player.Lay("F");
  player.Lay("l", fork), player.Lay("r", fork);
  const char* hasDirection = R"({"has_path_direction": ["path_direction"]})";
  // The counter's min_value of -1 lets it hold both wrong values for a fork whose children are 0
  // and 1. Where the step throws, the requirement answers with a CheckLeft, so it can be asked
  // beforehand.
  for (const int direction : {-1, 2}) {
    EXPECT_EQ(ErrorOf([&] { player.Walk(1, direction); }),
              fmt::format("direction value is out of range : {}, available values: 2", direction));
    EXPECT_NO_THROW(Cast<const HasPathDirectionRequirement::CheckLeft>(player.Check(hasDirection).AsLeft()));
  }
  EXPECT_EQ(ErrorOf([&] { player.Award(R"({"start_fork_variant": [3]})"); }), "Fork 'F' has no variant 3");
  // The 2 is left from the last failed walk, so the unknown variant hasn't touched the direction.
  // The failed steps weren't counted either.
  EXPECT_EQ(player.Counter("path_direction"), 2);
  EXPECT_EQ(player.Counter("tile_index"), 0);

  // Variant 1 sets the direction to 1 and logs its digit 2, so the step leads to r. Passing r adds
  // to "passed"; standing on it adds to "supply" and records the default roll_rate of 3 as the
  // bet.
  player.Award(R"([{"start_fork_variant": [1]}, {"make_step": ["path_direction"]}, "tile_pass", "tile_stand"])");
  EXPECT_EQ(player.User.GetCurrentTile().Id(), "r");
  EXPECT_EQ(player.Counter("log"), 2);
  EXPECT_EQ(player.Counter("passed"), 1);
  EXPECT_EQ(player.Counter("supply"), 1);
  EXPECT_EQ(player.User.CurrentPath().StageStatisticsData.RateSum.Value(), 3);
  // r has no children, so even direction 0 leads nowhere.
  player.SetCounter("path_direction", 0);
  EXPECT_FALSE(player.IsMet(hasDirection));
}

// Rules are tried in the order of the list. With B due every 4 tiles and c every 2, both are due
// at the fifth tile: B comes first in the list and wins, and c follows as the sixth. A cycle
// stands still while B is laid, so a, b, c, a, B goes on with b.
TEST(TileRules, LayTheirTilesInOrderOfPriority) {
  const std::string rest = R"(, {"$always": ["a"]})";
  const struct {
    std::string Rules, Tiles;
  } cases[] = {
      {R"({"$boss": [3]})" + rest, "aaaBaaBaaB"},
      // The later rule waits for one sweep.
      {R"({"$boss": [4]}, {"$every": ["every_x_tiles", {"const": [2]}, "fork", "c"]})" + rest, "aacaBcacBc"},
      {R"({"$boss": [4]}, {"$cycle": [["a", "b", "c"]]})", "abcaBbcaBb"},
      {R"({"limited_tiles": [{"$always": ["c"]}, "boss", 2, "false"]})" + rest, "cccaaaaaaa"},
      {R"({"limited_tiles": [{"$always": ["c"]}, "boss", 2, "true"]})" + rest, "aaaaaaaaaa"},
      {R"({"$fork": [0]})" + rest, "aaaaaaaaaa"},  // no chunk begins here
      // Seeds 0 and 1 draw 0.146, 2 draws 0.291 and 3 draws 0.437.
      {R"({"$every": ["every_x_tiles", {"random": [0, 10, "dice"]}, "boss", "B"]})" + rest, "aBBaBaaaBa"},
  };
  // The first wait is one tile longer: with 3, B comes fourth and then seventh, as its counter
  // begins at 0 but is already 1 after the sweep that lays B. In the random case the draws 0.146,
  // 0.146, 0.291 and 0.437 give waits of 1, 1, 2 and 4, so B is tile 2, 3, 5 and 9.
  for (const auto& [rules, expected] : cases) {
    BoardPlayer player(rules);
    std::string tiles;
    while (tiles.size() < expected.size()) tiles += player.Generator().GetTile().Id();
    EXPECT_EQ(tiles, expected) << rules;
  }
}

// Each digit stands for one moment, so the number spells out their order. The first rule isn't
// met: before 1, skip 2, after 3. The second lays the tile: before 4, apply 5, after 6. The third
// would be met too but comes too late: before 7, skip 8, after 9. A 0 marks a moment that
// shouldn't come up in this sweep.
TEST(TileRules, AwardAtEachMomentOfASweep) {
  BoardPlayer player(R"({"$logging": ["false", 1, 0, 2, 3]}, {"$logging": ["true", 4, 5, 0, 6]},
                        {"$logging": ["true", 7, 0, 8, 9]}, {"$cycle": [["a"]]})");
  player.Generator().GetTile();
  EXPECT_EQ(player.Counter("log"), 123'456'789);
  EXPECT_EQ(player.Board("cycle"), 0);
  player.SetCounter("log", 0);
  // This sweep lays no tile: the second rule logs its skip digit 0 in place of the 5. The cycle,
  // which stood still behind that rule before, now moves on by one.
  player.Generator().ApplySkip();
  EXPECT_EQ(player.Counter("log"), 123'406'789);
  EXPECT_EQ(player.Board("cycle"), 1);
}

TEST(TileRules, ReachTheirBlackboardFromTheConfiguration) {
  BoardPlayer player;
  // Set to 7, raised by the 5 that "own" begins with, and lowered by a price of 2, the value is
  // 10. It is read by the full counter name, because a blackboard keeps its values in ordinary
  // counters.
  player.Award(R"([{"blackboard_set": ["boss", 7, "main"]},
                   {"blackboard": ["boss", {"blackboard_counter": ["own", "side"]}, "main"]}])");
  player.Keep<PricePointer>(R"({"blackboard": ["boss", 2, "main"]})").Pay(player.User);
  EXPECT_EQ(player.Counter("blackboard_main_counter_boss"), 10);

  // There is no "blackboards" section here, so the name of the counter is enough to reach it. The
  // stash holds its reward back, so the 10 isn't added.
  TestPlayer bare(R"({"counters": {"blackboard_b_counter_k": "default"}, "stashes": {"pocket": {}}})");
  bare.Award(R"([{"blackboard": ["k", 1, "b"]}, {"stash_reward": ["pocket", {"blackboard": ["k", 10, "b"]}]}])");
  EXPECT_EQ(bare.Counter("blackboard_b_counter_k"), 1);
}

// The ninth tile is B, and its chunk is still filled up to six. From the last start tile there are
// then twelve tiles ahead, which is enough, so the second call lays nothing. One step later eleven
// are left, and the next chunk with a B follows.
TEST(Generation, GoesToTheEndOfABossChunkAndWaitsUntilTheEndIsNear) {
  BoardPlayer player(R"({"$boss": [8]}, {"$always": ["a"]})");
  player.Generate();
  EXPECT_EQ(player.Draw(), "ssssss aaaaaa aaBaaa");
  EXPECT_EQ(player.Graph.CurrentTileId(), -1);
  // Comparing the images shows that a call with nothing to lay leaves the blackboard counters
  // alone too, not just the tiles.
  const Framework::Bytes before = player.Image();
  player.Generate();
  EXPECT_EQ(DifferenceOf(before, player.User), "");
  player.Walk(1);
  player.Generate();
  EXPECT_EQ(player.Draw(), "ssssss aaaaaa aaBaaa aaaaBa");
  EXPECT_EQ(player.Graph.Version.Value(), 2);
}

// The branch length decides what fills the fork's chunk. A length of 6 fits exactly. With 2, the
// path's own rules add four tiles behind each end. With 8, six tiles fit, and the other two begin
// the next chunk once the player has chosen that branch.
TEST(Generation, LaysBothBranchesOfAForkAndGoesOnOnlyWithTheChosenOne) {
  const struct {
    int BranchLength;
    std::string AtFirst, AfterGoingRight;
  } cases[] = {
      {6, "F(llllll.|rrrrrr.)", "F(llllll.|rrrrrr. F(llllll.|rrrrrr.))"},
      {2, "F(ll.aaaa|rr.aaaa)", "F(ll.aaaa|rr.aaaa F(ll.aaaa|rr.aaaa))"},
      {8, "F(llllll|rrrrrr)", "F(llllll|rrrrrr rr.aaaa F(llllll|rrrrrr))"},
  };
  for (const auto& [length, atFirst, afterGoingRight] : cases) {
    BoardPlayer player(R"({"$fork": [2]}, {"$boss": [1000]}, {"$always": ["a"]})");
    player.SetCounter("branch_length", length);
    // Set to something other than its default of 5, so that the check below can tell whether the
    // side blackboard was reset for the branch.
    player.SetCounter("blackboard_side_counter_own", 1);
    player.Generate();
    // Seven steps from the last start tile end on the fork. The next call must lay nothing there,
    // as no branch has been chosen to go on with.
    player.Walk(7);
    player.Generate();
    EXPECT_EQ(player.Draw(), "ssssss aaaaaa " + atFirst);
    EXPECT_EQ(player.Graph.Version.Value(), 1);
    // The right branch counts for the path's own rules, and starts from its defaults and what matches of theirs.
    EXPECT_EQ(player.Board("boss"), length == 2 ? 17 : 13);
    EXPECT_EQ(player.Counter("blackboard_side_counter_next_boss"), length == 2 ? 11 : 7);
    EXPECT_EQ(player.Counter("blackboard_side_counter_own"), 5);

    player.Walk(1, 1);
    player.Generate();
    EXPECT_EQ(player.Draw(), "ssssss aaaaaa " + afterGoingRight);
    // The player is already on the first tile of the branch. The closing reward logs 9 on the tile
    // that is marked as the end, and leaves the log at 0 on those before it.
    for (int step = 1; step <= length; ++step, player.Walk(1)) {
      player.Award(R"("end_fork_variant")");
      EXPECT_EQ(player.Counter("log"), step == length ? 9 : 0);
    }
  }
}

TEST(Generation, NamesWhatIsWrongWithATemplate) {
  // With neither a boss nor a fork there is nowhere to stop, so a limit of 2000 tiles ends the
  // search. The lone boss rule waits for 3, but the first sweep finds 0, lays nothing and leaves
  // the counter at the 1 in the message. The last rule generates tiles while its own template is
  // being used to generate them.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"$always": ["a"]})", "Path template 'road' lays no boss and no fork in 2000 tiles"},
      {R"({"$boss": [3]})",
       "Can't generate tile for path template: road.Blackboard values: chunk_completed:True,boss:1,fork:0,cycle:0"},
      {R"({"$always": ["s"]})", "Chunk type 'Start' not supported"},
      {R"({"$always": ["X"]})", "Tile X ChunkType=Crossroad, but it's not ForkTile"},
      {R"({"$always": ["q"]})", "has not TileDescription with id 'q'"},
      {R"({"$cycle": [[]]})", "Counter 'cycle' asks for tile 0 of 0"},
      {R"({"custom": ["", {"direct": ["a"]}, "true", "generate_tiles", "empty", "empty", "empty"]})", "'road'"},
  };
  for (const auto& [rules, error] : cases) {
    BoardPlayer player(rules);
    EXPECT_THAT(ErrorOf([&] { player.Generate(); }), HasSubstr(error));
  }
}

// A weight is 100 less the decrement. A kind is allowed if it has weight left and is at most 10
// below the average: 100 and 80 average 90, so 80 stays, but 100 and 79 average 89.5, so 79 drops
// out. n can be stepped on but isn't in the pool. If it were counted, the first average would be
// 93.3 and 80 would drop out as well.
TEST(Dice, ShowOnlyTheDistancesThatTheWeightsAllow) {
  const struct {
    const char *Why, *Left, *Right;
    std::map<std::string, int> Decrements;  // kinds that are not here have no entry
    const char* FreeTiles;
    int Min, Max;
    std::set<std::int64_t> Steps;
  } cases[] = {
      {"all fresh", "abcabca", "", {{"a", 0}, {"b", 0}, {"c", 0}}, "", 1, 7, {1, 2, 3, 4, 5, 6}},
      {"the minimum only narrows", "aaaaaa", "", {{"a", 0}}, "", 4, 6, {1, 2}},
      {"an empty window falls back", "aaaaaaa", "", {{"a", 0}}, "", 3, 3, {1, 2, 3, 4, 5, 6}},
      {"80 is within 10 of the average", "abn", "", {{"a", 0}, {"b", 20}, {"n", 0}}, "", 1, 7, {1, 2, 3}},
      {"79 is not", "abn", "", {{"a", 0}, {"b", 21}, {"n", 0}}, "", 1, 7, {1, 3}},
      {"no entry, no weight", "abc", "", {{"a", 100}, {"c", 99}}, R"("a")", 1, 7, {3}},
      {"the first free kind in reach", "abcb", "", {{"a", 100}}, R"("l", "b", "a")", 1, 7, {2, 4}},
      {"none in the pool", "nan", "", {{"n", 0}}, R"("a")", 1, 7, {2}},
      {"both branches alike", "abca", "acca", {{"a", 0}, {"b", 0}, {"c", 0}}, "", 1, 7, {1, 3, 4}},
      {"both branches free", "aab", "bca", {}, R"("a", "b")", 1, 7, {1, 3}},
  };
  for (const auto& test : cases) {
    BoardPlayer player("", test.FreeTiles);
    const int here = player.Lay("F");
    // At a fork, a distance has to suit both branches. With weights the kinds must match: abca and
    // acca differ at 2, which drops out. With free kinds it is enough that both are free, such as
    // a and b at 1.
    player.Lay(test.Left, here), player.Lay(test.Right, here);
    for (const auto& [id, decrement] : test.Decrements) player.Dice.TileWeights.Add(id).Decrease(decrement);
    // The width of the range counts, without its upper end: 4 to 6 allows two steps, and they are
    // 1 and 2. From 3 to 3 nothing is left, so all six steps of a die are used.
    const Amount& dice = player.Keep<AmountPointer>(
        fmt::format(R"({{"random_tile_weight_range_amount": ["dice", {}, {}]}})", test.Min, test.Max));
    std::set<std::int64_t> steps;
    // A hundred rolls are plenty to bring up each of at most six steps.
    for (int i = 0; i < 100; ++i) steps.insert(dice.GetLong(player.User));
    EXPECT_EQ(steps, test.Steps) << test.Why;
  }
}

TEST(Dice, DrawOnceARollAndNotAtAllWithoutACandidate) {
  BoardPlayer player("", R"("b")");
  player.Lay("saaaaaa");
  const char* dice = R"({"random_tile_weight_range_amount": ["dice", 2, 8]})";
  // b is free but doesn't lie ahead, and a has no weight yet. The next roll still gets the first
  // number of a new stream, which shows that this failure has drawn none.
  EXPECT_EQ(ErrorOf([&] { player.Long(dice); }), "Not found available file for step. Min=2, Max=7, FreeTilesCount=1");
  player.Dice.TileWeights.Add("a");
  // Six steps are possible: 0.146 * 6 = 0.88 picks the first, and 0.638 * 6 = 3.83 the fourth.
  EXPECT_EQ(player.Long(dice), 1);  // a new stream draws 0.146, then 0.638
  EXPECT_EQ(player.Long(dice), 4);
}

TEST(TileWeights, AreUsedUpAndGivenBack) {
  BoardPlayer player;
  player.Lay("m");
  // Of these two, m alone counts for the pool. So is_zero_tile_weights is met as soon as m is used
  // up, although a still has its full weight.
  for (const char* id : {"m", "a"}) player.Dice.TileWeights.Add(id).UseInPoolWeight.SetValue(id[0] == 'm');
  TileWeightsData& subTiles = player.Dice.SubTileWeights.Add("m");
  subTiles.Add("a"), subTiles.Add("b");
  // Gives the tiles m and a and then the sub-tiles a and b, in the order in which they were added.
  const auto decrements = [&] {
    std::vector<int> values;
    // The cast gives both pointers the same type, which a braced list in a range-for needs.
    for (const TileWeightsData* map : {static_cast<TileWeightsData*>(&player.Dice.TileWeights), &subTiles}) {
      for (const auto& [id, weight] : *map) values.push_back(weight.CurrentWeightDecrement.Value());
    }
    return values;
  };
  // Each step goes on from the state that the one before has left. A decrement stays between 0 and
  // 32767, so twice 30000 stops there. Standing on m draws a at first, and b once a has lost its
  // 100. When both are used up, the next stand gives them their weight back and draws a again,
  // which then loses 1.
  const struct {
    const char* Reward;
    std::vector<int> Decrements;
    bool IsZero, IsZeroSub;
  } steps[] = {
      {R"({"decrease_sub_tile_weight": [1]})", {0, 0, 0, 0}, false, false},  // none has been drawn
      {R"({"decrease_tile_weight": [-1]})", {0, 0, 0, 0}, false, false},
      {R"([{"decrease_tile_weight": [30000]}, {"decrease_tile_weight": [30000]}])", {32767, 0, 0, 0}, true, false},
      {R"(["tile_stand", {"decrease_sub_tile_weight": [100]}])", {32767, 0, 100, 0}, true, false},
      {R"(["tile_stand", {"decrease_sub_tile_weight": [100]}, "reset_tile_weight"])", {0, 0, 100, 100}, false, true},
      {R"(["tile_stand", {"decrease_sub_tile_weight": [1]}])", {0, 0, 1, 0}, false, false},
      {R"({"set_tile_weight_one_and_other_zero": ["m", "none"]})", {0, 16383, 1, 0}, false, false},
      {R"({"set_tile_weight_one_and_other_zero": ["m", "b"]})", {0, 16383, 16383, 0}, false, false},
      // Passing this tile draws no sub-tile.
      {R"([{"counter_set": ["step", 1]}, "reset_sub_tile_weight"])", {0, 16383, 16383, 0}, false, false},
      {R"([{"counter_set": ["step", 0]}, "reset_sub_tile_weight"])", {0, 16383, 0, 0}, false, false},
      {R"([{"set_tile_weight_one_and_other_zero": ["m", "b"]}, "return_tile_weights"])", {0, 0, 0, 0}, false, false},
  };
  for (const auto& step : steps) {
    player.User.GetRandom("dice").SetSeed(0);  // draws the first that has weight
    player.Award(step.Reward);
    EXPECT_EQ(decrements(), step.Decrements) << step.Reward;
    EXPECT_EQ(player.IsMet(R"("is_zero_tile_weights")"), step.IsZero) << step.Reward;
    EXPECT_EQ(player.IsMet(R"("is_zero_sub_tile_weights")"), step.IsZeroSub) << step.Reward;
  }
  // Three of the steps stand on m, and each time the drawn sub-tile gives its own stand reward of
  // 1.
  EXPECT_EQ(player.Counter("supply"), 3);

  const char* draw = R"({"tile_weight": ["dice", ["a"]]})";
  // A "step" of 1 means that the tile is only passed, so the reward gives a PassResult and draws
  // nothing.
  player.SetCounter("step", 1);
  EXPECT_TRUE(Exists<RandomTileWeightReward::PassResult>(*player.Award(draw)));
  player.Lay("a");
  EXPECT_TRUE(Exists<RandomTileWeightReward::FailedResult>(*player.Award(draw)));
  EXPECT_EQ(player.Dice.SubTileIdLast, "");
}

TEST(Paths, ANewOneStartsAfreshAndAnUnknownOneChangesNothing) {
  BoardPlayer player(R"({"$boss": [8]}, {"$always": ["a"]})");
  player.Award(R"(["generate_tiles", "tile_stand", "increase_stage"])");
  player.User.GetCurrentPath().IsOpened.SetValue(true);
  EXPECT_TRUE(player.IsMet(R"([{"stage": [2]}, {"not": [{"stage": [3]}]}, {"path_opened": ["first"]}])"));
  // The image covers the whole player. It stays the same because SetPathReward looks the path up
  // before it resets anything.
  const Framework::Bytes before = player.Image();
  EXPECT_THAT(ErrorOf([&] { player.Award(R"({"set_path": ["nowhere"]})"); }), HasSubstr("'nowhere'"));
  EXPECT_EQ(DifferenceOf(before, player.User), "");

  player.Award(R"(["close_path", {"set_path": ["second"]}])");
  EXPECT_EQ(player.Long(R"("path_index")"), 1);
  // On the new path the stage is below 2 again, and the first path has been closed, so neither
  // alternative is met.
  EXPECT_FALSE(player.IsMet(R"({"or": [[{"stage": [2]}, {"path_opened": ["first"]}]]})"));
  EXPECT_FALSE(player.User.GetPath("second").IsNew.Value());
  EXPECT_TRUE(player.User.GetPath("third").IsNew.Value());
  EXPECT_EQ(player.User.CurrentPath().StageStatisticsData.StandTiles.Value(), 0);
  // The first path left the boss counter above 0, so B would come sooner if the blackboard hadn't
  // been cleared. Tile ids aren't used again: the old board had -6 to 11, and this one begins at
  // 12.
  player.Generate();
  EXPECT_EQ(player.Draw(), "ssssss aaaaaa aaBaaa");
  EXPECT_EQ(player.Graph.RootTileId(), 12);
}

TEST(Paths, ReportTheStageThatHasEnded) {
  BoardPlayer player;
  StageStatisticsData& statistics = player.User.CurrentPath().StageStatisticsData;
  // A single bet of 1 in eight stops is 0.125 on average, which the snapshot rounds to 0.13.
  for (const int rate : {1, 0, 0, 0, 0, 0, 0, 0}) statistics.TrackStand(rate);
  statistics.TrackDamage(7);
  statistics.TrackSupply(5), statistics.TrackSupply(-9);  // a loss must not make the state one that can't be saved
  const AwardResult result = player.Award(R"("reset_current_path_statistics")");
  EXPECT_EQ(Cast<const ResetCurrentPathStatisticsReward::Result>(*result).Snapshot, (StatisticSnapshot{7, 0, 0.13}));
  // After the reset the average is 0.0 / 0, which is NaN in floating point and not an error.
  EXPECT_TRUE(std::isnan(statistics.AvgRate()));
}

TEST(Paths, HaveATimeOfDayAndTheWeatherOfTheirBiome) {
  BoardPlayer player;
  // Here -1 moves on from Evening to Night, and "Next" then goes round from Night to Morning.
  player.Award(R"([{"set_time_of_day": ["Evening"]}, {"set_time_of_day": [-1]}])");
  EXPECT_TRUE(player.IsMet(R"({"current_time_of_day": ["Night"]})"));
  player.Award(R"({"set_time_of_day": ["Next"]})");
  EXPECT_FALSE(player.IsMet(R"({"current_time_of_day": ["Night"]})"));
  EXPECT_EQ(player.User.CurrentPath().EnvironmentData.CurrentTimeOfDay(), TimeOfDay::Morning);

  // A weather is taken if the biome lists it with a requirement that is met and a weight above 0.
  // In "wet", one snow fails on its requirement and the other on its weight of 0, so "random" can
  // give nothing but rain. fog isn't listed, and "dry" lists no weather at all, so both end as
  // "nothing".
  const std::array<const char*, 3> cases[] = {{"first", "rain", "rain"},
                                              {"first", "snow", "nothing"},
                                              {"first", "random", "rain"},
                                              {"first", "fog", "nothing"},
                                              {"second", "random", "nothing"}};
  for (const auto& [path, asked, stored] : cases) {
    player.Award(fmt::format(R"([{{"set_path": ["{}"]}}, {{"set_weather": ["{}"]}}])", path, asked));
    EXPECT_EQ(player.User.CurrentPath().EnvironmentData.CurrentWeatherId.Value(), stored) << asked;
  }
}

TEST(ConfigurationSources, NameTheirMistakesWithTheFile) {
  // The first source is fine by itself, so the mistakes are put down to "more". A key may not be
  // given twice, and one with a plus may not replace a plain value. In the last case x uses y and
  // y uses x, so filling them in would go on forever.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"counters": {"step": "bool"}})", R"(more: "counters" has "step" already)"},
      {R"({"counters": {"step+": "bool"}})", R"(more: "step+" would replace "default")"},
      {R"({"define": {"plain": 1}})", R"(more: "plain" is defined twice)"},
      {R"({"tile": {"z": "$plane"}})", R"(more: "$plane" is not defined)"},
      {R"({"tile": {"z": {"$tile": [1]}}})", R"(more: "$tile" takes a list of 3 arguments)"},
      {R"({"define": {"x": ["$y"], "y": "$x"}, "include": ["$x"]})", R"(more: "$x" uses itself)"},
  };
  for (const auto& [json, error] : cases) {
    EXPECT_EQ(ErrorOf([&] { Serialization::JoinSources({{"board", BoardJson}, {"more", json}}); }), error);
  }
}

}  // namespace
}  // namespace Zendrik::Shared
