#pragma once

#include <string>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Text that the player types.
class InputField : public Component {
 public:
  Signal<> Selected;
  Signal<const std::string&> Changed;
  Signal<const std::string&> Submitted;
};

}  // namespace Engine
