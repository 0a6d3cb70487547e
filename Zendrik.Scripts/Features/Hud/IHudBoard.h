#pragma once

#include "Engine/Objects/Entity.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

class UserCharacterMono;

// The board as the panels see it. A service of the session.
class IHudBoard {
 public:
  virtual ~IHudBoard() = default;

  virtual const Tools::Property<bool>& IsLoaded() const = 0;
  // Null while it is not loaded.
  virtual Engine::Ref<UserCharacterMono> Character() const = 0;
  virtual bool IsStepPlaying() const = 0;
};

}  // namespace Zendrik::Game
