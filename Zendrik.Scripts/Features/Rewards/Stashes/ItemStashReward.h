#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// The kinds of items on a reward screen. They are shown in this order.
enum class RewardViewType { Event = 10, Counter = 20, Pack = 30 };

// An item on a reward screen, such as 50 energy or a pack of cards.
struct ItemStashReward {
  Ref<Game::ViewDescription> ViewDescription{};
  Ref<Engine::Sprite> Icon{};
  std::int64_t Value = 0;  // how much the counter has increased; or how many packs there are, but 0 for a single pack
  std::int64_t CardsAmount = 0;  // how many cards are in one pack
  std::optional<int> Rarity{};
  RewardViewType ViewType = RewardViewType::Counter;
  int Level = 0;

  // Returns the id of the counter, the event or the pack.
  std::string_view Id() const { return ViewDescription ? ViewDescription->Id() : std::string_view(); }
};
using StashItems = std::vector<ItemStashReward>;

struct IconStashSettings {
  IconSizeType CounterIconSize = IconSizeType::Large;
  IconSizeType ItemPackIconSize = IconSizeType::Large;
};
using IIconSettings = IconStashSettings;

}  // namespace Zendrik::Game
