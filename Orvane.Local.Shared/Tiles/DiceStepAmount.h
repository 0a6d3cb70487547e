#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// What the dice show: a distance from 1 to Max - Min at which every branch has the same kind of tile, drawn by the
// weight that the kinds have left. When none has any it is a distance with the first of the path's free tiles; then
// the same is tried for the distances 1 to 6, and then it throws.
//
// Every evaluation draws.
struct RandomTileWeightRangeAmount : WholeAmount {
  std::string Random;
  AmountPointer Min;
  AmountPointer Max;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RandomTileWeightRangeAmount> fields);
};

}  // namespace Zendrik::Shared
