#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Says how a thing of the configuration looks, such as a counter, an offer or a step of the story. Each description is
// an asset, whose name consists of its class and the id of the thing: "CounterViewDescription_supply" describes the
// counter "supply". ViewDescriptionManager loads them.
struct ViewDescription : DataAsset {
  // "supply" in the example above.
  std::string_view Id() const { return std::string_view(Name()).substr(Name().find('_') + 1); }
};

}  // namespace Zendrik::Game
