#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// How one thing of the configuration looks: a counter, an offer, a step of the story. Each has an asset of its own,
// whose address is the class and the id, "CounterViewDescription_supply"; see ViewDescriptionManager.
struct ViewDescription : DataAsset {
  // Of what it describes.
  std::string_view Id() const { return std::string_view(Name()).substr(Name().find('_') + 1); }
};

}  // namespace Zendrik::Game
