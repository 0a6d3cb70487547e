#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Something that the player can buy, in the store or elsewhere in the game. Product is what they get, and StoreProduct
// is what they pay for. An offer that costs nothing has the StoreProduct "free".
struct OfferDescription : Description {
  using Description::Description;

  std::string Product;
  std::string FirstTimePurchaseProduct;  // if not empty, the player gets this instead at the first purchase
  std::string StoreProduct;
  RequirementPointer Requirement;          // the offer is only shown while this is met
  RequirementPointer PurchaseRequirement;  // the player can only buy it while this is also met
  std::string NotificationAction;          // not used

  static void DeclareFields(Fields<OfferDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<OfferDescription>> variants);
};

// A free gift that comes again when a counter has counted down to 0, such as the gift in the store every four hours.
struct GiftOfferDescription : OfferDescription {
  using OfferDescription::OfferDescription;

  std::string Counter;            // the id of the counter
  AmountPointer CounterInterval;  // the number from which it counts down, in milliseconds

  static void DeclareFields(Fields<GiftOfferDescription> fields);
};

// An offer that the player can only buy a few times, such as twice a day. The count begins again whenever the schedule
// gets into an active range. The limit itself is a part of the offer's Requirement.
struct LimitedOfferDescription : OfferDescription {
  using OfferDescription::OfferDescription;

  std::string Schedule;

  static void DeclareFields(Fields<LimitedOfferDescription> fields);
};

// Several offers that the player can only take one after the other. When the schedule moves on, they begin again with
// the first one.
struct OfferCollectionDescription : Description {
  using Description::Description;

  std::string Schedule;
  RequirementPointer Requirement;  // the schedule has no effect while this isn't met
  std::vector<std::string> OfferIds;

  static void DeclareFields(Fields<OfferCollectionDescription> fields);
};

struct StoreDescription : Description {
  using Description::Description;

  std::vector<std::string> Banners;
  std::vector<std::string> Offers;

  static void DeclareFields(Fields<StoreDescription> fields);
};

}  // namespace Zendrik::Shared
