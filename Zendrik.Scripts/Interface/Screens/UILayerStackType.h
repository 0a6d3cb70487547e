#pragma once

#include "Orvane.Framework/Text/EnumName.h"

namespace Zendrik::Game {

// The four stacks that screens lie on. The value is the stack's sorting order, to which a screen adds its own.
enum class UILayerStackType { BackLayer = -10, GameLayer = 0, ForeLayer = 99, EmergencyLayer = 999 };
Framework::FarMembers<UILayerStackType::BackLayer, UILayerStackType::ForeLayer, UILayerStackType::EmergencyLayer>
    DeclareFarMembers(UILayerStackType);

}  // namespace Zendrik::Game
