#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Lets the controllers of a base find out whether they may begin something new there.
struct BuilderFinishModel {
  // True while the base is playing something that nobody should interrupt.
  Tools::Property<bool> IsBuilderBlocked;
};

}  // namespace Zendrik::Game
