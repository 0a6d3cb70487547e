// Combats tick by tick, and the fights made of them: zombies, bosses, other players.
#include <gmock/gmock.h>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Pvp/IncreasePvpCounterReward.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::Shared {
namespace {

using testing::HasSubstr;

// With a cycle of 50 ticks a hit does the weapon's damage.
struct Fighter {
  // Duration and Cooldown make up the 50 ticks. A shorter cycle makes the hit weaker: 50 damage
  // with 3 + 4 ticks gives 50 * 7 / 50 = 7.
  std::int64_t Health = 10, Damage = 10, Duration = 3, Cooldown = 47, Range = 0, Speed = 0, Reduction = 0, Spread = 0;
  std::int64_t Position = 0, SpawnTick = 0;
  PreparationType Preparation = PreparationType::None;

  void Fill(CombatCharacterData& data) const {
    data.Health.SetValue(Health), data.HealthMax.SetValue(Health), data.MoveSpeed.SetValue(Speed);
    data.DamageReductionPercent.SetValue(Reduction), data.DamageSpreadPercent.SetValue(Spread);
    data.Weapon.Damage.SetValue(Damage), data.Weapon.Range.SetValue(Range);
    data.Weapon.AttackDuration.SetValue(Duration), data.Weapon.Cooldown.SetValue(Cooldown);
    data.SetPreparationType(Preparation);
  }
};

// Each call starts the random stream anew, so the same fighters get the same draws and a fight can
// be repeated.
CombatResult Fight(const std::vector<Fighter>& allies, const std::vector<Fighter>& enemies) {
  RandomData random("test");
  const auto place = [](const std::vector<Fighter>& team) {
    std::vector<CharacterPlacement> placements;
    for (const Fighter& fighter : team) {
      const auto data = std::make_shared<CombatCharacterData>();
      fighter.Fill(*data);
      placements.push_back({data, fighter.Position, fighter.SpawnTick});
    }
    return placements;
  };
  return CombatProcessor::Calculate({"test", place(allies), place(enemies), &random});
}

// "Spawn 0, Attack 1 0 | ...": each event with the values of its fields, a bar between fighters.
std::string Timeline(const std::vector<CharacterResult>& team) {
  std::string text;
  for (const CharacterResult& fighter : team) {
    // A fighter's first event gets the bar, unless nothing has been written yet, and the following
    // ones get a comma. A fighter without events leaves no trace, not even a bar.
    const char* before = text.empty() ? "" : " | ";
    for (const CombatEvent& event : fighter.Events) {
      const std::string printed = event.ToString();
      text += std::exchange(before, ", ") + printed.substr(0, printed.find(' '));
      // Each value follows "= ", and stoll stops where the number ends. So "Attack { Tick = 12,
      // TargetIndex = 0 }" becomes "Attack 12 0".
      for (std::size_t at = 0; (at = printed.find("= ", at)) != printed.npos; at += 2) {
        text += " " + std::to_string(std::stoll(printed.substr(at + 2)));
      }
    }
  }
  return text;
}

// In the first case the hit lands 3 ticks after the attack has started, which is the attack's
// duration, and the next attack starts a full cycle of 7 ticks after the last one. Death follows
// in the tick after the fatal hit, so two fighters who both hit in tick 4 both die in tick 5.
TEST(Combat, RunsTickByTick) {
  // Not even an enemy at distance 0 is within a range of -1, and without speed the dummy can't
  // move, so it never attacks.
  const Fighter dummy{.Range = -1};
  const struct {
    const char* What;
    std::vector<Fighter> Allies, Enemies;
    const char *AllyEvents, *EnemyEvents;
  } cases[] = {
      {"preparing, then two cycles",
       {{.Damage = 50, .Cooldown = 4, .Preparation = PreparationType::PrepareWeapon}},
       {dummy},
       "Spawn 0, PrepareWeapon 1, Attack 7 0, DealDamage 10 0 10 3, Attack 14 0, DealDamage 17 0 3 0",
       "Spawn 0, Died 18 0"},
      {"the dead strike in their last tick",
       {{}},
       {{}},
       "Spawn 0, Attack 1 0, DealDamage 4 0 10 0, Died 5 0",
       "Spawn 0, Attack 1 0, DealDamage 4 0 10 0, Died 5 0"},
      {"walking to the edge of the range; the second finds its target dead",
       {dummy},
       {{.Range = 5, .Speed = 10, .Position = 30}, {.Range = 1, .Speed = 4, .Position = -12}},
       "Spawn 0, Died 8 0",
       "Spawn 0, Move 1 5 3, Attack 4 0, DealDamage 7 0 10 0 | Spawn 0, Move 1 -1 3, Attack 4 0"},
      {"nobody keeps the other side waiting",
       {{.Damage = 100, .Cooldown = 2}},
       {{.Range = -1, .SpawnTick = 100}, {.Range = -1, .SpawnTick = 200}},
       "Spawn 0, Attack 3 0, DealDamage 6 0 10 0, Attack 8 1, DealDamage 11 1 10 0",
       "Spawn 2, Died 7 0 | Spawn 7, Died 12 0"},
      // The stream draws 0.146 and 0.638: 36 % more, then 13 % less.
      {"spread and reduction",
       {{.Damage = 1000, .Spread = 50}},
       {{.Health = 1500, .Range = -1, .Reduction = 25}},
       "Spawn 0, Attack 1 0, DealDamage 4 0 1500 480, Attack 51 0, DealDamage 54 0 480 0",
       "Spawn 0, Died 55 0"},
      {"dead from the start", {{}}, {{.Health = 0, .SpawnTick = 2}}, "Spawn 0", "Died 1 0"},
      {"no enemies", {{}}, {}, "", ""},
  };
  // In the walking case, the way from 30 to the edge of the range at 5 takes 3 ticks at a speed of
  // 10, with a shorter last step. The way from -12 to -1 takes 3 ticks at a speed of 4. Both hits
  // are due in tick 7, but only the first still finds its target alive. In the waiting case,
  // enemies due at ticks 100 and 200 appear at 2 and 7, since their team has nobody else on the
  // field.
  for (const auto& test : cases) {
    const CombatResult result = Fight(test.Allies, test.Enemies);
    EXPECT_EQ(Timeline(result.AllyCharacterResults), test.AllyEvents) << test.What;
    EXPECT_EQ(Timeline(result.EnemyCharacterResults), test.EnemyEvents) << test.What;
  }
  // The hits do 1000 * 1.36 * 0.75 = 1020 and 1000 * 0.87 * 0.75 = 652.5, cut to 652. LostHealth
  // keeps what goes beyond the 1500 health.
  const CombatResult overkill = Fight(cases[4].Allies, cases[4].Enemies);
  EXPECT_EQ(overkill.EnemyCharacterResults[0].LostHealth, 1020 + 652);
  EXPECT_FALSE(Fight({{}}, {{}}).AlliesSurvived());
  // With neither range nor speed, nobody can bridge the distance of 1, so the fight runs into
  // MaxTicks.
  EXPECT_EQ(ErrorOf([] { Fight({{}}, {{.Position = 1}}); }), "Nobody has won combat 'test' after 200000 ticks");
}

// A player with a small configuration of its own. The entries under "define" are templates, which
// "$name" fills in with values in the order of the parameters. Cooldown and attack duration add up
// to 50 ticks for the player (45 + 5) and for the enemies (40 + 10), so a hit does the plain
// damage before bonuses and reductions. The enemies stand at distance 0, so nobody has to walk.
struct FightingPlayer : TestPlayer {
  static std::string Json() {
    return Serialization::JoinSources({{"fights", R"json({
  "define": {
    "counter(value)": {"default": {"default_value": "<value>"}},
    "enemy(health, damage, power, supply)": {
      "npc": ["zombie", "<health>", "<health>", 0, 0, [40, 10, "<damage>", 0], 0, "<power>"], "distance": 0,
      "death_reward": {"counter": ["supply", "<supply>"]}},
    "fight(enemies)": ["fight", "<enemies>", {"counter": ["lost", 1]}, "combat"],
    "boss(requirement, weight)": ["<requirement>", "<weight>", "", {"$fight": [[{"$enemy": [150, "boss_damage", 132, 0]}]]}],
    "prize(id, count, supply)": ["<id>", "<count>", 0, {"counter": ["supply", {"mul": ["<supply>", "pvp_reward_mult"]}]}]
  },
  "randoms": {"combat": {}, "bosses": {}, "pvp_combat": {}, "airdrop_reward": {}, "pvp_cycle": {}},
  "counters": {
    "supply": "default", "lost": "default", "ended": "default", "boss_damage": "default", "pvp_reward_mult": "double",
    "damage_reduction_percentage": "default", "damage_spread_percent": "default", "weapon_range": "default",
    "weapon_cooldown": {"$counter": [45]}, "weapon_attack_duration": {"$counter": [5]},
    "pvp_attack_multiplier": {"$counter": [1]},
    "pvp_cycle_current_tile": "default", "pvp_cycle_length": {"$counter": [10]}, "pvp_at_tile": "default"
  },
  "stats": {"health": [100], "damage": [100], "power": [132]},
  "power_converters": {"pve_player": [10, 1, 1, 0.125], "pve_enemies": [100, 2, 100, 0.375], "pvp": [100, 1],
                       "broken": [1, 1, 1, -1]},
  "bosses": {"locked": {"$boss": ["false", 100]}, "open": {"$boss": ["true", 1]}, "light": {"$boss": ["true", 0]}},
  "actions": {
    "won": {"reward": {"npc_combat": {"$fight": [[{"$enemy": [150, 0, 90, 1]}, {"$enemy": [150, 50, 111, 10]}]]}}},
    "lost": {"reward": {"npc_combat": {"$fight": [[{"$enemy": [50, 0, 100, 1]}, {"$enemy": [50, 40, 164, 10]}]]}}}
  },
  "pvp_combats": {"default": ["true", "bag", 0, 30, 0]},
  "airdrop_rewards": {"bag": [[{"$prize": ["small", 2, 2]}, {"$prize": ["big", 1, 200]}],
                              {"counter": ["lost", 1]}, {"counter": ["ended", 1]}, 1, 0.5]},
  "heists": {"bank": {
    "clicks": 3, "random": "combat", "probability": {"div": ["supply", 100]}, "action": ""}}
})json"}});
  }
  FightingPlayer() : TestPlayer(Json()) {}
};

TEST(Combat, GivesOnlyTheStrongerSideABonus) {
  FightingPlayer player;
  const auto& converters = player.Configuration.PowerConverters;
  // A lead of 1 stays 1 under the exponent, and 1 * 10 / 100 = 0.1 is below the cap of 1.
  EXPECT_NEAR(converters.Get("pve_player").Convert(101, 100).Damage, 0.1, 1e-12);
  // The negative cap goes unnoticed while the enemy is stronger, because Convert returns before it
  // looks at the caps. Equal power gets as far as the check.
  EXPECT_NEAR(converters.Get("broken").Convert(99, 100).Damage, 0, 0);
  EXPECT_THAT(ErrorOf([&] { converters.Get("broken").Convert(100, 100); }), HasSubstr("'broken'"));
}

TEST(NpcCombat, PaysForEveryKillAndFailsWhenThePlayerDies) {
  FightingPlayer player;
  // 32 more than the enemies' average power doubles the damage, and takes 12.5, so 12, percent off theirs.
  const IMakeResult won = player.Make("won");
  const auto& first = Cast<const NpcCombatReward::Result>(*won.AsRight().AwardResult);
  // The first enemy does no damage. The second hits once for 50, less 12 percent, and is dead
  // before its next hit.
  EXPECT_EQ(first.CombatResult.AllyCharacterResults[0].LostHealth, 44);
  EXPECT_EQ(first.DeathRewardResults().size(), 2u);
  EXPECT_EQ(player.Counter("supply"), 11);
  // One hit of 200 for each enemy, although they have only 150 health.
  EXPECT_EQ(player.User.CurrentPath().StageStatisticsData.DamageDealt.Value(), 400);

  // The stronger enemy hits three times as hard, behind 37.5, so 38, percent.
  const IMakeResult lost = player.Make("lost");
  const auto& second = Cast<const NpcCombatReward::Result>(*lost.AsRight().AwardResult);
  // A single hit of 40 * 3, which is more than the player's 100 health.
  EXPECT_EQ(second.CombatResult.AllyCharacterResults[0].LostHealth, 120);
  EXPECT_EQ(second.CombatConfiguration.EnemyTeam[1].CharacterData->DamageReductionPercent.Value(), 38);
  // The surviving enemy adds an empty result, and that of the fail reward comes last. Only the
  // first enemy pays its supply of 1.
  EXPECT_EQ(second.DeathRewardResults().size(), 3u);
  EXPECT_EQ(player.Counter("supply"), 12);
  EXPECT_EQ(player.Counter("lost"), 1);
}

TEST(Bosses, OneThatWinsIsFoughtAgain) {
  FightingPlayer player;
  const auto meet = [&](std::string bosses) {
    const AwardResult result = player.Award(R"({"random_boss": ["bosses", [)" + bosses + "]]}");
    const BossData& boss = player.User.GetBoss(Cast<const RandomBossReward::Result>(*result).BossDescription.Id());
    // The state has to be noted before the reward is collected, because that clears Killed and
    // Active, and the reference shows the live values.
    const std::string state = boss.Description.Id() + (boss.Selected.Value() ? " selected" : "") +
                              (boss.Killed.Value() ? " killed" : "") + (boss.Active.Value() ? " active" : "");
    player.Award(R"({"grab_boss_reward": [")" + boss.Description.Id() + R"("]})");
    EXPECT_FALSE(boss.Killed.Value() || boss.Active.Value());
    return state;
  };
  // The player needs two hits for the boss's 150 health, but the boss's first hit of 100 comes in
  // between and is fatal.
  player.SetCounter("boss_damage", 100);
  EXPECT_EQ(meet(R"("locked", "open")"), "open selected active");
  player.SetCounter("boss_damage", 0);
  // Only "locked" is on offer, yet "open" comes back, because it has not been killed so far.
  // Without damage it now loses.
  EXPECT_EQ(meet(R"("locked")"), "open killed active");
  // As the only one on the list, "locked" is drawn even though its requirement is false.
  EXPECT_EQ(meet(R"("locked")"), "locked killed active");

  const Framework::Bytes before = player.Image();
  // A weight of 0 and an id that is not configured leave nothing to draw. The error must leave the
  // player's state as it was.
  EXPECT_EQ(ErrorOf([&] { meet(R"("light", "nobody")"); }), "No boss can be drawn from [light, nobody]");
  EXPECT_EQ(DifferenceOf(before, player.User), "");
}

TEST(Pvp, IsSettledFromTheServersRecord) {
  const auto& decisions = PvpDecisionDescription::Enum();
  const struct {
    const PvpDecisionDescription &Own, &Other;
    int OwnPower;
    const char *Outcome, *OwnEvents;
    int Supply;
  } cases[] = {
      {decisions.Greet, decisions.Greet, 5, "pvp_deal_action", "", 1},
      {decisions.Attack, decisions.Greet, 5, "pvp_win_action",
       "Spawn 0, PrepareWeapon 1, Attack 7 0, DealDamage 10 0 20 10, Attack 57 0, DealDamage 60 0 10 0", 2},
      {decisions.Greet, decisions.Attack, 6, "pvp_win_action", "Spawn 0, Greet 1, Attack 37 0, DealDamage 40 0 20 0",
       2},
      {decisions.Attack, decisions.Attack, 4, "pvp_lose_action",
       "Spawn 0, PrepareWeapon 1, Attack 7 0, DealDamage 10 0 20 10, Died 11 0", 0},
  };
  // At equal power a hit does 10, so 20 health last for two hits. One point more doubles the
  // damage, since 1 * 100 / 100 just reaches the cap of 1. So in the third case the player wins
  // with a single hit in tick 40, although the greeting has delayed it.
  for (const auto& test : cases) {
    FightingPlayer player;
    // The player is the second side of the record, but its events are expected among the allies,
    // so its side has to be found by the public id.
    player.User.PublicId().SetValue(2);
    PvpCombatResultData written, record;
    const auto fill = [](UserPvpResultData& side, int id, int power, const PvpDecisionDescription& decision) {
      side.UserInfo.UserInfo.PublicId.SetValue(id);
      side.UserInfo.Stats.Add().SetData("power", power);
      side.Decision.SetValue(&decision);
      Fighter{.Health = 20, .Range = 60, .Spread = 90}.Fill(side.CharacterData);
      // These values must not show in the fight: it starts with 20 health, not 1, and a hit does
      // 10 at equal power, without the multiplier of 9 or the spread of 90.
      side.CharacterData.Health.SetValue(1);
      side.CharacterData.Weapon.AttackMultiplier.SetValue(9);
    };
    fill(written.FirstUserData, 1, 5, test.Other);
    fill(written.SecondUserData, 2, test.OwnPower, test.Own);
    record.Set(written);

    const PvpCombatProcessor::Outcome outcome = PvpCombatProcessor::CalculateCombat(player.User, record);
    EXPECT_EQ(outcome.PvpResultId, test.Outcome);
    EXPECT_EQ(outcome.Combat ? Timeline(outcome.Combat->AllyCharacterResults) : "", test.OwnEvents);
    // A win brings the small prize of 2, a deal half of it and a defeat nothing.
    EXPECT_EQ(player.Counter("supply"), test.Supply);
    EXPECT_EQ(player.Counter("lost"), test.Supply == 0);
    EXPECT_EQ(player.Counter("ended"), 1);
    EXPECT_EQ(player.User.GetRandom("airdrop_reward").Seed(), 1);
  }
}

TEST(Pvp, TheAirdropGivesWhatItShowsAndEmptiesItsBagBeforeRefilling) {
  FightingPlayer player;
  AirdropData& bag = player.User.PvpData().AirdropRewards[player.Configuration.AirdropRewards.Get("bag")];
  // The bag holds two small prizes of 2 and a big one of 200, so three wins empty it and bring
  // 204. The defeats in between neither pay supply nor use up a prize.
  for (int round = 1; round <= 4; ++round) {
    for (int win = 0; win < 3; ++win) {
      const std::string before = player.User.WriteValue().ToString();
      const std::int64_t expected =
          player.Counter("supply") + (bag.GetNextRewardVariant(player.User).Id == "big" ? 200 : 2);
      // Looking at the next prize must not change the player's state.
      EXPECT_EQ(player.User.WriteValue().ToString(), before);
      bag.AwardWin(player.User);
      EXPECT_EQ(player.Counter("supply"), expected);
      bag.AwardLose(player.User);
    }
    EXPECT_EQ(player.Counter("supply"), 204 * round);
  }
}

TEST(Pvp, EachCycleButTheFirstSchedulesOneEncounter) {
  FightingPlayer player;
  std::vector<int> tiles;
  // A cycle has 10 tiles, and the first one stays without an encounter. In the second, a draw of 1
  // means tile 11. In the third, a draw of 6 would mean tile 26.
  for (int tile = 1; tile <= 30; ++tile) {
    const AwardResult result = player.Award(R"("increase_pvp_counter")");
    if (Cast<const IncreasePvpCounterReward::Result>(*result).IsPvpTriggered) tiles.push_back(tile);
    // Marks the first encounter as played. Until then the one due at tile 26 is held back, so it
    // comes at tile 28.
    if (tile == 27) player.User.PvpData().IsPvpScheduled.SetValue(false);
  }
  // The stream draws tiles 1 and 6; the second encounter waits until the first has been played.
  EXPECT_THAT(tiles, testing::ElementsAre(11, 28));
}

TEST(Heist, IsDevastatingByItsProbability) {
  for (const int percent : {14, 15}) {  // a new stream draws 0.146
    FightingPlayer player;
    // The probability is the supply divided by 100, so 0.14 lies just below the draw and 0.15 just
    // above it.
    player.SetCounter("supply", percent);
    player.Award(R"({"heist": {"counter": "bank"}})");
    EXPECT_EQ(player.User.HeistData().Clicks.Value(), 3);
    EXPECT_EQ(player.User.HeistData().Devastated.Value(), percent == 15);
  }
}

}  // namespace
}  // namespace Zendrik::Shared
