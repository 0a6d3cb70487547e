#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// Complete means that the player has done the quest, and Claimed that they have also collected its reward.
using QuestStateDescription = StaticItem<struct QuestStates>;
struct QuestStates : Enum<QuestStateDescription> {
  QuestStateDescription Inactive{"inactive", *this};
  QuestStateDescription Active{"active", *this};
  QuestStateDescription Complete{"complete", *this};
  QuestStateDescription Claimed{"claim", *this};
  QuestStateDescription Failed{"failed", *this};
};

}  // namespace Zendrik::Shared
