#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {

// Takes the clicks of the button on the same object while it is enabled: `Clicked` is raised here, and not on the
// button.
struct ClickInterception : Component {
  Signal<> Clicked;
};

}  // namespace Engine
