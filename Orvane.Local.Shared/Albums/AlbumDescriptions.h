#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// An album holds collections, and a collection cards. Every copy of a card beyond the first is a duplicate.
namespace Zendrik::Shared {

struct CollectionItemDescription : Description {
  using Description::Description;

  std::int32_t ExchangePoints = 0;  // what a duplicate is worth to an exchanger
  std::string Converter;
  CollectionItemRarity Rarity = CollectionItemRarity::Common;
  std::string BuyAction;
  std::string ConvertAction;
  AmountPointer CountAtBasket;  // how often packs give it before the basket of its rarity is refilled

  // The rarer the card, the less it weighs in a draw.
  std::int64_t DrawWeight() const { return RarityCount - static_cast<std::int64_t>(Rarity); }

  static void DeclareFields(Fields<CollectionItemDescription> fields);
};

struct CollectionDescription : Description {
  using Description::Description;

  std::vector<std::string> Items;
  std::string ClaimAction;
  RequirementPointer Requirement;  // for its cards to be drawn

  static void DeclareFields(Fields<CollectionDescription> fields);
};

struct CollectionAlbumDescription : Description {
  using Description::Description;

  std::vector<std::string> Collections;
  std::string CompleteAction;
  RequirementPointer Requirement;  // for packs to draw from it

  static void DeclareFields(Fields<CollectionAlbumDescription> fields);
};

// A bag of tickets: over one cycle, each rarity comes out as often as it says.
struct CollectionItemsBasketDescription : Description {
  using Description::Description;

  OrderedMap<CollectionItemRarity, std::int32_t> ItemsCountForRarity;

  static void DeclareFields(Fields<CollectionItemsBasketDescription> fields);
};

struct CollectionItemsPackDescription : Description {
  using Description::Description;

  std::string Basket;  // gives the rarities of the random cards
  AmountPointer RandomItemsCount;
  std::int32_t GuaranteedUniqueItemsCount = 0;  // cards that the player lacks, as long as there are any
  OrderedMap<CollectionItemRarity, std::int32_t> GuaranteedItemsCount;

  static void DeclareFields(Fields<CollectionItemsPackDescription> fields);
};

}  // namespace Zendrik::Shared
