/*
 * Ties the configuration's field names to the members of offers, offer collections and stores.
 * Each DeclareFields passes a name, a member and, for some fields, a default. The two special
 * kinds of offer first declare the fields of a plain offer and then add their own, while
 * DeclareVariants lists the names for the kinds of offer.
 */
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"

namespace Zendrik::Shared {

void OfferDescription::DeclareFields(Fields<OfferDescription> fields) {
  using Self = OfferDescription;
  fields("product", &Self::Product);
  fields("first_time_purchase_product", &Self::FirstTimePurchaseProduct, "");
  fields("store_product", &Self::StoreProduct, "");
  // An offer that leaves out both requirements is shown and sold without a condition.
  fields("requirement", &Self::Requirement, Requirement::True());
  fields("purchase_requirement", &Self::PurchaseRequirement, Requirement::True());
  fields("notification_requirement", &Self::NotificationAction, "empty");
}

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void OfferDescription::DeclareVariants(Variants<DescriptionEntry<OfferDescription>> variants) {
  // Gift is at position 0, limited at 1 and default at 2. Moving one would give stored positions
  // another meaning.
  variants.Add<GiftOfferDescription>("gift");
  variants.Add<LimitedOfferDescription>("limited");
  variants.Add<OfferDescription>("default");
}

void GiftOfferDescription::DeclareFields(Fields<GiftOfferDescription> fields) {
  OfferDescription::DeclareFields(fields);
  fields("counter", &GiftOfferDescription::Counter);
  fields("counterInterval", &GiftOfferDescription::CounterInterval);
}

void LimitedOfferDescription::DeclareFields(Fields<LimitedOfferDescription> fields) {
  OfferDescription::DeclareFields(fields);
  fields("schedule", &LimitedOfferDescription::Schedule);
}

void OfferCollectionDescription::DeclareFields(Fields<OfferCollectionDescription> fields) {
  fields("schedule", &OfferCollectionDescription::Schedule);
  fields("requirement", &OfferCollectionDescription::Requirement, Requirement::True());
  fields("offer_ids", &OfferCollectionDescription::OfferIds);
}

void StoreDescription::DeclareFields(Fields<StoreDescription> fields) {
  fields("banners", &StoreDescription::Banners, {});
  fields("offers", &StoreDescription::Offers);
}

}  // namespace Zendrik::Shared
