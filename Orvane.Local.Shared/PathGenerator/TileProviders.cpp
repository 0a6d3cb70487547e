/*
 * Turns a rule's setting into a tile description: from a fixed id, from a list indexed by a
 * blackboard counter, or by a random draw from a list. Each provider ends by looking up an id in
 * the user's metadata. None of them changes a counter, so moving through a list is left to rules
 * such as CycleTilesRule.
 */
#include "Orvane.Local.Shared/PathGenerator/TileProviders.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void ITileProvider::DeclareVariants(Variants<TileProviderPointer> variants) {
  variants.Add<DirectTileProvider>("direct");
  variants.Add<IndexTileProvider>("index");
  variants.Add<RandomTileProvider>("random");
}

const TileDescription& DirectTileProvider::GetTile(IUser& user, Blackboard&) const {
  return user.Metadata().Tiles.Get(Tile);
}

void DirectTileProvider::DeclareFields(Fields<DirectTileProvider> fields) {
  fields("tile", &DirectTileProvider::Tile);
}

// Reads the counter without advancing it. With three tiles, 0 to 2 are valid and 3 throws;
// CycleTilesRule prevents that by wrapping 3 to 0 before the call. With an empty list, every index
// throws.
const TileDescription& IndexTileProvider::GetTile(IUser& user, Blackboard& blackboard) const {
  const auto index = static_cast<std::int32_t>(blackboard.GetCounter(CounterName).Amount());
  if (index < 0 || index >= std::ssize(Tiles)) {
    throw Framework::IndexError(fmt::format("Counter '{}' asks for tile {} of {}", CounterName, index, Tiles.size()));
  }
  return user.Metadata().Tiles.Get(Tiles[static_cast<std::size_t>(index)]);
}

void IndexTileProvider::DeclareFields(Fields<IndexTileProvider> fields) {
  // The key of this list is the singular "tile", while RandomTileProvider uses "tiles".
  fields("tile", &IndexTileProvider::Tiles);
  fields("counter", &IndexTileProvider::CounterName);
}

const TileDescription& RandomTileProvider::GetTile(IUser& user, Blackboard&) const {
  const std::string* const id = user.GetRandom(Random).RandomElement(Tiles);
  // The list should never be empty. If it is, Get throws an error, because no tile has an empty id.
  return user.Metadata().Tiles.Get(id ? std::string_view(*id) : std::string_view());
}

void RandomTileProvider::DeclareFields(Fields<RandomTileProvider> fields) {
  fields("tiles", &RandomTileProvider::Tiles);
  fields("random", &RandomTileProvider::Random);
}

}  // namespace Zendrik::Shared
