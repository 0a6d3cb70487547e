#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

struct ITileProvider;
using TileProviderPointer = std::shared_ptr<const ITileProvider>;

// Says which kind of tile a rule chooses.
struct ITileProvider {
  virtual ~ITileProvider() = default;
  virtual const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const = 0;

  static void DeclareVariants(Variants<TileProviderPointer> variants);
};

// Always returns the same kind of tile.
struct DirectTileProvider : ITileProvider {
  std::string Tile;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<DirectTileProvider> fields);
};

// Returns one kind of tile from the list Tiles. The index in this list is kept on the blackboard, where the rules of a
// path remember things. CounterName is the key of the index on the blackboard.
struct IndexTileProvider : ITileProvider {
  std::vector<std::string> Tiles;
  std::string CounterName;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<IndexTileProvider> fields);
};

// Returns a random one of the kinds of tile. If a kind stands in the list twice, it is twice as likely.
struct RandomTileProvider : ITileProvider {
  std::vector<std::string> Tiles;
  std::string Random;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<RandomTileProvider> fields);
};

}  // namespace Zendrik::Shared
