#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"
#include "Orvane.Local.Shared/Users/GenderType.h"

namespace Zendrik::Shared {

// The player's state refers to the genders by id or position.
struct GenderRules {
  GenderType Type;
};
using GenderDescription = StaticItem<struct Genders, GenderRules>;
struct Genders : Enum<GenderDescription> {
  GenderDescription Male{"male", *this, {GenderType::Male}};
  GenderDescription Female{"female", *this, {GenderType::Female}};
};

}  // namespace Zendrik::Shared
