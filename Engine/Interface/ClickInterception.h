#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {

// While one is enabled beside a button, it gets the clicks, and the button's own listeners hear nothing.
struct ClickInterception : Component {
  Signal<> Clicked;
};

}  // namespace Engine
