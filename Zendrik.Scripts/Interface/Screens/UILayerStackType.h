#pragma once

#include "Orvane.Framework/Text/EnumName.h"

namespace Zendrik::Game {

// The number is the sorting order of the layer's canvas. The order of a screen is added to it.
enum class UILayerStackType { BackLayer = -10, GameLayer = 0, ForeLayer = 99, EmergencyLayer = 999 };
Framework::FarMembers<UILayerStackType::BackLayer, UILayerStackType::ForeLayer, UILayerStackType::EmergencyLayer>
    DeclareFarMembers(UILayerStackType);

}  // namespace Zendrik::Game
