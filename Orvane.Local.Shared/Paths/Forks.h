#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

// How the player chooses a branch at a fork. When they get there, the configuration sets the counter "path_direction"
// to -1, and they can't go on. The choice sets it to the index of the branch.
namespace Zendrik::Shared {

// Met if the counter Direction says where the player goes next. At a fork, it doesn't until they have chosen a branch.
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

// Sends the player into a branch of the fork on which they are, and awards the start reward of that branch.
struct StartForkVariantReward : Reward {
  // If the player isn't on a fork, all three fields are null.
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

// Gives the player the end reward of a fork's branch, if that branch ends on the current tile. Otherwise gives nothing.
struct EndForkVariantReward : Framework::Singleton<EndForkVariantReward, Reward> {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
