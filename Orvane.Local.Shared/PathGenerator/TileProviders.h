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

struct DirectTileProvider : ITileProvider {
  std::string Tile;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<DirectTileProvider> fields);
};

// The index in the list Tiles is kept on the blackboard, where the rules remember things. CounterName is its key.
struct IndexTileProvider : ITileProvider {
  std::vector<std::string> Tiles;
  std::string CounterName;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<IndexTileProvider> fields);
};

// If a kind of tile stands in the list twice, it is twice as likely.
struct RandomTileProvider : ITileProvider {
  std::vector<std::string> Tiles;
  std::string Random;

  const TileDescription& GetTile(IUser& user, Blackboard& blackboard) const override;
  static void DeclareFields(Fields<RandomTileProvider> fields);
};

}  // namespace Zendrik::Shared
