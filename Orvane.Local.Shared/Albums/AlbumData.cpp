/*
 * Changes the stored card counts, tells observers which fields to watch, and keeps the tickets
 * that each card has used up.
 */
#include "Orvane.Local.Shared/Albums/AlbumData.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void CollectionItemData::AddCopies(std::int64_t count) {
  // The clamp comes before the cast to 32 bits, so a large sum can't wrap. With 2 copies, a count
  // of -5 leaves 0.
  const std::int64_t copies = std::clamp<std::int64_t>(Collected.Value() + count, 0, MaxInt);
  Collected.SetValue(static_cast<std::int32_t>(copies));
}

void CollectionItemData::CollectInfluences(IUser&, Influences& influences) {
  influences.push_back(&Collected);
}

void CollectionData::CollectInfluences(IUser& user, Influences& influences) const {
  for (const std::string& card : Description.Items) user.GetCollectionItem(card).CollectInfluences(user, influences);
}

CollectionItemsRarityBasketData::CollectionItemsRarityBasketData(int cardCount)
    : _progress(*this, "current_basket_progress", cardCount, {},
                [](std::string_view) { return IntData(0, MaxProgress); }) {}

void CollectionItemsRarityBasketData::IncProgress(std::string_view itemId) {
  IntData& progress = Entry(itemId);
  // Pack opening only draws cards with tickets left, and refuses cards with more than MaxProgress
  // tickets, so this count ends at 7 at most.
  progress.SetValue(progress.Value() + 1);
}

// The number of tickets that the card has used up.
IntData& CollectionItemsRarityBasketData::Entry(std::string_view itemId) {
  // GetProgress comes through here too, so even asking about a card adds an entry if it has none.
  IntData* progress = _progress.TryGetValue(itemId);
  return progress ? *progress : _progress.Add(itemId);
}

}  // namespace Zendrik::Shared
