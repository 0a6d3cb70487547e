#pragma once

#include "Orvane.Framework/Replication/Enum.h"

namespace Zendrik::Shared {

using namespace Framework::Replication;

// For items that have nothing but an id.
struct NoRules {};

// An item of a fixed list, such as the ranks in a clan. These lists are a part of the code, and not of the
// configuration. Each item has an id, and may have further values, its rules:
//
//   struct RankRules {
//     int MaxCount;
//   };
//   using RankDescription = StaticItem<struct Ranks, RankRules>;
//   struct Ranks : Enum<RankDescription> {
//     RankDescription Leader{"leader", *this, {1}};
//     RankDescription Soldier{"soldier", *this, {30}};
//   };
//
//   RankDescription::Enum().Leader.MaxCount
//
// Data that is sent refers to an item by its position in the list, so a new item goes to the end.
template <class Items, class Rules = NoRules>
struct StaticItem : EnumItem, Rules {
  StaticItem(std::string id, EnumRegistry& registry, Rules rules = {})
      : EnumItem(std::move(id), registry), Rules(rules) {}

  static const Items& Enum() {
    static const Items items;
    return items;
  }
};

}  // namespace Zendrik::Shared
