#include "Orvane.Local.Shared/Paths/Forks.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The counter says which way the player goes next. At a fork, it is -1 until they have chosen a branch, and then holds
// its index. On all other tiles, it is 0, because there is only one way.
RequirementResult HasPathDirectionRequirement::Check(IUser& user) const {
  ICounterData& counter = user.GetCounter(Direction);
  const std::int64_t direction = counter.Amount();
  const PathGraphData& graph = user.CurrentPath().GraphData;
  const TileNodeData* const tile = graph.Tiles.TryGetValue(graph.CurrentTileId());
  const bool leadsToTile = tile && direction >= 0 && direction < tile->Children.Count();
  if (leadsToTile) return {};
  return std::make_unique<CheckLeft>(counter.Description);  // says why it isn't met
}

void HasPathDirectionRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter(Direction));
}

void HasPathDirectionRequirement::DeclareFields(Fields<HasPathDirectionRequirement> fields) {
  fields("direction", &HasPathDirectionRequirement::Direction);
}

// The player chooses a branch of the fork on which they are. This sets the direction of their next step, and awards
// what the branch gives at its start. If they aren't on a fork, it only sets the direction.
AwardResult StartForkVariantReward::Award(IUser& user) const {
  auto result = std::make_unique<Result>();
  const TileDescription* const tile = user.CurrentPath().GraphData.CurrentTile();
  const ForkTileDescription* const fork = tile ? tile->AsFork() : nullptr;
  if (fork) {
    result->ForkVariants = &fork->Variants;
    result->SelectedForkVariant = &fork->GetVariant(ForkVariantIndex);  // throws an error if there is no such branch
  }
  user.GetCounter("path_direction").SetAmount(ForkVariantIndex);
  if (!fork) return result;

  const Nesting nesting(*fork);  // throws an error if the rewards of forks lead to each other in a circle
  result->Award = result->SelectedForkVariant->StartReward->Award(user);
  return result;
}

void StartForkVariantReward::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter("path_direction"));
}

void StartForkVariantReward::DeclareFields(Fields<StartForkVariantReward> fields) {
  fields("fork_variant_index", &StartForkVariantReward::ForkVariantIndex, 0);
}

AwardResult EndForkVariantReward::Award(IUser& user) const {
  const TileNodeData& tile = user.CurrentPath().GraphData.Tiles[user.GetCurrentTileId()];
  const Reward* const reward = tile.GetEndForkVariantReward();
  if (!reward) return Reward::Empty()->Award(user);  // no branch of a fork ends here

  const Nesting nesting(*tile.EndOfFork.Value());  // throws an error if rewards lead to each other in a circle
  return reward->Award(user);
}

}  // namespace Zendrik::Shared
