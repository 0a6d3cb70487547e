#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// The id of a stash, such as "afk_stash", where the player's mine keeps supply. Each player has one for each id.
struct StashTypeDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<StashTypeDescription>) {}
};

}  // namespace Zendrik::Shared
