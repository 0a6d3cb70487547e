#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Zendrik::Game {

// A thing that does nothing but is touched all the same: a tap plays its clip. The collider may lie on a child.
struct AnswersTaps : Engine::Component, Engine::IPointerClickHandler {
  Engine::Signal<> Tapped;

  void OnPointerClick(Engine::PointerEvent& event) override;
};

}  // namespace Zendrik::Game
