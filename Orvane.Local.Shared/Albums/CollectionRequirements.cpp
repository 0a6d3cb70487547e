/*
 * Tests conditions on a player's cards and collections. Check returns an empty result if the
 * condition is met, and otherwise a CheckLeft with the requirement's own settings.
 * CollectInfluences names the same card or collection that Check reads.
 */
#include "Orvane.Local.Shared/Albums/CollectionRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult CollectionItemRequirement::Check(IUser& user) const {
  // The player needs more than Value, not just as many: with the default of 0, one copy is enough,
  // and with 2, it takes 3.
  if (user.GetCollectionItem(CollectionItem).Collected.Value() > Value) return {};
  return std::make_unique<CheckLeft>(CollectionItem, Value);
}

void CollectionItemRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCollectionItem(CollectionItem));
}

void CollectionItemRequirement::DeclareFields(Fields<CollectionItemRequirement> fields) {
  fields("item", &CollectionItemRequirement::CollectionItem);
  fields("value", &CollectionItemRequirement::Value, 0);
}

RequirementResult CollectionRewardClaimedRequirement::Check(IUser& user) const {
  // This reads a stored flag, so having all cards of the collection doesn't meet the requirement
  // by itself.
  if (user.GetCollection(Collection).RewardClaimed.Value()) return {};
  return std::make_unique<CheckLeft>(Collection);
}

void CollectionRewardClaimedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCollection(Collection));
}

void CollectionRewardClaimedRequirement::DeclareFields(Fields<CollectionRewardClaimedRequirement> fields) {
  fields("collection", &CollectionRewardClaimedRequirement::Collection);
}

}  // namespace Zendrik::Shared
