#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// What a player does on meeting another.
struct PvpDecisionDescription : StaticItem<struct PvpDecisions> {
  using StaticItem::StaticItem;
};

struct PvpDecisions : Enum<PvpDecisionDescription> {
  PvpDecisionDescription Attack{"attack", *this};
  PvpDecisionDescription Greet{"greet", *this};
};

}  // namespace Zendrik::Shared
