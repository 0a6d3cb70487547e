/*
 * Turns a group of enemies into a fight, calculates it and pays for the outcome. AwardExplicit
 * first has PrepareCombat read the player's state and put both teams together, then gets the whole
 * fight calculated, and only then hands out rewards, so that these can't change the fight they
 * come from. Enemies, their placements and their results share one order, which ties them together
 * by index.
 */
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"

#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

CombatConfiguration PrepareCombat(IUser& user, const NpcCombatReward& reward) {
  CombatConfiguration combat{};
  combat.CombatRewardId = reward.CombatRewardId;

  const auto player = std::make_shared<CombatCharacterData>();
  player->SetPveData(user);
  // The team shares this object with the local pointer, so the multipliers applied at the end
  // still reach the fight.
  combat.AllyTeam.push_back({.CharacterData = player});  // at position 0

  std::int64_t powerOfEnemies = 0;
  for (const NpcCombatReward::Enemy& enemy : reward.Enemies) {
    combat.EnemyTeam.push_back(enemy.CreateCharacterPlacement(user));
    powerOfEnemies += enemy.Npc.Power->GetLong(user);
  }

  // A player with more power than the enemies have on average gets a bonus.
  const PowerConverterDescription& converter = user.Metadata().PowerConverters.Get("pve_player");
  const std::int64_t playerPower = user.GetStat("power").GetAmount();
  // Enemies with a power of 90 and 111 have 100 on average, so a player with 132 leads by 32.
  // Convert makes 32^0.8 = 16 of that, and with a damage coefficient of 10 a bonus of 1.6 before
  // the cap.
  const std::int64_t averagePower = Divide(powerOfEnemies, std::ssize(reward.Enemies));
  const auto [damageBonus, defenceBonus] = converter.Convert(playerPower, averagePower);
  player->ApplyMultipliers(damageBonus, defenceBonus);

  combat.Random = &user.GetRandom(reward.Random);
  return combat;
}

}  // namespace

CharacterPlacement NpcCombatReward::Enemy::CreateCharacterPlacement(IUser& user) const {
  CharacterPlacement placement{CombatCharacterData::ByNpc(Npc, user)};
  // The player stands at position 0, so the distance is also the position.
  placement.Position = Distance->GetLong(user);
  placement.SpawnTick = SpawnTick->GetLong(user);
  return placement;
}

void NpcCombatReward::Enemy::DeclareFields(Fields<Enemy> fields) {
  fields("npc", &Enemy::Npc);
  fields("distance", &Enemy::Distance);
  // The last three fields may be left out. Such an enemy brings nothing when it dies, appears at
  // tick 0 and is no boss.
  fields("death_reward", &Enemy::DeathReward, Reward::Empty());
  fields("spawn_tick", &Enemy::SpawnTick, AmountPointer(0));
  fields("is_boss", &Enemy::IsBoss, false);
}

std::unique_ptr<const NpcCombatReward::Result> NpcCombatReward::AwardExplicit(IUser& user) const {
  // The result only refers to the list of enemies, so this reward must outlive it.
  auto result = std::make_unique<Result>(Enemies);
  result->CombatConfiguration = PrepareCombat(user, *this);
  result->CombatResult = CombatProcessor::Calculate(result->CombatConfiguration);

  // Each enemy that was killed brings its reward, even if the player has lost the fight.
  for (std::size_t i = 0; i < Enemies.size(); ++i) {
    const CharacterResult& enemy = result->CombatResult.EnemyCharacterResults[i];
    // A survivor gets an empty result instead of none, so that the indices still match those of
    // Enemies.
    const RewardPointer& loot = enemy.IsDied() ? Enemies[i].DeathReward : Reward::Empty();
    result->Results.push_back(loot->Award(user));
    // Includes what the last hit did beyond the enemy's health: a hit of 200 on 150 health counts
    // as 200.
    user.CurrentPath().StageStatisticsData.TrackDamage(enemy.LostHealth);
  }
  if (!result->CombatResult.AlliesSurvived()) result->Results.push_back(FailReward->Award(user));
  return result;
}

// Lists everything in the player's state on which the course and the rewards of the fight depend.
void NpcCombatReward::CollectInfluences(IUser& user, Influences& influences) const {
  for (const char* counter : {"damage_reduction_percentage", "weapon_cooldown", "weapon_attack_duration",
                              "weapon_range", "damage_spread_percent"}) {
    influences.push_back(&user.GetCounter(counter));
  }
  for (const char* stat : {"damage", "health"}) influences.push_back(&user.GetStat(stat));
  for (const Enemy& enemy : Enemies) {
    const NPC& npc = enemy.Npc;
    // An amount may itself be calculated from the player's state, so each one adds its own
    // influences.
    for (const AmountPointer* amount : {&npc.Health, &npc.HealthMax, &npc.DamageReductionPercent, &npc.MoveSpeed,
                                        &npc.Weapon.Cooldown, &npc.Weapon.AttackDuration, &npc.Weapon.Damage,
                                        &npc.Weapon.Range, &npc.DamageSpreadPercent, &npc.Power, &enemy.Distance}) {
      (*amount)->CollectInfluences(user, influences);
    }
    enemy.DeathReward->CollectInfluences(user, influences);
    enemy.SpawnTick->CollectInfluences(user, influences);
  }
}

void NpcCombatReward::ForEachChild(FunctionRef<void(const Reward&)> visit) const {
  for (const Enemy& enemy : Enemies) visit(*enemy.DeathReward);
}

void NpcCombatReward::DeclareFields(Fields<NpcCombatReward> fields) {
  fields("combat_reward_id", &NpcCombatReward::CombatRewardId);
  fields("npcs", &NpcCombatReward::Enemies);
  fields("fail_reward", &NpcCombatReward::FailReward);
  fields("random", &NpcCombatReward::Random);
}

}  // namespace Zendrik::Shared
