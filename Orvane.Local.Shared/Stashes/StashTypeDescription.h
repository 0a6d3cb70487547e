#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// Nothing but an id, under which the player has a stash.
struct StashTypeDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<StashTypeDescription>) {}
};

}  // namespace Zendrik::Shared
