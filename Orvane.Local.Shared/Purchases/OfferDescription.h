#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// A product as the store's screen and the promotions show it.
struct OfferDescription : Description {
  using Description::Description;

  std::string Product;
  std::string FirstTimePurchaseProduct;  // if any: shown as a bonus for as long as it is available
  std::string StoreProduct;
  RequirementPointer Requirement;  // for it to be shown
  RequirementPointer PurchaseRequirement;
  std::string NotificationAction;

  static void DeclareFields(Fields<OfferDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<OfferDescription>> variants);
};

// Each purchase winds up a counter; when that has run down, the purchases are forgotten.
struct GiftOfferDescription : OfferDescription {
  using OfferDescription::OfferDescription;

  std::string Counter;
  AmountPointer CounterInterval;

  static void DeclareFields(Fields<GiftOfferDescription> fields);
};

// Its purchases are forgotten whenever its schedule starts an active range.
struct LimitedOfferDescription : OfferDescription {
  using OfferDescription::OfferDescription;

  std::string Schedule;

  static void DeclareFields(Fields<LimitedOfferDescription> fields);
};

// Offers that are shown one after another, from the first again whenever the schedule moves on.
struct OfferCollectionDescription : Description {
  using Description::Description;

  std::string Schedule;
  RequirementPointer Requirement;  // for it to follow the schedule
  std::vector<std::string> OfferIds;

  static void DeclareFields(Fields<OfferCollectionDescription> fields);
};

// The offers on the store's screen.
struct StoreDescription : Description {
  using Description::Description;

  std::vector<std::string> Banners;
  std::vector<std::string> Offers;

  static void DeclareFields(Fields<StoreDescription> fields);
};

}  // namespace Zendrik::Shared
