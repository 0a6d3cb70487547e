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
  // A quick click is over within one frame.
  return (Finger0().IsPressed() || Engine::Input::WasTouched()) && !Engine::Input::Actions().Finger1Touch.IsPressed();
}

float InputService::GetZoomDelta() const {
  const Engine::InputActions& actions = Engine::Input::Actions();
  return actions.Finger1Touch.IsPressed() ? Distance(GetTouchPosition(), actions.Finger1Position.Value()) : 0;
}

bool InputService::IsPointerOverUIRaycast() const {
  return _module && Engine::EventSystem::IsOverInterface(GetTouchPosition());
}

bool InputService::IsOnScreen() const {
  std::vector<Engine::PointerHit> hits;
  Engine::EventSystem::RaycastAll(GetTouchPosition(), hits);
  return !std::ranges::all_of(hits, &Engine::PointerHit::IsInScene);
}

void InputService::SetActiveInput(bool isActive) {
  if (_module) _module->SetEnabled(isActive);
}

}  // namespace Zendrik::Game
