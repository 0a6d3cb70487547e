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

// Returns true while exactly one finger touches the screen.
bool InputService::IsTouching() const {
  // A quick click can begin and end within one frame. IsPressed is then false already, but WasTouched still returns
  // true.
  const bool isFirstTouching = Finger0().IsPressed() || Engine::Input::WasTouched();
  const bool isSecondTouching = Engine::Input::Actions().Finger1Touch.IsPressed();
  return isFirstTouching && !isSecondTouching;
}

// Returns the distance between two fingers, or 0 if there is no second finger.
float InputService::GetZoomDelta() const {
  const Engine::InputActions& actions = Engine::Input::Actions();
  if (!actions.Finger1Touch.IsPressed()) return 0;
  return Distance(GetTouchPosition(), actions.Finger1Position.Value());
}

bool InputService::IsPointerOverUIRaycast() const {
  return _module && Engine::EventSystem::IsOverInterface(GetTouchPosition());
}

// Returns true if the finger is on something that lies over the scene, and not only on the scene itself.
bool InputService::IsOnScreen() const {
  std::vector<Engine::PointerHit> hits;
  Engine::EventSystem::RaycastAll(GetTouchPosition(), hits);
  return !std::ranges::all_of(hits, &Engine::PointerHit::IsInScene);
}

void InputService::SetActiveInput(bool isActive) {
  if (_module) _module->SetEnabled(isActive);
}

}  // namespace Zendrik::Game
