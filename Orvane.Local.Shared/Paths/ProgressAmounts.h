#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

struct CurrentStageAmount final : Singleton<CurrentStageAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Despite its name, counts the paths that are open, even if the player hasn't passed them yet.
struct PathsPassedAmount final : Singleton<PathsPassedAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  // Observers check this amount again when something changes on the current path, but not when another path opens.
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// The player's average bet since the last boss. GetLong rounds it: 1.5 and 2.5 both become 2. Before the player has
// stopped on a tile, there is no average: GetDouble returns NaN, and GetLong returns 0.
struct StageAvgRateAmount final : Singleton<StageAvgRateAmount, Amount> {
  bool IsDouble(IUser&) const override { return true; }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
