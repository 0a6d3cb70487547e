#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// A chest of a base that raids can damage.
struct RaidChestDescription : StaticItem<struct RaidChests> {
  using StaticItem::StaticItem;

  static constexpr int MaxDamage = 5;
};

struct RaidChests : Enum<RaidChestDescription> {
  RaidChestDescription First{"0", *this};
  RaidChestDescription Second{"1", *this};
  RaidChestDescription Third{"2", *this};
  RaidChestDescription Fourth{"3", *this};
};

}  // namespace Zendrik::Shared
