#pragma once

#include "Orvane.Framework/Replication/Enum.h"

namespace Zendrik::Shared {

using namespace Framework::Replication;

struct NoRules {};

// An item of a set that client and server both know from their code, with what the rules say about it. The order of the
// items is part of the format of whatever refers to them, so a new one goes to the end.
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
