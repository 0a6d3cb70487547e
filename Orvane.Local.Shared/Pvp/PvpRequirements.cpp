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
  if (!user.PvpData().IsPvpScheduled.Value()) return CheckLeft::Instance();
  const auto reach = static_cast<std::int32_t>(user.GetCounter("dice_roll_max").Amount());
  const auto tiles = user.CurrentPath().GraphData.GetTilesForwardWithDistance(reach);
  const bool forks = std::ssize(tiles) > reach;
  const auto hasBoss = [](const TileAhead& ahead) {
    return ahead.Tile && Exists<RandomBossReward>(*ahead.Tile->PassReward);
  };
  if (forks || std::ranges::any_of(tiles, hasBoss)) return CheckLeft::Instance();
  return {};
}

void PvpScheduledRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.PvpData().IsPvpScheduled);
}

}  // namespace Zendrik::Shared
