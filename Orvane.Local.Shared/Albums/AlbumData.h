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

  // Duplicates are traded one by one, so a damaged state that claims to have billions of them would take forever.
  static constexpr int MaxDuplicates = 1000;
  int DuplicatesCount() const { return std::clamp(Collected.Value() - 1, 0, MaxDuplicates); }
  // A negative count takes copies away. Collected stays between 0 and what can be stored.
  void AddCopies(std::int64_t count);
  void CollectInfluences(IUser& user, Influences& influences);
};

struct CollectionData : CompositeData {
  explicit CollectionData(const CollectionDescription& description) : Description(description) {}

  const CollectionDescription& Description;
  BoolData RewardClaimed{*this, "reward_claimed"};

  void CollectInfluences(IUser& user, Influences& influences) const;
};

// Counts how many tickets of each rarity have been taken out of a basket since it was last filled. A basket decides how
// rare the cards in a pack are; CollectionItemsBasketDescription has an example.
struct CollectionItemsPackBasketData : CompositeData {
  explicit CollectionItemsPackBasketData(const CollectionItemsBasketDescription& description)
      : Description(description) {}

  const CollectionItemsBasketDescription& Description;
  DictionaryData<std::int32_t, IntData> CurrentBasketProgress{
      *this, "current_basket_progress", RarityCount, {0, RarityCount}, [](std::int32_t) { return IntData(0, MaxInt); }};
};

// Lets the cards of one rarity take turns in packs. Each card has some tickets (CountAtBasket). When a pack draws a
// card of a certain rarity, this uses up one of the card's tickets, and cards without any can't be drawn. Once no card
// has any left, they all get their tickets back. This record counts the tickets that each card has used up.
struct CollectionItemsRarityBasketData : CompositeData {
  static constexpr int MaxProgress = 7;

  explicit CollectionItemsRarityBasketData(int cardCount);

  int GetProgress(std::string_view itemId) { return Entry(itemId).Value(); }  // the tickets that the card has used up
  void IncProgress(std::string_view itemId);
  void Clear() { _progress.Clear(); }

 private:
  IntData& Entry(std::string_view itemId);

  DictionaryData<std::string, IntData> _progress;
};

}  // namespace Zendrik::Shared
