#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {

// Takes over the clicks of the button on the same object. While this component is enabled, a click raises its own
// `Clicked`, and not that of the button.
struct ClickInterception : Component {
  Signal<> Clicked;
};

}  // namespace Engine
