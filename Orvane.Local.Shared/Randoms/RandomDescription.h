#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// Names one of the player's random streams, whose state is the player's.
struct RandomDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<RandomDescription>) {}
};

}  // namespace Zendrik::Shared
