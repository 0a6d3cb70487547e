// The game's own configuration, played by its rules.
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <array>
#include <map>
#include <set>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardsHelper.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/Forks.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Paths/StepRewards.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Plays the loaded configuration with seeded random moves and checks what comes of it: how fast
// players get on, how often they win, what rewards are worth, and what is refused. Player holds
// one user and moves its clock. RandomMoves chooses an action, the action is made, and Tally reads
// its result, to count what was met and to tell how long the client would show it. The
// configuration is loaded once and shared, while each player has a state of their own. Many bounds
// here are about balance, so a new number in the configuration can move them.
constexpr std::int64_t Second = 1000, Minute = 60 * Second, StartTime = 1'700'000'000'000;

// Loaded on the first call and kept to the end of the program, so that the players built on it,
// and the pointers to its actions that tests collect, stay valid.
const Metadata& Configuration() {
  static const std::unique_ptr<Metadata> configuration = LoadConfiguration();
  return *configuration;
}

struct Player {
  explicit Player(std::uint64_t seed, std::string_view startPoint = "board") {
    SetUpNewPlayer(User, seed, StartTime, startPoint);
    User.ActivateAll();
  }
  // From a saved state, in either of its forms.
  Player(const Player& saved, bool asImage) {
    const Framework::Bytes image = ImageOf(saved.User);
    Framework::BinaryReadStream stream(image);
    // The state is read into a user that was neither set up nor activated, and activation follows,
    // so that it works with what was loaded. Both forms have to give the same player.
    EXPECT_TRUE(asImage ? User.ReadImage(stream) : User.ReadValue(saved.User.WriteValue()));
    User.ActivateAll();
  }
  ~Player() { User.DeactivateAll(); }

  UserClientData User{Configuration()};

  // Moves the clock on from where it stands, in milliseconds.
  void Wait(std::int64_t time) { User.Time().CurrentTime.SetValue(User.Time().Now() + time); }
  std::int64_t Counter(std::string_view id) { return User.GetCounter(id).Amount(); }
  // A refusal is only reported, not treated as an error, so tests may also use this to try what
  // might not be possible.
  bool Make(std::string_view id) { return Configuration().Actions.Get(id).Make(User).IsRight(); }
  // What the tutorial has everybody buy. Nobody meets a boss without it.
  void BuyAsTaught() {
    // Steps count from 0, so "base_1_1_0_step" with 3 stands for base_1_1_0_step_0 to
    // base_1_1_0_step_2. The order matters, since each purchase must be possible when its turn
    // comes. There are 23 in all.
    for (const auto& [item, steps] : {std::pair("base_1_1_0_step", 3),
                                      {"base_1_1_1_step", 3},
                                      {"base_1_1_2_step", 3},
                                      {"base_1_1_3_step", 3},
                                      {"base_1_1_4_step", 3},
                                      {"weapon_nailgun_basic_step", 5},
                                      {"upgrade_hat", 3}}) {
      for (int step = 0; step < steps; ++step) ASSERT_TRUE(Make(fmt::format("{}_{}", item, step))) << item;
    }
  }
};

// What players have met, by name, and about how long the client takes to show it.
struct Tally : std::map<std::string, int> {
  // One action can bring several things, and their times add up.
  std::int64_t Add(const ActionDescription& action, const IAwardResult& result) {
    std::int64_t time = 0;
    // What is counted with a time of 0 is a second, more exact name for something whose time has
    // been added already.
    const auto count = [&](const std::string& what, std::int64_t shown) { ++(*this)[what], time += shown; };
    if (action.Id() == "dice_roll") count("roll", 1500);
    ForEach<MakeStepReward::Result>(result, [&](auto&) { count("step", 350); });
    ForEach<TileStandReward::Result>(result, [&](auto& stand) { count("tile " + stand.Tile.Id(), 500); });
    ForEach<StartForkVariantReward::Result>(result, [&](auto&) { count("fork", 2 * Second); });
    ForEach<RandomBossReward::Result>(result, [&](auto&) { count("boss", 5 * Second); });
    ForEach<SetPathReward::Result>(result, [&](auto&) { count("path", 5 * Second); });
    ForEach<NpcCombatReward::Result>(result, [&](const NpcCombatReward::Result& fight) {
      const bool won = fight.CombatResult.AlliesSurvived();
      // A second, and 20 ms for each tick up to the last event of the first ally: a last event at
      // tick 100 makes 1000 + 2000 = 3000 ms. That ally must have at least one event.
      count(won ? "won" : "lost", Second + 20 * fight.CombatResult.AllyCharacterResults[0].Events.back().Tick);
      count(fight.CombatConfiguration.CombatRewardId + (won ? " won" : " lost"), 0);
    });
    ForEach<GrabChanceCardReward::Result>(result, [&](const GrabChanceCardReward::Result& card) {
      // The type of the result tells the kind of card. Whatever is neither automatic nor a choice
      // is counted as cumulative.
      const auto* grab = card.ChanceCardGrabAwardResult.get();
      count(dynamic_cast<const AutoChanceCardGrabAwardResult*>(grab)     ? "automatic card"
            : dynamic_cast<const ChoiceChanceCardGrabAwardResult*>(grab) ? "choice card"
                                                                         : "cumulative card",
            4 * Second);
      count(card.ChanceId, 0);
    });
    return time;
  }
};

TEST(Playing, ANewPlayerRollsForTenMinutesAndMeetsEverything) {
  constexpr int Players = 30;
  Tally all;
  std::map<std::string, int> playersWho;
  for (int seed = 0; seed < Players; ++seed) {
    Player player(seed, "board+base+inventory");
    player.BuyAsTaught();
    RandomMoves moves(seed, RandomMoves::Bets::Lowest);
    Tally met;
    // The clock moves only by what Tally returns, so these are ten minutes of watching, however
    // fast the test runs.
    while (player.User.Time().Now() < StartTime + 10 * Minute) {
      const ActionDescription* action = moves.Choose(player.User);
      // No action means that no move is possible. The player is then given full energy instead of
      // waiting for it, and that they ran out is noted among the things met.
      if (!action) {
        // Energy is no formality, but at the lowest bet it lasts for a while.
        ASSERT_GE(met["roll"], 50) << seed;
        ++met["ran out of energy"];
        player.User.GetCounter("energy").SetAmount(player.Counter("energy_max"));
        continue;
      }
      // The result is kept in a variable because Tally reads the award through it.
      const IMakeResult made = action->Make(player.User);
      player.Wait(met.Add(*action, *made.AsRight().AwardResult));
    }
    // `all` adds up how often a thing was met, and `playersWho` by how many players, each of them
    // counted once. One player with many fights can't stand in for the others.
    for (const auto& [what, count] : met) all[what] += count, ++playersWho[what];
  }
  SCOPED_TRACE(fmt::format("{}", fmt::join(all, " ")));

  // All 30 players must meet these, and at least 27 of them those in the next list.
  for (const char* what : {"fork", "boss", "won"}) EXPECT_EQ(playersWho[what], Players) << what;
  for (const char* what : {"lost", "automatic card", "choice card", "cumulative card", "path"}) {
    EXPECT_GE(playersWho[what], Players * 9 / 10) << what;
  }
  EXPECT_GE(playersWho["ran out of energy"], Players / 2);
  // They buy nothing else, and the road grows harder.
  EXPECT_THAT(100 * all["won"] / (all["won"] + all["lost"]), testing::AllOf(testing::Ge(50), testing::Le(70)));
}

TEST(Playing, WhoeverAlwaysBetsTheMostHasEnergyUntilTheStoreOffersSome) {
  int ranOut = 0;
  for (int seed = 0; seed < 50; ++seed) {
    Player player(seed, "main_1");
    player.User.GetCounter("rolls_made").SetAmount(13);  // the tutorial takes at least so many
    player.User.GetCounter("energy").SetAmount(60);      // 10 of these come from lessons on the way
    RandomMoves moves(seed, RandomMoves::Bets::Lowest);
    Tally met;
    while (player.Counter("store_open") == 0) {
      // The bets are tried from the lowest to the highest, and a refused one changes nothing, so
      // the highest that is allowed at the moment remains. It is done before each move because
      // more may have been allowed since.
      for (const int bet : {1, 2, 3, 5, 10}) player.Make(fmt::format("set_rate_{}", bet));
      const ActionDescription* const move = moves.Choose(player.User);
      ranOut += !move;
      // One player counts once, since the game ends here for whoever can't move.
      if (!move) break;
      player.Wait(met.Add(*move, *move->Make(player.User).AsRight().AwardResult));
    }
  }
  // One unlucky player in 50 is let pass.
  EXPECT_LE(ranOut, 1);
}

TEST(Playing, EachBaseTakesLongerThanTheOneBeforeAndFightsKeepTheirRisk) {
  constexpr int Bases = 3, Players = 40;
  std::array<Tally, Bases> met;
  for (int seed = 0; seed < Players; ++seed) {
    Player player(seed, "board+base+inventory+store");
    // So much that energy doesn't limit anybody: this test is about the number of rolls, not about
    // waiting.
    player.User.GetCounter("energy").SetAmount(1'000'000);
    ASSERT_TRUE(player.Make("set_rate_10"));
    std::vector<const ActionDescription*> upgrades;
    // The candidates are picked once for each player, by their ids. Whether one can be bought is
    // left to Make, later on.
    for (const ActionDescription& action : Configuration().Actions) {
      const std::string_view id = action.Id();
      const bool isStep = id.find("_step_") != id.npos || id.starts_with("upgrade_") || id.starts_with("go_to_base_");
      if (isStep || id == "claim_equipment_collection_reward") upgrades.push_back(&action);
    }

    RandomMoves moves(seed, RandomMoves::Bets::Lowest);
    while (player.Counter("buildings_upgraded") < 7 * 15 + 4 * 5) {
      // Tries every path that lies beyond the current one, so that the player moves on as soon as
      // the configuration lets them. Refusals are passed over.
      for (const PathDescription& path : Configuration().Paths) {
        if (path.Index() > player.User.CurrentPath().Path().Index()) player.Make(path.StartAction);
      }
      // Read before the move, so that a move counts for the base on which it began. Bases count
      // from 1 and the tallies from 0, and `at` throws if there is a base too many.
      const std::int64_t base = player.Counter("total_builder_amount");
      const ActionDescription& action = *moves.Choose(player.User);
      met.at(base - 1).Add(action, *action.Make(player.User).AsRight().AwardResult);
      // Stops a game that would never end. The tally is shared by all players, so the limit is
      // 80,000 rolls on one base for the 40 of them together.
      ASSERT_LT(met.at(base - 1)["roll"], Players * 2000);
      if (action.Id() != "dice_roll") continue;
      // After each roll everything affordable is bought, in the order of the configuration. Some
      // upgrades open others, and those that come too early are tried again after the next roll.
      for (const ActionDescription* upgrade : upgrades) upgrade->Make(player.User);
    }
  }
  int turns = 0;  // of one boss more than of the other
  for (int base = 0; base < Bases; ++base) {
    Tally& here = met.at(base);
    // Added up over all the bases, because a pair of bosses may be met on two of them.
    turns += here["boss_butcher won"] - here["boss_warden won"];
    SCOPED_TRACE(fmt::format("base {}: {}", base + 1, fmt::join(here, " ")));
    // Half as many rolls again, at least: after 1000 on one base the next has to take more than
    // 1500.
    if (base > 0) EXPECT_GT(here["roll"], met.at(base - 1)["roll"] * 3 / 2);
    // Whoever bets so much owns the first base before the road grows hard, and halfway through the second one it does.
    constexpr std::array LeastLost{0, 2, 12};
    // Whole percents, rounded down: 2 lost of 90 fights count as 2.
    EXPECT_THAT(100 * here["lost"] / (here["won"] + here["lost"]),
                testing::AllOf(testing::Ge(LeastLost.at(base)), testing::Le(35)));
  }
  // If the bosses take turns and the butcher comes first, each player is at most one butcher
  // ahead, and none behind. For 40 players that makes 0 to 40.
  EXPECT_THAT(turns, testing::AllOf(testing::Ge(0), testing::Le(Players)));
}

// What the client builds its board from.
void ExpectSoundBoard(const PathGraphData& graph) {
  // Collects the tiles that can be reached from the root. There have to be as many as the graph
  // holds, or tiles that nobody can reach would have been left in it.
  std::vector<int> kept;
  graph.FillTilesBetweenRecursively(graph.RootTileId(), std::nullopt, kept);
  ASSERT_EQ(std::ssize(kept), graph.Tiles.Count());
  ASSERT_LT(kept.size(), 150u);
  ASSERT_NE(graph.GetChunkType(graph.RootTileId()), ChunkType::Default);
  for (const int id : kept) {
    // Only the tile that begins a chunk goes on, so each chunk is measured once.
    if (graph.Tiles[id].ChunkStartTileId.Value() != id) continue;
    ASSERT_EQ(graph.GetChunkTiles(id).size(), graph.GetChunkType(id) == ChunkType::Crossroad ? 13u : 6u);
  }
  for (const TileWithDistance& leaf : graph.GetLeafsWithDistance()) ASSERT_GE(leaf.Distance, 6);
}

// Two players get the same moves and pauses, and one of them is saved and loaded now and then.
// Whatever a saved state leaves out makes their images differ sooner or later.
TEST(Playing, SavingAndLoadingAtAnyMomentChangesNothingThatFollows) {
  Player straight(7, "board+base+inventory");
  straight.BuyAsTaught();
  auto interrupted = std::make_unique<Player>(straight, true);
  RandomMoves moves(7);
  std::mt19937 random(7);
  Tally met;
  std::set<std::string> loadedBefore;
  for (int made = 0; made < 20'000;) {
    // About one round in twenty. The player is loaded from their own last state, not from the
    // straight one's, so small losses would add up instead of being mended.
    const bool isLoaded = random() % 20 == 0;
    if (isLoaded) {
      interrupted = std::make_unique<Player>(*interrupted, random() % 2 == 0);
      ExpectSoundBoard(interrupted->User.CurrentPath().GraphData);
      ASSERT_EQ(DifferenceOf(ImageOf(straight.User), interrupted->User), "") << "before action " << made;
    }
    const ActionDescription* action = moves.Choose(straight.User);
    // Up to three seconds after a move. When no move is possible both wait three hours, which lets
    // energy recover without setting it by hand.
    const std::int64_t pause = action ? random() % (3 * Second) : 3 * 60 * Minute;
    if (action) {
      if (isLoaded) loadedBefore.insert(action->Id().substr(0, action->Id().find('_')));
      met.Add(*action, *action->Make(straight.User).AsRight().AwardResult);
      // The same action is found by its id and has to be possible for the loaded player as well.
      ASSERT_TRUE(interrupted->Make(action->Id()));
      ++made;
    }
    straight.Wait(pause);
    interrupted->Wait(pause);
  }
  EXPECT_EQ(DifferenceOf(ImageOf(straight.User), interrupted->User), "");
  // Notes the first word of each action made right after loading, "dice" for dice_roll. This makes
  // sure that the loads fell into the middle of rolls, cards and forks too, not only between them.
  EXPECT_THAT(loadedBefore, testing::IsSupersetOf({"dice", "make", "path", "grab", "pick", "accept", "set"}));

  // Every tile and card can be met, but for the start and for what waits until raids, heists and encounters are open.
  EXPECT_GT(met["path"], 2);
  for (const TileDescription& tile : Configuration().Tiles) {
    EXPECT_EQ(met.contains("tile " + tile.Id()), tile.ChunkType != ChunkType::Start && tile.Id() != "pvp_combat")
        << tile.Id();
  }
  // `number` is the place of the card in ALL_CARDS and goes up in each round. The four places in
  // the set are those that must not be met here.
  for (int number = 0; const std::string_view id : ChanceCardsHelper::ALL_CARDS) {
    EXPECT_EQ(met.contains(std::string(id)), !std::set({11, 12, 19, 25}).contains(number++)) << id;
  }
}

// Two equal players do the same things, but one of them picks a new bet before each. Apart from
// that bet their states have to stay equal, or some reward is paid by the next bet instead of the
// one rolled with.
TEST(Playing, WhateverARollBringsIsPaidByItsOwnBetHoweverOftenTheNextOneIsChanged) {
  Player steady(5, "board+raids+heists+events+quests+albums");
  Player fickle(steady, true);
  RandomMoves moves(5);
  std::mt19937 random(5);
  std::map<std::string, int> met;
  const auto doWith = [&](const std::string& what, const std::function<void(Player&)>& call) {
    fickle.Make(std::array{"set_rate_1", "set_rate_2", "set_rate_5", "set_rate_10"}.at(random() % 4));
    // Counts only the times when the two bets really differed. A set_rate action may be refused or
    // choose the same bet, and then nothing would have been tested.
    met[what] += fickle.Counter("rate") != steady.Counter("roll_rate");
    call(steady);
    call(fickle);
  };
  const auto make = [&](const std::string& id) {
    doWith(id, [&](Player& player) { ASSERT_TRUE(player.Make(id)) << id; });
  };
  // Gives a reward directly, without an action and its checks, for what no action of the player's
  // own brings here.
  const auto award = [&](const std::string& what, const Reward& reward) {
    doWith(what, [&](Player& player) { reward.Award(player.User); });
  };
  const RaidDescription& raid = Configuration().Raids.Get("default");
  const auto& airdrops = Configuration().AirdropRewards.Get("default").Rewards;
  for (int made = 0; made < 10'000; ++made) {
    for (Player* player : {&steady, &fickle}) player->User.GetCounter("energy").SetAmount(50);
    const std::int64_t heist = steady.Counter("heist_kind");
    if (heist > 0) {
      // The counter says which heist is waiting, from 1 to 4: a 1 makes heist_small.
      make(std::array{"heist_small", "heist_big", "heist_large", "heist_mega"}.at(heist - 1));
    } else if (steady.Counter("raid_availability_points") > 0) {
      random() % 2 == 0 ? award("raid", *raid.TrueReward) : award("trap", *raid.FalseReward);
      // The reward was given directly, so the raid still has to be closed, or it would be waiting
      // again in the next round.
      make("call_off_raid");
    } else if (random() % 100 == 0) {
      award("airdrop", *airdrops[random() % airdrops.size()].Reward);
    } else {
      const std::string move = moves.Choose(steady.User)->Id();
      // The roll itself has to be made with the same bet by both. That is why it doesn't go
      // through `make`, which would change the bet first.
      if (move == "dice_roll") fickle.User.GetCounter("rate").SetAmount(steady.Counter("rate"));
      move == "dice_roll" ? void(steady.Make(move) && fickle.Make(move)) : make(move);
    }
    // The next bet is the one thing that may differ, so it is made equal before the states are
    // compared.
    fickle.User.GetCounter("rate").SetAmount(steady.Counter("rate"));
    ASSERT_EQ(DifferenceOf(ImageOf(steady.User), fickle.User), "") << "after action " << made;
  }
  for (const char* what : {"make_step", "heist_small", "heist_big", "heist_large", "raid", "trap", "airdrop",
                           "grab_boss_butcher", "grab_boss_warden", "grab_chance_card_stash"}) {
    EXPECT_GT(met[what], 3) << what;
  }
}

TEST(Playing, NoCardComesBackBeforeEightOthersAndRaidsAndHeistsKeepTheirShare) {
  Player player(3, "board+raids+heists");
  RandomMoves moves(3);
  std::vector<std::string> dealt;
  std::map<std::string, int> counts;
  while (dealt.size() < 2000) {
    player.User.GetCounter("energy").SetAmount(player.Counter("energy_max"));
    // What a card has opened is called off at once, so that it doesn't keep the next cards from
    // coming. If nothing is open, the refusal doesn't matter.
    for (const char* id : {"call_off_raid", "call_off_heist"}) player.Make(id);
    const ActionDescription& action = *moves.Choose(player.User);
    const IMakeResult made = action.Make(player.User);
    ForEach<GrabChanceCardReward::Result>(*made.AsRight().AwardResult, [&](const GrabChanceCardReward::Result& card) {
      // The last eight cards, or fewer at the beginning. The new card is added only after the
      // check, or it would find itself.
      const std::span latest = std::span(dealt).last(std::min<std::size_t>(dealt.size(), 8));
      EXPECT_EQ(std::ranges::count(latest, card.ChanceId), 0) << card.ChanceId;
      dealt.push_back(card.ChanceId);
      ++counts[card.ChanceId];
    });
  }
  EXPECT_EQ(counts.size(), std::size(ChanceCardsHelper::ALL_CARDS));
  int attacks = 0;
  for (const char* id : {"chance_card_footprints", "chance_card_moral_choice_abandoned_base", "chance_card_guest",
                         "chance_card_moral_choice_signal"}) {
    attacks += counts[id];
  }
  // Of 2000 or slightly more cards, 25 to 40 in a hundred.
  EXPECT_THAT(attacks, testing::AllOf(testing::Ge(500), testing::Le(800)));
}

// In supplies: what a roll brings.
constexpr int EnergyWorth = 25;

// What standing on a tile of that kind brings on average.
double WorthOf(const TileDescription& kind) {
  // The reward is given many times to one player, without any walking, and the average gain is
  // returned. Energy is turned into supplies: 80 supplies and 2 energy on average make 80 + 25 * 2
  // = 130.
  constexpr int Times = 4000;
  Player player(5);
  RandomMoves moves(5);
  player.User.GetCounter("pvp_attack_multiplier").SetAmount(4);  // wins
  std::int64_t supply = 0, energy = 0;
  for (int time = 0; time < Times; ++time) {
    // Both are set anew each time, and not to 0, so that a card that takes something away has
    // something to take and counts as a loss.
    player.User.GetCounter("supply").SetAmount(1000);
    player.User.GetCounter("energy").SetAmount(20);
    kind.StandReward->Award(player.User);
    while (player.User.TryGetActiveChance()) moves.Choose(player.User)->Make(player.User);
    supply += player.Counter("supply") - 1000;
    energy += player.Counter("energy") - 20;
  }
  return static_cast<double>(supply + EnergyWorth * energy) / Times;
}

TEST(Playing, AWayHasTheFightsAndTheLootThatItsGradesAnnounce) {
  std::map<std::string, double> worth;
  for (const char* kind : {"supply", "energy", "chest", "big_chest", "zombie", "horde", "chance"})
    worth[kind] = WorthOf(Configuration().Tiles.Get(kind));
  // The loot behind this tile is drawn from three others. If they were worth 100, 50 and 400, it
  // would be (600 + 100 + 800) / 10 = 150.
  worth["mystery"] = (6 * worth["supply"] + 2 * worth["energy"] + 2 * worth["chest"]) / 10;  // by their weights

  Player player(4);
  RandomMoves moves(4);
  std::array<std::set<std::int64_t>, 3> fights;  // by difficulty
  std::array<std::set<double>, 3> loot;          // by its grade
  for (int forks = 0; forks < 1000;) {
    player.User.GetCounter("energy").SetAmount(player.Counter("energy_max"));
    const ForkTileDescription* const fork = player.User.GetCurrentTile().AsFork();
    // Below zero no way has been chosen yet. The same fork may be looked at again after a move
    // that doesn't decide it, but the sets below keep equal values once.
    if (fork && player.Counter("path_direction") < 0) {
      ++forks;
      const PathGraphData& graph = player.User.CurrentPath().GraphData;
      for (int side : {0, 1}) {
        std::int64_t met = 0;
        double found = 0;
        for (int step = 0, tile = player.User.GetCurrentTileId(); step < 6; ++step) {
          // The first step takes the side in question, and from there on each tile's first child
          // is followed, six tiles in all.
          tile = graph.Tiles[tile].Children[step == 0 ? side : 0].Value();
          const std::string& kind = graph.GetTile(tile)->Id();
          met += kind == "zombie" || kind == "horde";
          // `at` throws for a kind of tile that has no worth above, so a new kind on these ways
          // can't go unnoticed.
          found += worth.at(kind);
        }
        fights[fork->Variants[side].Difficulty].insert(met);
        loot[fork->Variants[side].Loot].insert(found);
      }
    }
    moves.Choose(player.User)->Make(player.User);
  }
  EXPECT_THAT(fights,
              testing::ElementsAre(testing::ElementsAre(0), testing::ElementsAre(1), testing::ElementsAre(2, 3)));
  // Sets are sorted, so this holds the best way of one grade against the poorest of the next: the
  // grades must not even touch.
  EXPECT_LT(*loot[0].rbegin(), *loot[1].begin());
  EXPECT_LT(*loot[1].rbegin(), *loot[2].begin());
}

TEST(Playing, EveryBossStandsWhereTheProgressBarIsFull) {
  std::map<int, int> bosses;  // by the steps to them
  for (int seed = 0; seed < 10; ++seed) {
    Player player(seed);
    RandomMoves moves(seed);
    const CurrentPathData& path = player.User.CurrentPath();
    for (int met = 0; met < 20;) {
      player.User.GetCounter("energy").SetAmount(player.Counter("energy_max"));
      // Read before the move, because the move changes it.
      const int passed = path.GraphData.TilesPassedProgressData.Value();
      const int tile = player.User.GetCurrentTileId();
      moves.Choose(player.User)->Make(player.User);
      // Counts only a move that has led to another tile, and that one a boss's. Whatever is done
      // while standing there is passed over.
      if (player.User.GetCurrentTileId() == tile || player.User.GetCurrentTile().ChunkType != ChunkType::Boss) continue;
      ++met;
      // The step just made is the one added. With a full bar of 30, a boss reached after 29 passed
      // tiles gives 29 + 1 - 30 = 0.
      ++bosses[passed + 1 - Configuration().PathTemplates.Get(path.Path().Template).ProgressMax];
    }
  }
  // Ten players with 20 bosses each, all of them at a distance of 0.
  EXPECT_THAT(bosses, testing::ElementsAre(testing::Pair(0, 200)));
}

TEST(Playing, ARollCanEndOnEveryKindOfTileThatMayLieAhead) {
  for (const PathDescription& path : Configuration().Paths) {
    // Every tile described must be among a path's free tiles or the two exceptions, so one that is
    // added and forgotten there fails.
    std::vector<std::string> kinds = Configuration().PathTemplates.Get(path.Template).FreeTiles;
    kinds.insert(kinds.end(), {"start", "pvp_combat"});  // these never do
    for (const TileDescription& tile : Configuration().Tiles) EXPECT_THAT(kinds, testing::Contains(tile.Id()));
  }
}

TEST(Playing, EveryCardHoldsTheBoardUntilItIsTakenAndIsPaidOnceAsFoundOnTheWay) {
  Player player(1);
  const auto supply = [&] { return player.User.GetCounter("supply").Amount(); };
  const auto found = [&] { return player.User.CurrentPath().StageStatisticsData.SupplyCollected.Value(); };
  for (int number = 0; const std::string_view id : ChanceCardsHelper::ALL_CARDS) {
    SCOPED_TRACE(id);
    FromJson<RewardPointer>(
        fmt::format(R"([{{"tile_chance": [{}, true]}}, {{"counter_set": ["chance_card_dealt", 1]}}])", number++))
        ->Award(player.User);
    // The card was dealt by its place in ALL_CARDS and is looked up by its id, so both have to
    // mean the same card.
    const std::string& grab = player.User.GetChanceCard(id).Description.GrabAction;
    EXPECT_FALSE(player.Make("dice_roll"));
    const std::int64_t before = supply(), foundBefore = found();
    EXPECT_TRUE(player.Make(grab));
    // What a card takes away doesn't lower the count: a loss of 50 supplies has to leave what was
    // found unchanged.
    EXPECT_EQ(found() - foundBefore, std::max<std::int64_t>(supply() - before, 0));
    EXPECT_FALSE(player.Make(grab));
    EXPECT_FALSE(player.User.TryGetActiveChance());
  }
  // The cards have left a raid and a heist open. Each of them alone must stop the dice, so these
  // are tried again before each is called off.
  for (const char* id : {"call_off_raid", "call_off_heist"}) {
    EXPECT_FALSE(player.Make("dice_roll"));
    EXPECT_TRUE(player.Make(id)) << id;
  }
  EXPECT_TRUE(player.Make("dice_roll"));
}

TEST(Playing, EachFurtherPickOfACardBringsMore) {
  Player player(1);
  std::map<std::string, int> drawn;
  for (int play = 0; play < 200; ++play) {
    for (int number = 0; const std::string_view id : ChanceCardsHelper::ALL_CARDS) {
      // Counted before the cards of other kinds are skipped, or the places after them would be
      // wrong.
      const int place = number++;
      auto* const card = dynamic_cast<CumulativeChoiceChanceCardData*>(&player.User.GetChanceCard(id));
      if (!card) continue;
      SCOPED_TRACE(id);
      FromJson<RewardPointer>(fmt::format(R"({{"tile_chance": [{}, true]}})", place))->Award(player.User);
      // Makes all four picks good, whatever the deal has drawn, so that each pick brings a prize
      // to compare.
      card->PositiveChoices.SetValue(4);
      player.User.GetCounter("cards_picked").SetAmount(0);
      std::int64_t last = 0;
      for (int pick = 0; pick < 4; ++pick) {
        ASSERT_TRUE(player.Make(fmt::format("pick_{}", id)));
        // The newest prize is the last one.
        const RewardPointer prize = card->PeekRewards().back();
        const auto& gain = dynamic_cast<const CounterReward&>(*prize);
        // Makes the two kinds of prize comparable. One energy counts as 30 supplies here, so 2
        // energy rank above 50 supplies.
        const std::int64_t worth = gain.Amount->GetLong(player.User) * (gain.Counter == "energy" ? 30 : 1);
        EXPECT_GT(worth, std::exchange(last, worth)) << "pick " << pick;
        ++drawn[gain.Counter];
      }
      // Takes the prizes and so ends the card before the next one is dealt.
      ASSERT_TRUE(player.Make(card->ChanceCardData::Description.GrabAction));
    }
  }
  EXPECT_GT(drawn["energy"], 200);
  EXPECT_GT(drawn["supply"], drawn["energy"]);
}

TEST(Playing, EachFurtherPickIsWorthItsRiskAndAllOfThemMoreThanAChest) {
  constexpr int Plays = 4000;
  const double chest = WorthOf(Configuration().Tiles.Get("chest"));
  Player player(1);
  for (int number = 0; const std::string_view id : ChanceCardsHelper::ALL_CARDS) {
    const int place = number++;
    auto* const card = dynamic_cast<CumulativeChoiceChanceCardData*>(&player.User.GetChanceCard(id));
    if (!card) continue;
    SCOPED_TRACE(id);
    std::array<double, 4> won{};  // by the number of picks
    for (int play = 0; play < Plays; ++play) {
      FromJson<RewardPointer>(fmt::format(R"({{"tile_chance": [{}, true]}})", place))->Award(player.User);
      // Unlike in the test before, the number of good picks stays as it was drawn, because the
      // risk is what is measured here.
      const std::int64_t good = card->PositiveChoices.Value();
      player.User.GetCounter("cards_picked").SetAmount(0);
      double stash = 0;
      for (int pick = 0; pick < good; ++pick) {
        ASSERT_TRUE(player.Make(fmt::format("pick_{}", id)));
        const RewardPointer prize = card->PeekRewards().back();
        const auto& gain = dynamic_cast<const CounterReward&>(*prize);
        stash += static_cast<double>(gain.Amount->GetLong(player.User) * (gain.Counter == "energy" ? EnergyWorth : 1));
        // Adds the whole stash after each good pick, and nothing for picks beyond the good ones,
        // as if everything were lost there. With two good picks and a stash of 100 and then 250,
        // the first two averages grow by 100 / 4000 and 250 / 4000, and the other two by nothing.
        won.at(pick) += stash / Plays;
      }
    }
    // Sorted averages mean that one more pick never brings less on average than stopping.
    EXPECT_TRUE(std::ranges::is_sorted(won)) << fmt::format("{}", fmt::join(won, ", "));
    EXPECT_GT(won.back(), 1.5 * chest);
  }
}

TEST(Playing, TheFirstAirdropIsWorthItsAnnouncementEvenIfShared) {
  for (int seed = 0; seed < 20; ++seed) {
    Player player(seed, "board+pvp");
    Configuration().Actions.Get("schedule_first_pvp").Reward->Award(player.User);
    const auto& rewards = Configuration().AirdropRewards.Get(CombatOf(player.User).AirdropRewardsDescription);
    const std::int64_t before = player.Counter("supply");
    // Gives only the split share, so the 300 have to be reached even by a player who doesn't get
    // it all.
    player.User.PvpData().AirdropRewards[rewards].AwardSplit(player.User);
    EXPECT_GE(player.Counter("supply") - before, 300) << seed;
  }
}

TEST(Playing, ARiskThatGoesWrongBringsNothingEvenToWhoeverWinsTheFight) {
  Player player(1);
  player.User.GetCounter("pvp_attack_multiplier").SetAmount(100);
  int fights = 0, losses = 0;
  for (const std::string_view id : ChanceCardsHelper::ALL_CARDS) {
    const auto* const card = dynamic_cast<const ChoiceChanceCardDescription*>(&Configuration().ChanceCards.Get(id));
    if (!card) continue;
    SCOPED_TRACE(id);
    // Takes the second option for the risk and its last outcome for the bad one. The configuration
    // has to keep both in that order.
    const auto& outcomes = dynamic_cast<const RandomWeightReward&>(*card->Options[1].Reward).Rewards;
    for (int time = 0; time < 10; ++time) {
      const std::int64_t energy = player.Counter("energy");
      player.User.GetCounter("supply").SetAmount(1000);
      // The bad outcome is given directly instead of being drawn, so each of the ten rounds tests
      // it.
      const AwardResult bad = outcomes.back().Value->Award(player.User);
      if (const auto* fight = TryGet<NpcCombatReward::Result>(*bad)) {
        ++fights;
        EXPECT_TRUE(fight->CombatResult.AlliesSurvived());
        EXPECT_EQ(player.Counter("supply"), 1000);
      } else {
        ++losses;
        // Outside a fight something has to be lost, in supplies or in energy. The sum covers both.
        EXPECT_LT(player.Counter("supply") + player.Counter("energy"), 1000 + energy);
      }
    }
  }
  // Makes sure that both kinds of bad outcome were really met.
  EXPECT_GT(fights, 50);
  EXPECT_GT(losses, 30);
}

TEST(Playing, WhatCardsHoldGrowsFromLandToLandAsTheChestsDo) {
  Player player(1);
  const auto stash = [&] {
    const std::int64_t before = player.Counter("supply");
    dynamic_cast<const AutoChanceCardDescription&>(Configuration().ChanceCards.Get("chance_card_stash"))
        .Reward->Award(player.User);
    return player.Counter("supply") - before;
  };
  std::vector<std::int64_t> found;
  for (const PathDescription& path : Configuration().Paths) {
    // Puts the player on the path without walking there, so that only the path differs between the
    // values.
    player.User.CurrentPath().SetPath(path);
    found.push_back(stash());
  }
  // Each land adds 24, which is 30 percent of the first. The values are exact, so they change
  // along with the configuration.
  EXPECT_THAT(found, testing::ElementsAre(80, 104, 128, 152));
}

TEST(Playing, RefusesWhatIsNotThePlayersToDo) {
  Player player(1);
  for (const char* id : {"make_step", "path_decision_left", "start_stage_1", "start_stage_2", "grab_boss_butcher"}) {
    EXPECT_FALSE(player.Make(id)) << id;
  }
  ASSERT_TRUE(player.Make("set_rate_3"));
  ASSERT_TRUE(player.Make("dice_roll"));
  // A bet of 3 costs 3 energy, which leaves 47 of the 50.
  EXPECT_EQ(player.Counter("energy"), 47);
  EXPECT_FALSE(player.Make("dice_roll"));
  // Whoever sees where the dice lead bets on the next roll only, and what they have paid for stays theirs.
  for (const char* id : {"set_rate_5", "set_rate_1"}) {
    EXPECT_TRUE(player.Make(id)) << id;
    // The new bet was accepted, but the roll under way keeps the 3 that were paid.
    EXPECT_EQ(player.Counter("roll_rate"), 3);
  }
}

// The client reads the energy in every frame, the server now and then.
TEST(Playing, WhatATrophyBringsDoesNotDependOnWhenEnergyWasRead) {
  Player often(1), seldom(1);
  int raised = 0;
  for (const QuestDescription& quest : Configuration().Quests) {
    if (!quest.Id().starts_with("trophy_")) continue;
    const std::int64_t ceiling = often.Counter("energy_max");
    // One below the ceiling, so that energy recovers and reaches it within the ten minutes. From
    // there on a timer that ran on unseen could make the two players differ.
    for (Player* player : {&often, &seldom}) player->User.GetCounter("energy").SetAmount(ceiling - 1);
    for (int minute = 0; minute < 10; ++minute) {
      for (Player* player : {&often, &seldom}) player->Wait(Minute);
      // This is the reading in question: one player's energy is looked at every minute, the
      // other's only when the time is over.
      EXPECT_LE(often.Counter("energy"), ceiling);
    }
    EXPECT_EQ(seldom.Counter("energy"), ceiling);
    for (Player* player : {&often, &seldom}) player->User.GetQuest(quest.Id()).Complete();
    EXPECT_EQ(often.Counter("energy"), seldom.Counter("energy")) << quest.Id();
    // At least one trophy has to raise the ceiling, as the last check demands, or the case that
    // matters would be missing.
    raised += often.Counter("energy_max") > ceiling;
  }
  EXPECT_GT(raised, 0);
}

TEST(Playing, TheRackForTrapsFillsBeforeTheFirstRaidersComeAndGrowsFilled) {
  Player player(1);
  ASSERT_EQ(player.Counter("attacks_open"), 0);
  for (int i = 0; i < 40; ++i) Configuration().Tiles.Get("chest").StandReward->Award(player.User);
  // Forty chests would bring more than the rack holds, so it stays at its limit of 3.
  EXPECT_EQ(player.Counter("mine"), 3);
  player.User.GetQuest("trophy_400").Complete();
  EXPECT_EQ(player.Counter("mine_max"), 4);
  // The new place comes filled, since nothing else has been given in between.
  EXPECT_EQ(player.Counter("mine"), 4);
}

TEST(Playing, TheGuidesTrapFitsIntoAFullRack) {
  Player player(1, "attacks_1");
  const std::int64_t full = player.Counter("mine_max");
  player.User.GetCounter("mine").SetAmount(full);
  ASSERT_TRUE(player.Make("finish_attacks_lesson"));
  // The lesson's trap goes over the limit on purpose. If it were cut off at the limit, the lesson
  // would give nothing to whoever has a full rack.
  EXPECT_EQ(player.Counter("mine"), full + 1);
}

TEST(Playing, ThereIsMoreOnTheRoadWithTheKeepsakesThatSayIt) {
  std::int64_t alone = 0;
  // The first round has no keepsake and gives the value that the others are measured by, so it has
  // to stay first. All the players have the same seed, and so the same chest.
  for (const auto& [keepsake, percent] : {std::pair("", 0), {"dog_fake_point", 5}, {"bike_fake_point", 10}}) {
    Player player(1);
    if (percent > 0) player.User.GetCounter(keepsake).Add(1);
    player.User.GetCounter("roll_rate").SetAmount(10);
    const std::int64_t before = player.Counter("supply");
    Configuration().Tiles.Get("chest").StandReward->Award(player.User);
    const std::int64_t found = player.Counter("supply") - before;
    if (percent == 0) alone = found;
    // With 400 or more, 5 percent are at least 20, which can't be mistaken for the 1 allowed for
    // rounding below.
    EXPECT_GE(alone, 400);
    EXPECT_NEAR(static_cast<double>(found), static_cast<double>(alone * (100 + percent)) / 100, 1) << keepsake;
  }
}

TEST(Playing, HasWhatTheClientLooksUp) {
  Player player(1);
  // What is found doesn't matter here, only that no lookup throws.
  EXPECT_NO_THROW({
    for (const char* id : {"path_area_seed", "rate", "energy_max", "mine", "mine_max", "auto_roll_enabled",
                           "double_tap_to_skip_enabled"}) {
      player.User.GetCounter(id);
    }
    for (const char* id : {"movement_speed_multiplier", "auto_movement_speed_multiplier"}) {
      // These two are asked for as counters of doubles, so their type in the configuration matters
      // as well as their name.
      player.User.GetCounter<DoubleCounterData>(id);
    }
    player.User.GetEvent("mini_event_high_roller");
    player.User.GetEquipment("equipment_weapon");
    player.User.GetStoryLine("tutorial");
  });
  EXPECT_EQ(player.User.CurrentPath().EnvironmentData.CurrentWeatherId.Value(), "nothing");
  EXPECT_TRUE(FromJson<RequirementPointer>(R"("tutorial_complete")")->IsMet(player.User));
  EXPECT_EQ(player.Counter("first_customization_complete"), 1);
}

}  // namespace
}  // namespace Zendrik::LocalGame
