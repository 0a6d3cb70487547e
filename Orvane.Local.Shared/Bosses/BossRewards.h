#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Fights the boss that beat the player last time, or else one drawn from its list: among those whose requirement is
// met, if there are any. With nothing to draw it throws an InvalidOperationError, and has changed nothing.
struct RandomBossReward : Reward {
  struct Result : NestedAwardResult {
    Result(AwardResult fight, const Shared::BossDescription& boss)
        : NestedAwardResult(std::move(fight)), BossDescription(boss) {}
    const IAwardResult& FightAwardResult() const { return *InnerAwardResult; }
    const Shared::BossDescription& BossDescription;
  };

  std::string Random;
  std::vector<std::string> Bosses;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RandomBossReward> fields);

 private:
  // In the order of the configuration.
  std::vector<BossData*> ListedBosses(IUser& user) const;
  BossData& ChooseBoss(IUser& user) const;
};

// Ends the meeting with a boss.
struct CompleteBossReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::string bossId) : BossId(std::move(bossId)) {}
    std::string BossId;
  };

  std::string BossId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CompleteBossReward> fields);
};

}  // namespace Zendrik::Shared
