#pragma once

#include <string>

#include "Orvane.Local.Shared/PathGenerator/Frequencies.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/PathGenerator/TileProviders.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base of most rules. If ApplyRequirement is met, the rule chooses the tile that TileProvider returns. Each of the
// functions Before, TryGetTile, Skip and After also awards one of the rewards below.
struct BaseRule : IRule {
  std::string Name;
  TileProviderPointer TileProvider;
  RequirementPointer ApplyRequirement;
  RewardPointer BeforeReward;
  RewardPointer AfterReward;
  RewardPointer SkipReward;
  RewardPointer ApplyAction;  // awarded when this rule has chosen the tile

  void Before(IUser& user, Blackboard& blackboard) const final;
  const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const final;
  void Skip(IUser& user, Blackboard& blackboard, bool forced) const final;
  void After(IUser& user, Blackboard& blackboard) const final;
  static void DeclareFields(Fields<BaseRule> fields);

 protected:
  // The functions above call these, in which derived rules do their own work.
  virtual const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const;
  virtual void SkipInternal(Blackboard&, bool /*forced*/) const {}
  virtual void AfterInternal(Blackboard&) const {}
};

// Chooses a tile whenever its requirement is met.
struct CustomRule : BaseRule {};

// Takes the tiles of a list in turn. Its provider must be an IndexTileProvider, which has the list.
struct CycleTilesRule : BaseRule {
 private:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
  void SkipInternal(Blackboard& blackboard, bool forced) const override;
};

// Chooses every X-th tile: with a Frequency of 54, every 54th one. If the requirement isn't met at that time, the rule
// tries again with each further tile.
struct EveryXTileRule : BaseRule {
  FrequencyPointer Frequency;
  std::string FrequencyBlackboardKey;  // the key of the counter for the tiles since its last one

  static void DeclareFields(Fields<EveryXTileRule> fields);

 protected:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
  void AfterInternal(Blackboard& blackboard) const override;
};

// Chooses where the path has a fork: at every X-th tile, like EveryXTileRule. But a fork can only be the first tile of
// a chunk, a group of mostly six tiles. So this rule may have to wait for the next chunk.
struct ForkTileRule : EveryXTileRule {
  // GenerateTilesReward sets this counter on the path's blackboard to 1 whenever the next tile is the first of a chunk.
  static constexpr std::string_view ChunkCompletedKey = "chunk_completed";

 private:
  const TileDescription* TryGetTileInternal(IUser& user, Blackboard& blackboard) const override;
};

// With a TilesLimit of 3, SourceRule can choose 4 tiles: it is switched off only when the count is above the limit.
struct LimitedTilesRuleWrapper : IRule {
  RulePointer SourceRule;
  std::string CounterName;  // the key of the counter for these tiles on the blackboard
  int TilesLimit = 0;
  RequirementPointer ReachedRequirement;  // while this is met, the rule is also switched off

  bool IsLimitReached(IUser& user, Blackboard& blackboard) const;

  void Before(IUser& user, Blackboard& blackboard) const override;
  const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const override;
  void Skip(IUser& user, Blackboard& blackboard, bool forced) const override;
  void After(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<LimitedTilesRuleWrapper> fields);
};

}  // namespace Zendrik::Shared
