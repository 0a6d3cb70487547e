#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// What a resource range gives for the amount of a counter.
struct DynamicResourceRangeValueAmount final : WholeAmount {
  std::string StoreProductId;  // of the range
  std::string GetRangeCounterId;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<DynamicResourceRangeValueAmount> fields);
};

struct OfferBoughtAmount final : WholeAmount {
  std::string Offer;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<OfferBoughtAmount> fields);
};

struct OfferCollectionIndexAmount final : WholeAmount {
  std::string OfferCollection;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<OfferCollectionIndexAmount> fields);
};

}  // namespace Zendrik::Shared
