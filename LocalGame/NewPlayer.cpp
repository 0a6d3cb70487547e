#include "LocalGame/NewPlayer.h"

#include <algorithm>
#include <random>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

void AddWeight(TileWeightsData& weights, const TileDescription& tile) {
  if (!weights.ContainsKey(tile.Id())) weights.Add(tile.Id()).UseInPoolWeight.SetValue(tile.UseInPoolWeight);
}

void AddTileWeights(IUser& user) {
  DiceRollRandomSharedData& dice = user.CurrentPath().DiceRollRandom;
  for (const TileDescription& tile : user.Metadata().Tiles) {
    if (tile.ChunkType == ChunkType::Start) continue;
    AddWeight(dice.TileWeights, tile);

    const auto addSubTiles = [&](const RandomTileWeightReward& draw) {
      if (!dice.SubTileWeights.ContainsKey(tile.Id())) dice.SubTileWeights.Add(tile.Id());
      for (const std::string& id : draw.Tiles) AddWeight(dice.SubTileWeights[tile.Id()], user.Metadata().Tiles.Get(id));
    };
    ForEach<RandomTileWeightReward>(*tile.StandReward, addSubTiles);
    ForEach<RandomTileWeightReward>(*tile.PassReward, addSubTiles);
  }
}

}  // namespace

void SetUpNewPlayer(IUser& user, std::uint64_t seed, std::int64_t now) {
  const Metadata& metadata = user.Metadata();
  user.Time().CurrentTime.SetValue(now);

  std::mt19937_64 seeds(seed);
  for (const auto& [description, random] : user.Randoms()) random.SetSeed(static_cast<std::int64_t>(seeds()));

  user.GetCounter("tutorial_end_ts").SetAmount(std::max<std::int64_t>(now, 1));
  user.GetCounter("first_customization_complete").SetAmount(1);
  user.EquipmentCollection().Current.SetValue(&metadata.EquipmentCollection.Enum()[0]);

  AddTileWeights(user);
  // Without the action's requirement, which is for a player who is on a path already.
  const PathDescription& firstPath = metadata.Paths.Enum()[0];
  metadata.Actions.Get(firstPath.StartAction).Reward->Award(user);
  user.Paths()[firstPath].IsOpened.SetValue(true);
}

}  // namespace Zendrik::LocalGame
