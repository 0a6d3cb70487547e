#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

struct BuilderFinishModel {
  // True while the base is playing something that nobody should interrupt.
  Tools::Property<bool> IsBuilderBlocked;
};

}  // namespace Zendrik::Game
