#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A card.
struct CollectionItemData : CompositeData {
  explicit CollectionItemData(const CollectionItemDescription& description) : Description(description) {}

  const CollectionItemDescription& Description;
  IntData Collected{*this, "collected", 0, MaxInt};
  BoolData IsNew{*this, "is_new", true};  // until the player has looked at it

  // Nobody gathers as many as this; what is beyond it has its turn when these have gone.
  static constexpr int MaxDuplicates = 1000;
  int DuplicatesCount() const { return std::clamp(Collected.Value() - 1, 0, MaxDuplicates); }
  // Or takes some away. The count stays within what can be stored: it stops at 0.
  void AddCopies(std::int64_t count);
  void CollectInfluences(IUser& user, Influences& influences);
};

struct CollectionData : CompositeData {
  explicit CollectionData(const CollectionDescription& description) : Description(description) {}

  const CollectionDescription& Description;
  BoolData RewardClaimed{*this, "reward_claimed"};

  // The counts of its cards.
  void CollectInfluences(IUser& user, Influences& influences) const;
};

// How many tickets of each rarity the packs have taken from a basket in this cycle.
struct CollectionItemsPackBasketData : CompositeData {
  explicit CollectionItemsPackBasketData(const CollectionItemsBasketDescription& description)
      : Description(description) {}

  const CollectionItemsBasketDescription& Description;
  DictionaryData<std::int32_t, IntData> CurrentBasketProgress{
      *this, "current_basket_progress", RarityCount, {0, RarityCount}, [](std::int32_t) { return IntData(0, MaxInt); }};
};

// How often each card of one rarity has come out of a pack in this cycle.
struct CollectionItemsRarityBasketData : CompositeData {
  static constexpr int MaxProgress = 7;

  explicit CollectionItemsRarityBasketData(int cardCount);

  // Asking adds the card's entry.
  int GetProgress(std::string_view itemId) { return Entry(itemId).Value(); }
  void IncProgress(std::string_view itemId);
  void Clear() { _progress.Clear(); }

 private:
  IntData& Entry(std::string_view itemId);

  DictionaryData<std::string, IntData> _progress;
};

}  // namespace Zendrik::Shared
