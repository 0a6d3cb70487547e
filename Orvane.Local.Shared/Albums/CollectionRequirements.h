/*
 * Two conditions on a player's card album that configuration can ask for: how many copies of one
 * card they hold, and whether a collection's reward has been claimed. Each names its target by id
 * and works on the IUser passed in, so one object can serve for any player.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if the player has more than Value copies of the card.
struct CollectionItemRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(std::string collectionItem, int value) : CollectionItem(std::move(collectionItem)), Value(value) {}

    std::string CollectionItem;
    int Value;
  };

  std::string CollectionItem;
  std::int32_t Value = 0;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionItemRequirement> fields);
};

// Depends on the claim and not on the cards: it stays met after ResetCollectionReward has emptied
// the collection, until ResetAlbumReward clears the claim.
struct CollectionRewardClaimedRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(std::string collection) : Collection(std::move(collection)) {}

    std::string Collection;
  };

  std::string Collection;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionRewardClaimedRequirement> fields);
};

}  // namespace Zendrik::Shared
