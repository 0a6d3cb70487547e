#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatProcessor.h"
#include "Orvane.Local.Shared/Combats/Npc.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A fight on the board: the player, at position 0, against a group of enemies.
struct NpcCombatReward : Reward {
  struct Enemy {
    NPC Npc;
    AmountPointer Distance;
    RewardPointer DeathReward;  // also in a fight that is lost afterwards
    AmountPointer SpawnTick;
    bool IsBoss = false;  // for the client

    CharacterPlacement CreateCharacterPlacement(IUser& user) const;
    static void DeclareFields(Fields<Enemy> fields);
  };

  struct Result : ListAwardResult {
    explicit Result(const std::vector<Enemy>& npcs) : NPCs(npcs) {}

    const std::vector<Enemy>& NPCs;
    Shared::CombatConfiguration CombatConfiguration{};
    Shared::CombatResult CombatResult;

    // One for each enemy, the empty one for a survivor; after a lost fight, then the fail reward's.
    const std::vector<AwardResult>& DeathRewardResults() const { return Results; }
  };

  std::string CombatRewardId;
  std::vector<Enemy> Enemies;
  RewardPointer FailReward;
  std::string Random;

  std::unique_ptr<const Result> AwardExplicit(IUser& user) const;
  AwardResult Award(IUser& user) const override { return AwardExplicit(user); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  // The death rewards, without the fail reward.
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<NpcCombatReward> fields);
};

}  // namespace Zendrik::Shared
