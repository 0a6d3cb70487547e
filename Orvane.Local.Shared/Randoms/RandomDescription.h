#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// The id of a random stream, such as "raid_loot". Each player has a stream of their own for each of these ids.
struct RandomDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<RandomDescription>) {}
};

}  // namespace Zendrik::Shared
