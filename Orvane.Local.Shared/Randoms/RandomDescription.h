#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// Each player has a random stream of their own for each of these ids, such as "raid_loot".
struct RandomDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<RandomDescription>) {}
};

}  // namespace Zendrik::Shared
