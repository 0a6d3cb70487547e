#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

// Choosing the way. A fork asks for a choice by setting the counter "path_direction" to something that names no child.
namespace Zendrik::Shared {

// Met while a counter is the place of a child of the current tile.
struct HasPathDirectionRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const CounterDescription& direction) : Direction(direction) {}
    const CounterDescription& Direction;
  };

  HasPathDirectionRequirement() = default;
  explicit HasPathDirectionRequirement(std::string direction) : Direction(std::move(direction)) {}

  std::string Direction;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<HasPathDirectionRequirement> fields);
};

// Sets the direction and, on a fork, awards the start reward of that variant.
struct StartForkVariantReward : Reward {
  // All null on a tile that is no fork. Searches don't look into the award.
  struct Result : IAwardResult {
    const std::vector<ForkTileDescription::ForkVariant>* ForkVariants = nullptr;
    const ForkTileDescription::ForkVariant* SelectedForkVariant = nullptr;
    AwardResult Award;
  };

  int ForkVariantIndex = 0;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StartForkVariantReward> fields);
};

// Is the end reward of the variant that ends on the current tile, or else the empty reward.
struct EndForkVariantReward : Framework::Singleton<EndForkVariantReward, Reward> {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
