#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The player's copies of one card.
struct CollectionItemData : CompositeData {
  explicit CollectionItemData(const CollectionItemDescription& description) : Description(description) {}

  const CollectionItemDescription& Description;
  IntData Collected{*this, "collected", 0, MaxInt};
  BoolData IsNew{*this, "is_new", true};  // until the player has looked at the card

  // The greatest number of duplicates that DuplicatesCount returns. Duplicates are traded one by one, so a damaged
  // state that claims to have billions of them would take forever.
  static constexpr int MaxDuplicates = 1000;
  int DuplicatesCount() const { return std::clamp(Collected.Value() - 1, 0, MaxDuplicates); }
  // Adds copies, or takes some away if the count is negative. Collected never falls below 0, and never exceeds what can
  // be stored.
  void AddCopies(std::int64_t count);
  void CollectInfluences(IUser& user, Influences& influences);
};

// The player's record of one collection of cards.
struct CollectionData : CompositeData {
  explicit CollectionData(const CollectionDescription& description) : Description(description) {}

  const CollectionDescription& Description;
  BoolData RewardClaimed{*this, "reward_claimed"};

  // Tells observers to watch how many copies the player has of each card in the collection.
  void CollectInfluences(IUser& user, Influences& influences) const;
};

// The player's state of a basket, which decides how rare the cards in a pack are: it counts how many tickets of each
// rarity have been taken out since the basket was last filled. CollectionItemsBasketDescription has an example.
struct CollectionItemsPackBasketData : CompositeData {
  explicit CollectionItemsPackBasketData(const CollectionItemsBasketDescription& description)
      : Description(description) {}

  const CollectionItemsBasketDescription& Description;
  DictionaryData<std::int32_t, IntData> CurrentBasketProgress{
      *this, "current_basket_progress", RarityCount, {0, RarityCount}, [](std::int32_t) { return IntData(0, MaxInt); }};
};

// Counts how many tickets each card of one rarity has used up. The tickets let the cards take turns in packs: each card
// has as many tickets as its CountAtBasket says, and being drawn costs it one. Once all tickets are used up, every card
// gets its own back.
struct CollectionItemsRarityBasketData : CompositeData {
  static constexpr int MaxProgress = 7;

  explicit CollectionItemsRarityBasketData(int cardCount);

  // Returns how often the card has been drawn. The first call for a card adds an entry to the player's state.
  int GetProgress(std::string_view itemId) { return Entry(itemId).Value(); }
  void IncProgress(std::string_view itemId);
  void Clear() { _progress.Clear(); }

 private:
  IntData& Entry(std::string_view itemId);

  DictionaryData<std::string, IntData> _progress;
};

}  // namespace Zendrik::Shared
