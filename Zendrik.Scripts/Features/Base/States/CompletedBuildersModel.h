#pragma once

#include <string>

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// The finished base that the player has picked on the map for a visit.
struct CompletedBuildersModel {
  Tools::Property<std::string> ClickedBuilderId{"BUILDER_BASE_1"};
};

}  // namespace Zendrik::Game
