/*
 * Defines the card rarities, whose numeric order sets draw weights and basket keys.
 */
#pragma once

namespace Zendrik::Shared {

enum class CollectionItemRarity { Common, Uncommon, Rare, Epic, Legendary, EpicUntradeable, LegendaryUntradeable };
inline constexpr int RarityCount = 7;

}  // namespace Zendrik::Shared
