#pragma once

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Zendrik::Game {

// Tells when the player taps a character.
class NpcClickHandlerMono : public Engine::Component {
 public:
  Engine::Signal<> OnClick;
};

}  // namespace Zendrik::Game
