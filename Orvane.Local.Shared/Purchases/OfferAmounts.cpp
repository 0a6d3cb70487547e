/*
 * Turns the state of a player's purchases into whole numbers. In each type, GetLong reads the
 * current value from the user's data on every call, and CollectInfluences names the data object it
 * was read from. The two must stay in step, or an observer of the amount could miss a change.
 */
#include "Orvane.Local.Shared/Purchases/OfferAmounts.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t DynamicResourceRangeValueAmount::GetLong(IUser& user) const {
  return GetRewardByLandingValue(user, StoreProductId, user.GetCounter(GetRangeCounterId).Amount());
}

void DynamicResourceRangeValueAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter(GetRangeCounterId));
}

void DynamicResourceRangeValueAmount::DeclareFields(Fields<DynamicResourceRangeValueAmount> fields) {
  fields("store_product_id", &DynamicResourceRangeValueAmount::StoreProductId);
  fields("get_range_counter_id", &DynamicResourceRangeValueAmount::GetRangeCounterId);
}

std::int64_t OfferBoughtAmount::GetLong(IUser& user) const {
  // Three purchases since the last reset give 3, and Reset brings this back to 0.
  return user.GetOffer(Offer).BoughtAmount.Value();
}

void OfferBoughtAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetOffer(Offer));
}

void OfferBoughtAmount::DeclareFields(Fields<OfferBoughtAmount> fields) {
  fields("offer", &OfferBoughtAmount::Offer);
}

std::int64_t OfferCollectionIndexAmount::GetLong(IUser& user) const {
  // With 3 offers this runs from 0 to 3, where 3 means that all are taken, so check it before
  // using it as an index.
  return user.GetOfferCollection(OfferCollection).CurrentIndex.Value();
}

void OfferCollectionIndexAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetOfferCollection(OfferCollection));
}

void OfferCollectionIndexAmount::DeclareFields(Fields<OfferCollectionIndexAmount> fields) {
  fields("offer_collection", &OfferCollectionIndexAmount::OfferCollection);
}

}  // namespace Zendrik::Shared
