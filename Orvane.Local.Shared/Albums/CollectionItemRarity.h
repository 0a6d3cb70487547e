#pragma once

namespace Zendrik::Shared {

// How rare a card is, beginning with the most common ones.
enum class CollectionItemRarity { Common, Uncommon, Rare, Epic, Legendary, EpicUntradeable, LegendaryUntradeable };
inline constexpr int RarityCount = 7;

}  // namespace Zendrik::Shared
