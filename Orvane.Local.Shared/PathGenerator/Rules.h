#pragma once

#include <string>

#include "Orvane.Local.Shared/PathGenerator/Frequencies.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/PathGenerator/TileProviders.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Lays its provider's tile while its requirement is met, and awards a reward at each moment of a sweep.
struct BaseRule : IRule {
  std::string Name;
  TileProviderPointer TileProvider;
  RequirementPointer ApplyRequirement;
  RewardPointer BeforeReward;
  RewardPointer AfterReward;
  RewardPointer SkipReward;
  RewardPointer ApplyAction;

  void Before(IUser& user, Blackboard& blackboard) const final;
  const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const final;
  void Skip(IUser& user, Blackboard& blackboard, bool forced) const final;
  void After(IUser& user, Blackboard& blackboard) const final;
  static void DeclareFields(Fields<BaseRule> fields);

 protected:
  // Each comes before the reward of its moment.
  virtual const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const;
  virtual void SkipInternal(Blackboard&, bool /*forced*/) const {}
  virtual void AfterInternal(Blackboard&) const {}
};

struct CustomRule : BaseRule {};

// Goes round the list of its provider, which is an IndexTileProvider.
struct CycleTilesRule : BaseRule {
 private:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
  void SkipInternal(Blackboard& blackboard, bool forced) const override;
};

// Is due once a counter of the sweeps since its last tile has reached the frequency, and stays due until it yields.
struct EveryXTileRule : BaseRule {
  FrequencyPointer Frequency;
  std::string FrequencyBlackboardKey;

  static void DeclareFields(Fields<EveryXTileRule> fields);

 protected:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
  void AfterInternal(Blackboard& blackboard) const override;
};

// The same, but only where a chunk begins.
struct ForkTileRule : EveryXTileRule {
  // Of a bool counter, which the generation keeps up to date in the path's own blackboard.
  static constexpr std::string_view ChunkCompletedKey = "chunk_completed";

 private:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
};

// Switches a rule off once the count of its tiles is above the limit, so after one more than the limit.
struct LimitedTilesRuleWrapper : IRule {
  RulePointer SourceRule;
  std::string CounterName;
  int TilesLimit = 0;
  RequirementPointer ReachedRequirement;  // switches it off whatever the count

  bool IsLimitReached(IUser& user, Blackboard& blackboard) const;

  void Before(IUser& user, Blackboard& blackboard) const override;
  const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const override;
  void Skip(IUser& user, Blackboard& blackboard, bool forced) const override;
  void After(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<LimitedTilesRuleWrapper> fields);
};

}  // namespace Zendrik::Shared
