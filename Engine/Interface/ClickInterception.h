#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {

// While this component is enabled, it takes the clicks of the button on the same object: `Clicked` is raised here, and
// not on the button.
struct ClickInterception : Component {
  Signal<> Clicked;
};

}  // namespace Engine
