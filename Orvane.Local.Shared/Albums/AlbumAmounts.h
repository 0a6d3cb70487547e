#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// How many copies of a card the player has.
struct CollectionItemAmount final : WholeAmount {
  std::string Item;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionItemAmount> fields);
};

// How many complete sets of a collection the player has. If it has no cards, this is the largest possible number.
struct MinCollectionItemAmount final : WholeAmount {
  std::string Collection;

  std::int64_t GetLong(IUser& user) const override;
  // Observers watch the collection itself, not its cards, so they don't notice when the player gets a new card.
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<MinCollectionItemAmount> fields);
};

}  // namespace Zendrik::Shared
