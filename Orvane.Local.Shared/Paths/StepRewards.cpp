#include "Orvane.Local.Shared/Paths/StepRewards.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// At a fork, the counter Direction holds the index of the branch that the player takes.
AwardResult MakeStepReward::Award(IUser& user) const {
  const auto direction = static_cast<std::int32_t>(user.GetCounter(Direction).Amount());
  PathGraphData& graph = user.CurrentPath().GraphData;
  const TileNodeData* const node = graph.Tiles.TryGetValue(graph.CurrentTileId());
  if (!node) throw Framework::KeyNotFoundError(fmt::format("Can't fount tile with id {}", graph.CurrentTileId()));
  if (direction < 0 || direction >= node->Children.Count()) {
    throw Framework::ArgumentRangeError(
        fmt::format("direction value is out of range : {}, available values: {}", direction, node->Children.Count()));
  }

  graph.SetCurrentTile(node->Children[direction].Value());
  user.GetCounter("tile_index").Add(1);  // counts all steps
  return std::make_unique<Result>(graph.CurrentTileId());
}

void MakeStepReward::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter(Direction));
}

void MakeStepReward::DeclareFields(Fields<MakeStepReward> fields) {
  fields("direction", &MakeStepReward::Direction);
}

AwardResult TilePassReward::Award(IUser& user) const {
  const TileDescription& tile = user.GetCurrentTile();
  const Nesting nesting(tile);  // throws an error if the rewards of tiles lead to each other in a circle
  return std::make_unique<Result>(tile.PassReward->Award(user));
}

// Awarded when the player stops on a tile, and doesn't only pass it.
AwardResult TileStandReward::Award(IUser& user) const {
  const TileDescription& tile = user.GetCurrentTile();
  const Nesting nesting(tile);  // throws an error if the rewards of tiles lead to each other in a circle
  const std::int64_t bet = user.GetCounter("roll_rate").Amount();
  user.CurrentPath().StageStatisticsData.TrackStand(bet);
  return std::make_unique<Result>(tile, tile.StandReward->Award(user));
}

}  // namespace Zendrik::Shared
