#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// What the controllers of one of the base's states tell each other.
struct BuilderFinishModel {
  // Something plays that must not be cut short.
  Tools::Property<bool> IsBuilderBlocked;
};

}  // namespace Zendrik::Game
