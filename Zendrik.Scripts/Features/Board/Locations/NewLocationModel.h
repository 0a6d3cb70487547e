#pragma once

#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// The new location: one to which the player may travel, but where they haven't been yet.
struct NewLocationModel {
  // The index of the location's path; -1 until a new location has been found.
  Tools::Property<int> NewLocationIndex{-1};
  AssetManagement::AssetLoader<Engine::Sprite> Sprites;  // loads the icon
  Tools::Property<Engine::Ref<Engine::Sprite>> LocationIcon;
  Tools::Property<std::string> LocationName;  // the key of the text
  // True if the player has answered in the popup that they want to stay where they are. After the next boss fight, this
  // is set to false, and the popup offers the location again.
  Tools::Property<bool> LocationSwitchRejected;
};

}  // namespace Zendrik::Game
