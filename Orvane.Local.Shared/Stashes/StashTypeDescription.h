#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// The id of a stash, such as "afk_stash": a place where the player's mine keeps supply until they collect it. Each
// player has one stash for each of these ids (StashData).
struct StashTypeDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<StashTypeDescription>) {}
};

}  // namespace Zendrik::Shared
