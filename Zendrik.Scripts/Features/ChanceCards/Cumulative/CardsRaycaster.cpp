/*
 * Turns a new touch on the screen into a click on the chance card under the finger, checked at
 * each tick while picking is enabled.
 */
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CardsRaycaster.h"

#include "Engine/Input/Input.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {
namespace {

const Services<CardsRaycaster> services;

}  // namespace

void CardsRaycaster::ScopeTick() {
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!_isEnabled || !camera || !Engine::Input::WasTouched()) return;

  // The nearest thing in the scene under the finger.
  const auto hit = Engine::Raycast(camera->ScreenPointToRay(_input.GetTouchPosition()), camera->CullingMask);
  if (!hit) return;
  // The nearest object may have no card component, and then it blocks the touch for a card behind
  // it.
  auto* const card = hit->Collider->Owner().Find<ChanceCard3DViewComponent>();
  if (card) card->Click();
}

}  // namespace Zendrik::Game
