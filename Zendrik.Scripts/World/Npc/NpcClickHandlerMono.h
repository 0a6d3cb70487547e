/*
 * Raises a signal without arguments as soon as the pointer goes down on the object, not on
 * release.
 */
#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Zendrik::Game {

class NpcClickHandlerMono : public Engine::Component, public Engine::IPointerDownHandler {
 public:
  Engine::Signal<> OnClick;

  void OnPointerDown(Engine::PointerEvent&) override { OnClick.Raise(); }
};

}  // namespace Zendrik::Game
