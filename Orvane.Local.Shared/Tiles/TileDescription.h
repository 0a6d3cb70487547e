#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Tiles/ChunkType.h"

namespace Zendrik::Shared {

struct ForkTileDescription;

// A kind of tile.
struct TileDescription : Description {
  using Description::Description;

  std::string ViewDescription;
  std::string IdleViewDescription;  // may be empty
  // What the dice weigh it with, and whether against the others or as their average.
  AmountPointer DefaultWeight;
  bool UseInPoolWeight = true;
  Shared::ChunkType ChunkType = Shared::ChunkType::Start;
  RewardPointer StandReward;
  RewardPointer PassReward;

  virtual const ForkTileDescription* AsFork() const { return nullptr; }

  static void DeclareFields(Fields<TileDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<TileDescription>> variants);
};

// Where the path splits. A variant's place in the list is the direction that leads into it.
struct ForkTileDescription : TileDescription {
  using TileDescription::TileDescription;

  struct ForkVariant {
    std::string SelectAction;
    AmountPointer PathLength;
    std::string Template;
    // The grades that the fork screen shows.
    int Difficulty = 0;
    int Loot = 0;
    RewardPointer StartReward;
    RewardPointer EndReward;

    static void DeclareFields(Fields<ForkVariant> fields);
  };

  int ChunkLength = 0;  // of the chunk that starts with this tile
  std::vector<ForkVariant> Variants;

  const ForkTileDescription* AsFork() const override { return this; }
  // Outside the list: IndexError.
  const ForkVariant& GetVariant(int index) const;

  static void DeclareFields(Fields<ForkTileDescription> fields);
};

}  // namespace Zendrik::Shared
