#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// The chests of a base, which raids can damage.
struct RaidChestRules {
  static constexpr int MaxDamage = 5;
};
using RaidChestDescription = StaticItem<struct RaidChests, RaidChestRules>;
struct RaidChests : Enum<RaidChestDescription> {
  RaidChestDescription First{"0", *this};
  RaidChestDescription Second{"1", *this};
  RaidChestDescription Third{"2", *this};
  RaidChestDescription Fourth{"3", *this};
};

}  // namespace Zendrik::Shared
