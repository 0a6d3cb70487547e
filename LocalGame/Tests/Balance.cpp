// Whether power wins fights: what the game sells is worth nothing otherwise.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <map>
#include <regex>
#include <set>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Where a player stands: the land and the stage in it, both counted from 1. A place and the number
// of bosses beaten on the way to it can be turned into each other, so tests can step through the
// game by counting bosses.
struct Place {
  int Location, Stage;

  // On the way of a player who leaves each location as soon as the next one is open.
  static constexpr std::array Before{0, 2, 4, 8};
  // Searches from the last location down to the first one whose number of bosses is already
  // reached. For 3 bosses, it passes 8 and 4, stops at 2, and gives {2, 2}. For 52, it stays at
  // location 4 and gives stage 45. `bosses` must not be negative, or the search runs past the
  // front of `Before`.
  static constexpr Place After(int bosses) {
    int location = static_cast<int>(Before.size());
    while (Before[location - 1] > bosses) --location;
    return {location, bosses - Before[location - 1] + 1};
  }
  // The inverse of After: {2, 2} gives 2 + 2 - 1 = 3. A stage beyond the usual way, such as {1,
  // 3}, still gives a number, but After then leads to another place.
  constexpr int Bosses() const { return Before[Location - 1] + Stage - 1; }
};

// Behind it nothing grows any more.
constexpr Place Toughest = Place::After(52);

// A player with a configuration of their own, whom tests put anywhere in the game without playing
// up to there. Purchases and fights go through the real actions and rewards, while places and
// wounds are written straight into the state.
struct Fighter {
  Fighter() {
    // The seed and the time are fixed, so each Fighter starts from the same state. This has to
    // come before ActivateAll, which expects a state that is already filled.
    SetUpNewPlayer(User, 1, 1'700'000'000'000, "board+inventory+base");
    User.ActivateAll();
    User.GetCounter("supply").SetAmount(10'000'000);
  }
  ~Fighter() { User.DeactivateAll(); }

  // Makes all actions whose whole id matches the pattern, and returns how many succeeded. It goes
  // through the configuration again until a round makes nothing, because one purchase may allow
  // another that is listed before it. So the pattern must only match actions that become
  // impossible at some time, or this never ends.
  int Buy(const std::string& ids) {
    const std::regex pattern(ids);
    int bought = 0;
    for (bool goesOn = true; std::exchange(goesOn, false);) {
      for (const ActionDescription& action : Configuration->Actions) {
        // Any success makes `goesOn` true, because the count is then above 0. An action that can
        // be made repeatedly counts each time.
        if (std::regex_match(action.Id(), pattern) && action.Make(User).IsRight()) goesOn = ++bought;
      }
    }
    return bought;
  }

  // Sets the counters as if the player had come here the usual way, right behind the last boss. It
  // gives no rewards and leaves the wounds of bosses as they are. The path comes first, because
  // the stage is written to the current one.
  void GoTo(Place place) {
    for (const PathDescription& path : Configuration->Paths) {
      if (path.Index() == place.Location - 1) User.CurrentPath().SetPath(path);
    }
    User.GetCurrentPath().Stage.SetValue(place.Stage);
    User.GetCounter("bosses_defeated").SetAmount(place.Bosses());
    Walk(0);
  }
  // As after so many fights that the boss there has won.
  void WoundBoss(int times) {
    // The first wound and the later ones have separate counters: 3 wounds become 1 and 2, and 0
    // wounds clear both.
    User.GetCounter("boss_is_wounded").SetAmount(times > 0);
    User.GetCounter("boss_later_wounds").SetAmount(std::max(times - 1, 0));
  }
  // So many tiles from the last boss. The next one stands behind 54.
  void Walk(int tiles) {
    // The distance counts from the last boss, not from where the player is now, so calling this
    // again with the same number changes nothing.
    User.GetCounter("tile_index").SetAmount(User.GetCounter("tile_of_last_boss").Amount() + tiles);
  }

  // Sums up fights. At least one must have been added before Percent is asked, as it divides by
  // their number.
  struct Outcome {
    int Won = 0, Fought = 0;
    std::int64_t Ticks = 0;

    void Add(const NpcCombatReward::Result& fight) {
      ++Fought;
      Won += fight.CombatResult.AlliesSurvived();
      // The last event of the player's own character stands for the length of the fight.
      Ticks += fight.CombatResult.AllyCharacterResults[0].Events.back().Tick;
    }
    double Percent() const { return 100.0 * Won / Fought; }
  };
  void FightOn(const char* tile, const std::function<void(const NpcCombatReward::Result&)>& visit) {
    // Awards the tile's whole reward, as if the player had landed there, then passes on each fight
    // found in it. Depending on the tile, `visit` may be called several times or not at all.
    ForEach<NpcCombatReward::Result>(*Configuration->Tiles.Get(tile).StandReward->Award(User), visit);
  }
  Outcome FightZombies() {
    Outcome outcome;
    while (outcome.Fought < Fights) FightOn("zombie", std::bind_front(&Outcome::Add, &outcome));
    return outcome;
  }
  Outcome FightBosses() {
    // Takes the fights from the bosses themselves, without the rest of what the boss tile awards.
    // Each boss is fought equally often, so the last round may exceed the limit: with three
    // bosses, 667 rounds would make 2001 fights.
    Outcome outcome;
    while (outcome.Fought < Fights) {
      for (const BossDescription& boss : Configuration->Bosses) outcome.Add(*boss.CombatReward.AwardExplicit(User));
    }
    return outcome;
  }

  // Enough to keep luck small: at a chance of 50%, the measured percentage typically strays by
  // about 1.1 points.
  static constexpr int Fights = 2000;
  // Must stay above `User`, which is built from it and has to be destroyed before it.
  const std::unique_ptr<Metadata> Configuration = LoadConfiguration();
  UserClientData User{*Configuration};
};

TEST(Balance, AgainstTheSameEnemiesWhoeverHasBoughtAllWinsAndWhoeverHasBoughtNothingDoesNot) {
  Fighter poor, rich;
  // 217 purchases in all. The count makes sure that the patterns still match everything that is
  // meant to be for sale.
  ASSERT_EQ(rich.Buy("upgrade_.*|(base|weapon)_.*_step_.*|go_to_base_."), 5 * 18 + 7 * 15 + 4 * 5 + 2);
  for (const Place place : {Place{1, 1}, {2, 1}, {2, 2}, {3, 1}, {4, 1}, Toughest}) {
    SCOPED_TRACE(fmt::format("{}.{}", place.Location, place.Stage));
    poor.GoTo(place);
    rich.GoTo(place);
    // The rich player fights one tile before the next boss, the poor one right behind the last
    // boss.
    rich.Walk(53);
    EXPECT_GE(rich.FightZombies().Percent(), 85);
    EXPECT_GE(rich.FightBosses().Percent(), 70);
    if (place.Location == 1) {
      EXPECT_GE(poor.FightZombies().Percent(), 80) << "in a first fight";
    } else {
      EXPECT_LE(poor.FightZombies().Percent(), 50);
      EXPECT_LE(poor.FightBosses().Percent(), 20);
    }
  }
  // Neither without risk, nor over at once.
  const Fighter::Outcome last = rich.FightZombies();
  // Both are still at the toughest place, where the loop has ended. At 50 ticks a second, 100
  // ticks are 2 seconds.
  EXPECT_LE(last.Percent(), 95);
  EXPECT_GE(last.Ticks / last.Fought, 100);
  const double bosses = rich.FightBosses().Percent();
  // Twenty bosses further on, the chance to win may differ by 8 points at most, so the bosses must
  // have stopped growing.
  rich.GoTo({Toughest.Location, Toughest.Stage + 20});
  EXPECT_NEAR(rich.FightBosses().Percent(), bosses, 8) << "grows for ever";
}

// Players read it before every fight, so it has to hold for each kind, early and late.
TEST(Balance, WhoeverHasMoreThanTheShownPowerWins) {
  std::map<std::pair<std::string, std::int64_t>, Fighter::Outcome>
      outcomes;  // by the twentieths of the power that one has
  Fighter player;
  const auto note = [&](const NpcCombatReward::Result& fight) {
    const std::int64_t shown = fight.NPCs.front().Npc.Power->GetLong(player.User);
    // Rounds down: with 100 shown, a power of 79 gives 15, 99 gives 19, 100 to 104 give 20, and
    // 105 gives 21. So "above 20" means at least 5% more than shown.
    const std::int64_t twentieths = player.User.GetStat("power").GetAmount() * 20 / shown;
    const bool isWounded = fight.NPCs.front().IsBoss && player.User.GetCounter("boss_is_wounded").Amount() > 0;
    outcomes[{fight.CombatConfiguration.CombatRewardId + (isWounded ? ", wounded" : ""), twentieths}].Add(fight);
    // A lost fight must leave at least one enemy alive.
    EXPECT_TRUE(fight.CombatResult.AlliesSurvived() ||
                !std::ranges::all_of(fight.CombatResult.EnemyCharacterResults, &CharacterResult::IsDied))
        << "the last blows fell at once, and whoever has beaten " << fight.CombatConfiguration.CombatRewardId
        << " lost";
  };
  // The purchases add up, from little gear to all of it. Later patterns also match what is already
  // bought, but only the rest can still be made. Together with the places below, this spreads the
  // fights over many ratios of power.
  for (const char* bought :
       {"upgrade_[a-z]+_0", "upgrade_[a-z]+_[12]", "base_1_1_.*|weapon_nailgun_basic_.*", "upgrade_[a-z]+_[3-6]",
        "base_1_.*|weapon_nailgun_.*", "upgrade_.*", "go_to_base_2|base_2_1_.*", "weapon_.*|base_2_.*",
        "go_to_base_3|base_3_1_.*", "weapon_.*|base_3_.*"}) {
    ASSERT_GT(player.Buy(bought), 0) << bought;
    for (const Place place : {Place{1, 1}, {1, 2}, {2, 1}, {2, 2}, {3, 1}, {3, 3}, {4, 1}, {4, 5}, {4, 11}, Toughest}) {
      player.GoTo(place);
      for (int fight = 0; fight < 200; ++fight) {
        for (const char* tile : {"zombie", "horde"}) player.FightOn(tile, note);
        // The fight on the tile is always against an unwounded boss. The direct fights below then
        // alternate between unwounded and wounded ones.
        player.User.GetCounter("boss_is_wounded").SetAmount(0);
        player.FightOn("boss", note);
        player.User.GetCounter("boss_is_wounded").SetAmount(fight % 2);
        for (const BossDescription& boss : player.Configuration->Bosses)
          note(*boss.CombatReward.AwardExplicit(player.User));
      }
    }
  }

  std::set<std::string> open;
  for (const auto& [key, outcome] : outcomes) {
    const auto& [fight, twentieths] = key;
    SCOPED_TRACE(fmt::format("{} with {} twentieths of its power", fight, twentieths));
    // At 16 and 17 twentieths, nothing is required. That is the passage from certain defeat to a
    // fight that can go either way.
    if (twentieths > 20) EXPECT_GE(outcome.Percent(), 99);
    if (twentieths == 20) EXPECT_GE(outcome.Percent(), 90);
    if (twentieths < 16) EXPECT_LE(outcome.Percent(), 5);
    // Close behind there is still luck.
    if ((twentieths == 18 || twentieths == 19) && outcome.Percent() > 10 && outcome.Percent() < 90) open.insert(fight);
  }
  // Wounded bosses count as kinds of their own here, because the key names them separately.
  EXPECT_EQ(open.size(), 9) << "not every kind of fight was open at some time";
}

TEST(Balance, ABossIsNeitherOverAtOnceNorEndless) {
  Fighter player;
  for (const auto& [bought, places] : std::initializer_list<std::pair<const char*, std::vector<Place>>>{
           {"upgrade_[a-z]+_[0-3]|base_1_1_.*|weapon_nailgun_basic_.*", {{1, 1}, {1, 2}}},  // soon after the lessons
           {"upgrade_[a-z]+_([0-9]|1[01])|(base_1|weapon_nailgun)_.*",
            {{2, 1}, {2, 2}, {3, 1}, {3, 2}, {3, 3}, {3, 4}}},
           {"upgrade_.*|go_to_base_.|(base|weapon)_.*", {{3, 4}, {4, 2}, {4, 4}, Toughest}},
       }) {
    SCOPED_TRACE(bought);
    ASSERT_GT(player.Buy(bought), 0);
    std::vector<double> seconds;  // from the boss's first step to its fall
    const auto note = [&](const NpcCombatReward::Result& fight) {
      const std::int64_t power = player.User.GetStat("power").GetAmount();
      const std::int64_t shown = fight.NPCs.front().Npc.Power->GetLong(player.User);
      // Only fights that suit the player's power count: at least the shown power, and at most
      // twice as much. On the first path there is no upper limit.
      if (power < shown || (power > 2 * shown && player.User.CurrentPath().Path().Index() > 0)) return;
      seconds.push_back(static_cast<double>(fight.CombatResult.EnemyCharacterResults[0].Events.back().Tick) / 50);
    };
    for (const Place place : places) {
      player.GoTo(place);
      for (int fight = 0; fight < 100; ++fight) player.FightOn("boss", note);
    }
    // Guards against a filter that leaves hardly any fights. In the first group, for example, more
    // than half of the 200 must remain.
    ASSERT_GT(seconds.size(), 100);
    std::ranges::sort(seconds);
    // After sorting, these are the shortest fight, the median and the longest one.
    EXPECT_GE(seconds.front(), 4.5);
    EXPECT_THAT(seconds[seconds.size() / 2], testing::AllOf(testing::Ge(5), testing::Le(9)));
    EXPECT_LE(seconds.back(), 11);
  }
}

// Players compare the numbers that they are shown, also after the boss has beaten them, and with the last one.
TEST(Balance, NothingInAStageShowsAsMuchPowerAsItsBossNorAtOnceAsMuchAsTheOneBefore) {
  Fighter player;
  std::set<std::string> met;
  std::int64_t last = 0;
  for (int bosses = 0; bosses < 60; ++bosses) {
    player.GoTo(Place::After(bosses));
    // The unwounded boss comes last, because its power becomes `last`. Until then, `last` still
    // belongs to the stage before, which the limits below need.
    for (const int wounds : {3, 2, 1, 0}) {
      SCOPED_TRACE(fmt::format("{} wounds after {} bosses", wounds, bosses));
      player.WoundBoss(wounds);
      std::int64_t boss = 0;
      player.FightOn("boss", [&](const auto& fight) { boss = fight.NPCs.front().Npc.Power->GetLong(player.User); });
      // The map has to show the same number as the boss, also while the boss is wounded.
      ASSERT_EQ(player.User.CurrentPath().Path().RecommendedPowerScore->GetLong(player.User), boss);
      if (wounds == 0) ASSERT_GE(boss, last);
      for (const int tiles : {1, 53}) {
        player.Walk(tiles);
        // If the last boss showed 100 and the next shows 120, enemies one tile behind the last may
        // show at most 102, and those just before the next at most 119. At the very start there is
        // no last boss, so only the next one limits them.
        const std::int64_t limit = tiles == 1 && bosses > 0 ? std::min(boss, last + 3) : boss;
        for (int fight = 0; fight < 100; ++fight) {
          for (const char* tile : {"zombie", "horde"}) {
            player.FightOn(tile, [&](const NpcCombatReward::Result& other) {
              met.insert(other.CombatConfiguration.CombatRewardId);
              for (const auto& npc : other.NPCs) ASSERT_LT(npc.Npc.Power->GetLong(player.User), limit) << tiles;
            });
          }
        }
      }
      if (wounds == 0) last = boss;
    }
  }
  EXPECT_EQ(met.size(), 5);
}

TEST(Balance, WhoeverLosesToABossMeetsItWoundedThereUntilItIsBeaten) {
  Fighter player;
  player.GoTo({2, 2});
  player.User.GetCounter("last_open_path").SetAmount(1);
  const auto meetBoss = [&](bool wins) {
    // The multiplier decides the fight: with 0 the player can't win, with 100 they should. The
    // lambda checks that it went so.
    player.User.GetCounter("pvp_attack_multiplier").SetAmount(wins ? 100 : 0);
    std::int64_t percentOfHealth = 0;
    player.FightOn("boss", [&](const NpcCombatReward::Result& fight) {
      EXPECT_EQ(fight.CombatResult.AlliesSurvived(), wins);
      const CombatCharacterData& boss = *fight.CombatConfiguration.EnemyTeam.front().CharacterData;
      // The health with which the boss enters the fight, in percent. It is 100 for an unwounded
      // boss even if the player then wins.
      percentOfHealth = boss.Health.Value() * 100 / boss.HealthMax.Value();
    });
    // Only the action of the boss just fought is expected to be possible. The others fail without
    // effect, so their results are ignored.
    for (const BossDescription& boss : player.Configuration->Bosses)
      player.Configuration->Actions.Get(boss.GrabAction).Make(player.User);
    return percentOfHealth;
  };
  // The order matters, as each call leaves its wound for the next. Two defeats bring the boss from
  // 100 to 50 and then to about 12 percent. The visit to the other land in between must neither
  // use nor heal these wounds, and the victory at the end clears them.
  EXPECT_EQ(meetBoss(false), 100);
  EXPECT_NEAR(meetBoss(false), 50, 1);
  ASSERT_EQ(player.Buy("start_stage_1"), 1);
  EXPECT_EQ(meetBoss(true), 100) << "that of another land";
  ASSERT_EQ(player.Buy("start_stage_2"), 1);
  EXPECT_NEAR(meetBoss(true), 12, 1);
  EXPECT_EQ(meetBoss(false), 100);
}

// Whatever a player has, they go on.
TEST(Balance, NobodyLosesToTheSameBossMoreThanThreeTimes) {
  Fighter player;
  int most = 0;
  for (int bosses = 0; bosses < 60; ++bosses) {
    player.GoTo(Place::After(bosses));
    int lost = 0;
    // `lost` also counts the fight that is won at last, so two defeats and a victory give 3, and
    // `most` takes one less. The check inside allows a fourth fight, but no fifth.
    for (; player.User.GetCounter("bosses_defeated").Amount() == bosses; ++lost) {
      ASSERT_LE(lost, 3) << "after " << bosses;
      player.FightOn("boss", [](const auto&) {});
      ASSERT_EQ(player.Buy("grab_boss_.*"), 1);
    }
    most = std::max(most, lost - 1);
  }
  EXPECT_GE(most, 2) << "buying nothing should be felt";
}

TEST(Balance, EachBossThatIsBeatenBringsPower) {
  Fighter player;
  std::int64_t last = 0;
  for (int bosses = 0; bosses < 60; ++bosses) {
    SCOPED_TRACE(bosses);
    player.GoTo(Place::After(bosses));
    const std::int64_t power = player.User.GetStat("power").GetAmount();
    // The player neither buys nor fights here. All growth comes from the number of beaten bosses
    // that GoTo sets.
    EXPECT_GE(power, last + 10);
    last = power;
  }
}

// Also of a road that was left after some bosses, which stays as tough.
TEST(Balance, WhatTheMapRecommendsIsEnoughForTheFightsThereAndGrowsFromLandToLand) {
  Fighter player;
  player.Buy("upgrade_.*|(base|weapon)_.*_step_.*|go_to_base_.");
  const auto recommended = [&](const char* path) {
    // Works for any path, not just for the one on which the player is.
    return player.Configuration->Paths.Get(path).RecommendedPowerScore->GetLong(player.User);
  };
  std::int64_t easier = 0;
  for (const auto& [place, path] :
       {std::pair(Place{1, 1}, "stage_1"), {{2, 1}, "stage_2"}, {{3, 1}, "stage_3"}, {{4, 1}, "stage_4"}}) {
    player.GoTo(place);
    for (int stage = 1; stage <= 4; ++stage) {
      SCOPED_TRACE(fmt::format("{}.{}", place.Location, stage));
      // Also shows that the loop at the end of the last round has really beaten a boss. That loop
      // gives up after 50 tries, so that a boss who can't be beaten fails the test instead of
      // blocking it.
      ASSERT_EQ(player.User.GetCurrentPath().Stage.Value(), stage);
      std::int64_t strongest = 0;
      player.Walk(53);
      for (int fight = 0; fight < 100; ++fight) {
        player.FightOn("zombie", [&](const NpcCombatReward::Result& met) {
          strongest = std::max(strongest, met.NPCs.front().Npc.Power->GetLong(player.User));
        });
      }
      // With a strongest enemy of 200, the map may recommend 194 to 230.
      EXPECT_GE(recommended(path), strongest * 97 / 100);
      EXPECT_LE(recommended(path), strongest * 115 / 100);
      EXPECT_GT(recommended(path), easier) << "a player can't choose";
      for (int tries = 0; tries < 50 && player.User.GetCurrentPath().Stage.Value() == stage; ++tries) {
        player.FightOn("boss", [](const auto&) {});
        player.Buy("grab_boss_.*");
      }
    }
    easier = recommended(path);
  }
  const std::int64_t left = recommended("stage_4");
  // This also sets the number of beaten bosses back to 0, which must not change what is
  // recommended for a path that was left.
  player.GoTo({1, 1});
  EXPECT_EQ(recommended("stage_4"), left);
}

// But bosses don't grow while a player buys, and keep to what the map recommends.
TEST(Balance, WhoeverIsFarAheadOfTheRoadStillHasAFight) {
  Fighter player;
  player.Buy("upgrade_[a-z]+_([0-9]|1[01])|base_1_.*|weapon_nailgun_.*");
  const auto recommended = [&](const char* path) {
    return player.Configuration->Paths.Get(path).RecommendedPowerScore->GetLong(player.User);
  };
  // Returns the average share of health that a boss fight costs: losing 40 of 100 each time gives
  // 0.4. The fights take place on the current path, so `path` must name that one. The boss is only
  // grabbed after all 100, so each call moves the player on by one stage.
  const auto healthLost = [&](const char* path) {
    constexpr int Fights = 100;
    double lost = 0;
    for (int fight = 0; fight < Fights; ++fight) {
      player.FightOn("boss", [&](const NpcCombatReward::Result& met) {
        EXPECT_EQ(met.NPCs.front().Npc.Power->GetLong(player.User), recommended(path));
        lost += static_cast<double>(met.CombatResult.AllyCharacterResults[0].LostHealth) /
                static_cast<double>(player.User.GetStat("health").GetAmount()) / Fights;
      });
    }
    player.Buy("grab_boss_.*");
    return lost;
  };
  // Only beats the first boss. The next call measures the second, and these two victories are what
  // opens the next land.
  healthLost("stage_1");
  const double lost = healthLost("stage_1");
  EXPECT_THAT(lost, testing::AllOf(testing::Ge(0.33), testing::Le(0.6)));

  const std::int64_t next = recommended("stage_2");
  EXPECT_GT(next, recommended("stage_1"));
  ASSERT_EQ(player.Buy("start_stage_2"), 1);
  EXPECT_GT(player.Buy("go_to_base_2|base_2_1_.*|weapon_crossbow_basic_.*"), 0);
  // The new base and weapon must not raise what the next land asks for, or buying would bring no
  // advantage.
  EXPECT_EQ(recommended("stage_2"), next);
  EXPECT_LT(healthLost("stage_2"), lost * 0.9) << "better gear isn't felt";
  EXPECT_THAT(healthLost("stage_2"), testing::AllOf(testing::Ge(0.33), testing::Le(0.6)));
  EXPECT_LT(recommended("stage_1"), next / 2) << "no land is easy any more";
}

TEST(Balance, EachLandOpensTheNextAfterAsManyBossesAsTheMapTells) {
  Fighter player;
  player.User.GetCounter("pvp_attack_multiplier").SetAmount(100);
  // The numbers have to match the steps in Place::Before: 2 - 0, 4 - 2 and 8 - 4.
  for (const auto& [next, bosses] : {std::pair("start_stage_2", 2), {"start_stage_3", 2}, {"start_stage_4", 4}}) {
    SCOPED_TRACE(next);
    for (int beaten = 0; beaten < bosses; ++beaten) {
      // Buy tries the action, and 0 means that it was refused. After the loop, the same call must
      // succeed and takes the player to the next land.
      ASSERT_EQ(player.Buy(next), 0) << "after " << beaten;
      player.FightOn("boss", [](const auto& fight) { ASSERT_TRUE(fight.CombatResult.AlliesSurvived()); });
      ASSERT_EQ(player.Buy("grab_boss_.*"), 1);
    }
    ASSERT_EQ(player.Buy(next), 1);
  }
}

// In the order in which players buy. Whoever is stopped by a boss wins more often there with the next thing.
TEST(Balance, EachSetStageAndWeaponIsFeltInTheNextFight) {
  Fighter player;
  Place place{1, 1};
  player.GoTo(place);
  // Each pattern comes with the exact number of purchases that it must make. Together they are the
  // 217 of the first test, so nothing for sale is left out.
  for (const auto& [ids, upgrades] : std::initializer_list<std::pair<const char*, int>>{
           {"upgrade_[a-z]+_[0-2]", 15},
           {"base_1_1_.*", 15},
           {"weapon_nailgun_basic_.*", 5},
           {"upgrade_[a-z]+_[3-6]", 20},
           {"base_1_2_.*", 15},
           {"weapon_nailgun_upgrade_.*", 5},
           {"base_1_3_.*", 15},
           {"upgrade_[a-z]+_([7-9]|1[01])", 25},
           {"go_to_base_2|base_2_1_.*", 16},
           {"weapon_crossbow_basic_.*", 5},
           {"base_2_2_.*", 15},
           {"go_to_base_3|base_3_1_.*", 16},
           {"weapon_zapper_basic_.*", 5},
           {"base_3_2_.*", 15},
           {"upgrade_[a-z]+_1[2-7]", 30},
       }) {
    SCOPED_TRACE(ids);
    double before = 0;
    // Moves on until bosses win at least every fifth fight, so that there is room for improvement.
    // `before` then holds the result at the place where the player stays. From {1, 2}, the next
    // place is {2, 1}, as the second boss opens the second land.
    while ((before = player.FightBosses().Percent()) > 80 && place.Bosses() < Toughest.Bosses()) {
      place = Place::After(place.Bosses() + 1);
      player.GoTo(place);
    }
    const double zombies = player.FightZombies().Percent();
    ASSERT_EQ(player.Buy(ids), upgrades);
    // A boss may still be out of reach.
    const double more = player.FightBosses().Percent() - before,
                 moreZombies = player.FightZombies().Percent() - zombies;
    // A gain of 4 points against either kind of enemy is enough.
    EXPECT_GE(std::max(more, moreZombies), 4);
  }
}

}  // namespace
}  // namespace Zendrik::LocalGame
