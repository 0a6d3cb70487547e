#include "Orvane.Local.Shared/Pvp/PvpRequirements.h"

#include <algorithm>

#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult ReplaceTileToPvpRequirement::Check(IUser& user) const {
  if (user.PvpData().ReplaceTileToPvp.Value()) return {};
  return CheckLeft::Instance();
}

void ReplaceTileToPvpRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.PvpData().ReplaceTileToPvp);
}

RequirementResult PvpScheduledRequirement::Check(IUser& user) const {
  if (!user.PvpData().IsPvpScheduled.Value()) return CheckLeft::Instance();  // not met

  // The encounter has to wait while the dice could lead to a fork or a boss, where the player has to stop. Where the
  // path forks, there are more tiles within reach than the dice have steps, because both branches count.
  const auto maxSteps = static_cast<std::int32_t>(user.GetCounter("dice_roll_max").Amount());
  const std::vector<TileAhead> tiles = user.CurrentPath().GraphData.GetTilesForwardWithDistance(maxSteps);
  const bool hasFork = std::ssize(tiles) > maxSteps;
  const auto isBoss = [](const TileAhead& ahead) {
    return ahead.Tile && Exists<RandomBossReward>(*ahead.Tile->PassReward);
  };
  if (hasFork || std::ranges::any_of(tiles, isBoss)) return CheckLeft::Instance();
  return {};
}

void PvpScheduledRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.PvpData().IsPvpScheduled);
}

}  // namespace Zendrik::Shared
