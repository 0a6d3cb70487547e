#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// In the order in which they are shown.
enum class RewardViewType { Event = 10, Counter = 20, Pack = 30 };

// One thing on a reward screen.
struct ItemStashReward {
  Ref<Game::ViewDescription> ViewDescription{};
  Ref<Engine::Sprite> Icon{};
  std::int64_t Value = 0;        // what a counter has gained; how many equal packs, with 0 for one
  std::int64_t CardsAmount = 0;  // in one pack
  std::optional<int> Rarity{};
  RewardViewType ViewType = RewardViewType::Counter;
  int Level = 0;

  // Of the counter, the event or the pack.
  std::string_view Id() const { return ViewDescription ? ViewDescription->Id() : std::string_view(); }
};
using StashItems = std::vector<ItemStashReward>;

struct IconStashSettings {
  IconSizeType CounterIconSize = IconSizeType::Large;
  IconSizeType ItemPackIconSize = IconSizeType::Large;
};
using IIconSettings = IconStashSettings;

}  // namespace Zendrik::Game
