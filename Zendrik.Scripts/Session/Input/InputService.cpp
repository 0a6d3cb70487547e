/*
 * Answers questions about the current touches from the engine's input actions, and asks the event
 * system what lies under the first finger. The module may be null.
 */
#include "Zendrik.Scripts/Session/Input/InputService.h"

#include <algorithm>
#include <vector>

#include "Engine/Input/EventSystem.h"
#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {
namespace {

const Engine::Services<InputService> services;

}  // namespace

InputService::InputService(Engine::InputModule* module) : _module(module) {}

bool InputService::IsTouching() const {
  // A quick click can begin and end within one frame. IsPressed is then false already.
  const bool isFirstTouching = Finger0().IsPressed() || Engine::Input::WasTouched();
  const bool isSecondTouching = Engine::Input::Actions().Finger1Touch.IsPressed();
  return isFirstTouching && !isSecondTouching;
}

// This is the current distance, not a change: 200 in one frame and 250 in the next mean that the
// fingers moved 50 apart.
float InputService::GetZoomDelta() const {
  const Engine::InputActions& actions = Engine::Input::Actions();
  if (!actions.Finger1Touch.IsPressed()) return 0;
  return Distance(GetTouchPosition(), actions.Finger1Position.Value());
}

bool InputService::IsPointerOverUIRaycast() const {
  return _module && Engine::EventSystem::IsOverInterface(GetTouchPosition());
}

bool InputService::IsOnButtonOrWindow() const {
  std::vector<Engine::PointerHit> hits;
  Engine::EventSystem::RaycastAll(GetTouchPosition(), hits);
  // One hit outside the scene is enough for true. Without hits, all_of is true and the result is
  // false.
  return !std::ranges::all_of(hits, &Engine::PointerHit::IsInScene);
}

void InputService::SetActiveInput(bool isActive) {
  if (_module) _module->SetEnabled(isActive);
}

}  // namespace Zendrik::Game
