#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// The states of a quest. Complete means that the player has done it, and Claimed that they have also collected its
// reward.
using QuestStateDescription = StaticItem<struct QuestStates>;
struct QuestStates : Enum<QuestStateDescription> {
  QuestStateDescription Inactive{"inactive", *this};
  QuestStateDescription Active{"active", *this};
  QuestStateDescription Complete{"complete", *this};
  QuestStateDescription Claimed{"claim", *this};
  QuestStateDescription Failed{"failed", *this};
};

}  // namespace Zendrik::Shared
