#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The number of steps that a roll of the dice gives. The tiles ahead of the player decide:
//
// 1. A distance from 1 to Max - Min is drawn at random. Tiles that have more of their weight left are more likely.
// 2. If all tiles there are used up, or none has UseInPoolWeight, the roll leads to one of the path's free tiles, which
// are listed for this case.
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
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RandomTileWeightRangeAmount> fields);
};

}  // namespace Zendrik::Shared
