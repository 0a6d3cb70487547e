#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatProcessor.h"
#include "Orvane.Local.Shared/Combats/Npc.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Lets the player fight against a group of enemies on the board, and gives the player the rewards for the fight.
struct NpcCombatReward : Reward {
  struct Enemy {
    NPC Npc;
    AmountPointer Distance;     // how far away from the player it appears
    RewardPointer DeathReward;  // for killing this enemy, even if the player loses the fight afterwards
    AmountPointer SpawnTick;    // when it appears, in ticks of 1/50 s
    bool IsBoss = false;        // only changes how the client shows it

    CharacterPlacement CreateCharacterPlacement(IUser& user) const;
    static void DeclareFields(Fields<Enemy> fields);
  };

  struct Result : ListAwardResult {
    explicit Result(const std::vector<Enemy>& npcs) : NPCs(npcs) {}

    const std::vector<Enemy>& NPCs;
    Shared::CombatConfiguration CombatConfiguration{};
    Shared::CombatResult CombatResult;

    // Returns what the player has got for killing each enemy, in the order of NPCs. For an enemy who has survived, this
    // is an empty result. If the player has lost, the result of FailReward comes last.
    const std::vector<AwardResult>& DeathRewardResults() const { return Results; }
  };

  std::string CombatRewardId;
  std::vector<Enemy> Enemies;
  RewardPointer FailReward;
  std::string Random;

  // The same as Award, for callers who need the type of the result.
  std::unique_ptr<const Result> AwardExplicit(IUser& user) const;
  AwardResult Award(IUser& user) const override { return AwardExplicit(user); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  // Visits the DeathReward of each enemy, but not FailReward.
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<NpcCombatReward> fields);
};

}  // namespace Zendrik::Shared
