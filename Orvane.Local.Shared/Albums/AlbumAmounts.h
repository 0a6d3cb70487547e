#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The copies that the player has of a card.
struct CollectionItemAmount final : WholeAmount {
  std::string Item;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionItemAmount> fields);
};

// Those of the collection's rarest card; the greatest number for a collection without cards.
struct MinCollectionItemAmount final : WholeAmount {
  std::string Collection;

  std::int64_t GetLong(IUser& user) const override;
  // The collection's record, not its cards.
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<MinCollectionItemAmount> fields);
};

}  // namespace Zendrik::Shared
