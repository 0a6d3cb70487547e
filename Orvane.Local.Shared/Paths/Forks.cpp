#include "Orvane.Local.Shared/Paths/Forks.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult HasPathDirectionRequirement::Check(IUser& user) const {
  ICounterData& counter = user.GetCounter(Direction);
  const std::int64_t direction = counter.Amount();
  const PathGraphData& graph = user.CurrentPath().GraphData;
  const TileNodeData* node = graph.Tiles.TryGetValue(graph.CurrentTileId());
  if (direction >= 0 && node && direction < node->Children.Count()) return {};
  return std::make_unique<CheckLeft>(counter.Description);
}

void HasPathDirectionRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter(Direction));
}

void HasPathDirectionRequirement::DeclareFields(Fields<HasPathDirectionRequirement> fields) {
  fields("direction", &HasPathDirectionRequirement::Direction);
}

AwardResult StartForkVariantReward::Award(IUser& user) const {
  auto result = std::make_unique<Result>();
  const TileDescription* tile = user.CurrentPath().GraphData.CurrentTile();
  const ForkTileDescription* fork = tile ? tile->AsFork() : nullptr;
  if (fork) {
    result->ForkVariants = &fork->Variants;
    result->SelectedForkVariant = &fork->GetVariant(ForkVariantIndex);
  }
  user.GetCounter("path_direction").SetAmount(ForkVariantIndex);
  if (fork) {
    const Nesting nesting(*fork);
    result->Award = result->SelectedForkVariant->StartReward->Award(user);
  }
  return result;
}

void StartForkVariantReward::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter("path_direction"));
}

void StartForkVariantReward::DeclareFields(Fields<StartForkVariantReward> fields) {
  fields("fork_variant_index", &StartForkVariantReward::ForkVariantIndex, 0);
}

AwardResult EndForkVariantReward::Award(IUser& user) const {
  const TileNodeData& node = user.CurrentPath().GraphData.Tiles[user.GetCurrentTileId()];
  const Reward* reward = node.GetEndForkVariantReward();
  if (!reward) return Reward::Empty()->Award(user);
  const Nesting nesting(*node.EndOfFork.Value());
  return reward->Award(user);
}

}  // namespace Zendrik::Shared
