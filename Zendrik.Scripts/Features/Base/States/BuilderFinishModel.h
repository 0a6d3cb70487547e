#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Tells the controllers of a base whether they may begin something new there.
struct BuilderFinishModel {
  // Whether the base is playing something that nobody should interrupt.
  Tools::Property<bool> IsBuilderBlocked;
};

}  // namespace Zendrik::Game
