#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The number of steps that a roll of the dice gives. Each kind of tile has a weight, and loses some of it whenever the
// player lands on such a tile. The tiles ahead of the player decide where the roll leads:
//
// 1. One of the tiles from 1 to Max - Min steps ahead is drawn at random. The more weight its kind has left, the more
// likely it is.
// 2. If no kind there has any weight left, the roll leads to a free tile: one of the kinds that the path lists for this
// case.
// 3. If there is no free tile either, 1 and 2 are tried again for the distances 1 to 6. If that fails too, GetLong
// throws an Error.
//
// Where the path forks, a distance only counts if the same kind of tile lies there on every branch.
//
// Every call of GetLong draws from the random stream, so call it for a real roll only.
struct RandomTileWeightRangeAmount : WholeAmount {
  std::string Random;
  AmountPointer Min;
  AmountPointer Max;

  std::int64_t GetLong(IUser& user) const override;
  bool IsDrawn() const override { return true; }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RandomTileWeightRangeAmount> fields);
};

}  // namespace Zendrik::Shared
