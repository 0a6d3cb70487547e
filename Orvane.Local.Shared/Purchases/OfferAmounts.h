#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Greater for players who have come further: the value of a counter is looked up in a ResourceRangeDescription.
struct DynamicResourceRangeValueAmount final : WholeAmount {
  std::string StoreProductId;     // the id of the ResourceRangeDescription
  std::string GetRangeCounterId;  // the id of the counter

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<DynamicResourceRangeValueAmount> fields);
};

// How often the player has bought the offer since it was last reset.
struct OfferBoughtAmount final : WholeAmount {
  std::string Offer;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<OfferBoughtAmount> fields);
};

// The index of the offer that the player can take next from an OfferCollectionDescription.
struct OfferCollectionIndexAmount final : WholeAmount {
  std::string OfferCollection;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<OfferCollectionIndexAmount> fields);
};

}  // namespace Zendrik::Shared
