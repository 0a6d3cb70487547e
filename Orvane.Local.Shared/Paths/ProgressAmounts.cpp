/*
 * Works out numbers from the player's progress: the current stage, how many paths are open, and
 * the average bet of the stage. Nothing is stored here; each call reads the user's data anew. The
 * whole-number average builds on the fractional one, so it rounds a value that already has two
 * decimals.
 */
#include "Orvane.Local.Shared/Paths/ProgressAmounts.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t CurrentStageAmount::GetLong(IUser& user) const {
  return user.GetCurrentPath().Stage.Value();
}

void CurrentStageAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCurrentPath().Stage);
}

// Open paths count even if the player hasn't passed them yet.
std::int64_t PathsPassedAmount::GetLong(IUser& user) const {
  std::int64_t openPaths = 0;
  for (const auto& [description, path] : user.Paths()) {
    if (path.IsOpened.Value()) ++openPaths;
  }
  return openPaths;
}

void PathsPassedAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCurrentPath());
}

std::int64_t StageAvgRateAmount::GetLong(IUser& user) const {
  const double rounded = std::nearbyint(GetDouble(user));  // rounds 2.5 to 2
  // 2^63 is the first double too large for std::int64_t. NaN gets past this check, as comparing it
  // gives false, and ToInteger makes it 0.
  if (rounded >= 0x1p63) throw Framework::OverflowError();
  return Framework::ToInteger(rounded);
}

double StageAvgRateAmount::GetDouble(IUser& user) const {
  return user.CurrentPath().StageStatisticsData.AvgRate();
}

void StageAvgRateAmount::CollectInfluences(IUser& user, Influences& influences) const {
  StageStatisticsData& statistics = user.CurrentPath().StageStatisticsData;
  // The average is RateSum divided by StandTiles, so a change in either can alter it.
  influences.push_back(&statistics.RateSum);
  influences.push_back(&statistics.StandTiles);
}

}  // namespace Zendrik::Shared
