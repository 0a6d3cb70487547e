#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The stage that the player has reached on the current path.
struct CurrentStageAmount final : Singleton<CurrentStageAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// How many paths are open.
struct PathsPassedAmount final : Singleton<PathsPassedAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  // The current path alone.
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// The average bet of this stage. As a whole number it is rounded, halves to even, and 0 before the first stand.
struct StageAvgRateAmount final : Singleton<StageAvgRateAmount, Amount> {
  bool IsDouble(IUser&) const override { return true; }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
