#pragma once

#include "Engine/Objects/Entity.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

class UserCharacterMono;

// What the panels of the HUD need to know about the board. It is a service of the session, so it also exists while no
// board is loaded.
class IHudBoard {
 public:
  virtual ~IHudBoard() = default;

  virtual const Tools::Property<bool>& IsLoaded() const = 0;
  virtual Engine::Ref<UserCharacterMono> Character() const = 0;  // null while no board is loaded
  // Returns true while the board shows something, such as a step or its reward.
  virtual bool IsStepPlaying() const = 0;
};

}  // namespace Zendrik::Game
