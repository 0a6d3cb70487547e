#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Shared by the controllers of a game state in which a base is shown.
struct BuilderFinishModel {
  // Whether the base is playing something that nobody should interrupt.
  Tools::Property<bool> IsBuilderBlocked;
};

}  // namespace Zendrik::Game
