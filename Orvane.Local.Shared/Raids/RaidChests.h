#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// Every base has four chests, of which the player picks one in a raid. Each successful raid damages it a bit more.
struct RaidChestRules {
  static constexpr int MaxDamage = 5;  // a chest with this much damage is completely broken
};
using RaidChestDescription = StaticItem<struct RaidChests, RaidChestRules>;
struct RaidChests : Enum<RaidChestDescription> {
  RaidChestDescription First{"0", *this};
  RaidChestDescription Second{"1", *this};
  RaidChestDescription Third{"2", *this};
  RaidChestDescription Fourth{"3", *this};
};

}  // namespace Zendrik::Shared
