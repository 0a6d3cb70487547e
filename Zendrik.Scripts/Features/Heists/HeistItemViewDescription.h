/*
 * Tells which icon a kind of heist card has; HeistScreenPresenter::Init looks it up by kind.
 */
#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

struct HeistItemViewDescription : ViewDescription {
  SpriteReference Icon;

  static constexpr Members<&HeistItemViewDescription::Icon> DeclareFields;
};

}  // namespace Zendrik::Game
