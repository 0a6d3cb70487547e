#pragma once

namespace Zendrik::Shared {

// Of a card of the album.
enum class CollectionItemRarity { Common, Uncommon, Rare, Epic, Legendary, EpicUntradeable, LegendaryUntradeable };

}  // namespace Zendrik::Shared
