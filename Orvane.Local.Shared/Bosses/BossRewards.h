#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Lets the player fight a boss. If the player has lost to a boss before, the same one comes again. Otherwise one of
// Bosses is drawn at random from those whose requirement is met, or from all of them if no requirement is met. If no
// boss can be drawn, this throws an InvalidOperationError and changes nothing.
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
  std::vector<BossData*> ListedBosses(IUser& user) const;
  BossData& ChooseBoss(IUser& user) const;
};

// Ends the meeting with a boss, when the player has got the reward.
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
