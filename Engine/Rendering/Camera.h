#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {

// Looks at the scene.
struct Camera : Component {
  int Renderer = 0;  // which of the pipeline's draws what it sees
};

}  // namespace Engine
