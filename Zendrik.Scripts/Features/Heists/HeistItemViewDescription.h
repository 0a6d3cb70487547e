#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// How one kind of card looks in a heist.
struct HeistItemViewDescription : ViewDescription {
  SpriteReference Icon;

  static constexpr Members<&HeistItemViewDescription::Icon> DeclareFields;
};

}  // namespace Zendrik::Game
