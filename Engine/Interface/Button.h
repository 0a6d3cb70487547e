#pragma once

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

class Button : public Component {
 public:
  Signal<> Clicked;
};

}  // namespace Engine
