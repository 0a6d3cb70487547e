#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Tiles/ChunkType.h"

namespace Zendrik::Shared {

struct ForkTileDescription;

// A kind of tile, such as "chest". The board has many tiles of the same kind.
struct TileDescription : Description {
  using Description::Description;

  // The names by which the client finds the look of the tile: first while the tile appears, and then for the time after
  // that. If IdleViewDescription is empty, the look stays the same.
  std::string ViewDescription;
  std::string IdleViewDescription;
  // Decides how often the dice lead to this kind of tile. Landing on such a tile usually uses up some of the weight,
  // and the dice prefer kinds that have more of theirs left.
  AmountPointer DefaultWeight;
  // Whether the dice use this kind's own weight. If this is false, they treat the kind as if it had as much weight left
  // as the others have on average.
  bool UseInPoolWeight = true;
  Shared::ChunkType ChunkType = Shared::ChunkType::Start;
  RewardPointer StandReward;
  RewardPointer PassReward;

  virtual const ForkTileDescription* AsFork() const { return nullptr; }

  static void DeclareFields(Fields<TileDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<TileDescription>> variants);
};

// When the player chooses a branch of the path, the counter "path_direction" is set to its index in Variants.
struct ForkTileDescription : TileDescription {
  using TileDescription::TileDescription;

  struct ForkVariant {
    std::string SelectAction;
    AmountPointer PathLength;
    std::string Template;
    // These two are only shown on the fork screen.
    int Difficulty = 0;
    int Loot = 0;
    RewardPointer StartReward;
    RewardPointer EndReward;

    static void DeclareFields(Fields<ForkVariant> fields);
  };

  int ChunkLength = 0;  // the number of tiles in the chunk that starts with this fork
  std::vector<ForkVariant> Variants;

  const ForkTileDescription* AsFork() const override { return this; }
  // Throws an IndexError if the fork has no such branch.
  const ForkVariant& GetVariant(int index) const;

  static void DeclareFields(Fields<ForkTileDescription> fields);
};

}  // namespace Zendrik::Shared
