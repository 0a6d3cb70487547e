#pragma once

#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// The location that has opened and that the player has yet to visit. A service of the session.
struct NewLocationModel {
  Tools::Property<int> NewLocationIndex{-1};             // of its path; -1 until one is found
  AssetManagement::AssetLoader<Engine::Sprite> Sprites;  // of the icon
  Tools::Property<Engine::Ref<Engine::Sprite>> LocationIcon;
  Tools::Property<std::string> LocationName;  // a term
  // The player has chosen to stay. Whoever tells its observers of false has the location offered again.
  Tools::Property<bool> LocationSwitchRejected;
};

}  // namespace Zendrik::Game
