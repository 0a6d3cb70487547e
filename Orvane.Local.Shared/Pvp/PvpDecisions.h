/*
 * Defines the choices in an encounter as static items, each with a string id.
 */
#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

using PvpDecisionDescription = StaticItem<struct PvpDecisions>;
struct PvpDecisions : Enum<PvpDecisionDescription> {
  PvpDecisionDescription Attack{"attack", *this};
  // Avoids the fight only if both sides choose it.
  PvpDecisionDescription Greet{"greet", *this};
};

}  // namespace Zendrik::Shared
