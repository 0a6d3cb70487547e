#pragma once

namespace Zendrik::Shared {

// Of a card of the album.
enum class CollectionItemRarity { Common, Uncommon, Rare, Epic, Legendary, EpicUntradeable, LegendaryUntradeable };
inline constexpr int RarityCount = 7;

}  // namespace Zendrik::Shared
