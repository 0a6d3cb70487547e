#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// The id of a stash, such as "afk_stash". Each player has one such stash (StashData).
struct StashTypeDescription : Description {
  using Description::Description;

  static void DeclareFields(Fields<StashTypeDescription>) {}
};

}  // namespace Zendrik::Shared
