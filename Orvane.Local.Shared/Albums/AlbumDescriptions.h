#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// An album consists of collections, which are its pages, and a collection consists of cards, which are also called
// items. If the player has several copies of a card, all except the first are duplicates.
namespace Zendrik::Shared {

struct CollectionItemDescription : Description {
  using Description::Description;

  std::int32_t ExchangePoints = 0;  // how much a duplicate is worth when the player trades it
  std::string Converter;            // the id of what turns duplicates into a reward: CollectionItemConverterDescription
  CollectionItemRarity Rarity = CollectionItemRarity::Common;
  std::string BuyAction;      // not used: nobody sells single cards
  std::string ConvertAction;  // the client tries this action whenever a pack gives the card
  // The card's tickets: packs give it this often until all other cards of its rarity have used up theirs, too.
  AmountPointer CountAtBasket;

  // How likely this card is when cards are drawn at random: from 7 for the most common ones to 1 for the rarest.
  std::int64_t DrawWeight() const { return RarityCount - static_cast<std::int64_t>(Rarity); }

  static void DeclareFields(Fields<CollectionItemDescription> fields);
};

// A set of cards, such as "camp". When the player has them all, the action ClaimAction gives them a prize.
struct CollectionDescription : Description {
  using Description::Description;

  std::vector<std::string> Items;
  std::string ClaimAction;
  RequirementPointer Requirement;  // chests only contain the cards while this is met

  static void DeclareFields(Fields<CollectionDescription> fields);
};

// When the player has completed all collections of an album, CompleteAction gives them a prize.
struct CollectionAlbumDescription : Description {
  using Description::Description;

  std::vector<std::string> Collections;
  std::string CompleteAction;
  RequirementPointer Requirement;  // packs only contain cards of this album while this is met

  static void DeclareFields(Fields<CollectionAlbumDescription> fields);
};

// A basket decides how rare the cards in a pack are. It works like a basket of tickets: with {"Common": 12, "Uncommon":
// 6, "Rare": 2}, it has 20 tickets. Each random card takes one out, and once all are gone, the basket is filled again.
// So out of 20 cards, 2 are always rare ones.
struct CollectionItemsBasketDescription : Description {
  using Description::Description;

  OrderedMap<CollectionItemRarity, std::int32_t> ItemsCountForRarity;

  static void DeclareFields(Fields<CollectionItemsBasketDescription> fields);
};

// The pack contains as many cards as the three counts add up to.
struct CollectionItemsPackDescription : Description {
  using Description::Description;

  std::string Basket;  // decides the rarities of the random cards
  AmountPointer RandomItemsCount;
  std::int32_t GuaranteedUniqueItemsCount = 0;  // cards that the player doesn't have yet, as long as there are any
  OrderedMap<CollectionItemRarity, std::int32_t> GuaranteedItemsCount;  // by rarity: {"Epic": 1}

  static void DeclareFields(Fields<CollectionItemsPackDescription> fields);
};

}  // namespace Zendrik::Shared
