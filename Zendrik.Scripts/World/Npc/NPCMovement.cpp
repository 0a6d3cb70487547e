/*
 * Moves an object once along a spline, a step per frame. OnStarted listens for clicks, and the
 * first OnClick starts the Walk routine. `_hasWalked` is never reset, so later clicks do nothing.
 */
#include "Zendrik.Scripts/World/Npc/NPCMovement.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<NpcClickHandlerMono, NPCMovement> classes;

}  // namespace

void NPCMovement::DeclareFields(Framework::Fields<NPCMovement> fields) {
  fields("SplineContainer", &NPCMovement::_splineContainer);
  fields("MovingNpcTransform", &NPCMovement::_movingNpc);
  fields("Speed", &NPCMovement::_speed);
  fields("NpcClickHandler", &NPCMovement::_npcClickHandler);
  fields("Animator", &NPCMovement::_animator);
}

void NPCMovement::OnStarted() {
  _clicked = _npcClickHandler->OnClick.Listen(Framework::On<&NPCMovement::OnClick>(this));
}

void NPCMovement::OnClick() {
  if (_hasWalked) return;
  _hasWalked = true;
  StartRoutine(Walk());
}

Framework::Awaiter<> NPCMovement::Walk() {
  const Engine::Spline path = _splineContainer->InWorld();
  const float length = path.Length();
  float walked = 0;
  // A path of length zero skips the loop, so `share` is never a division by zero.
  while (walked < length) {
    // At 1.5 units per second, a frame of 0.02 seconds adds 0.03 units. The last step may pass the
    // end, so `share` may then be above 1.
    walked += _speed * Engine::Time::Delta();
    const float share = walked / length;
    // The character looks along the path, but neither up nor down.
    const Engine::Vector3 direction = path.Tangent(share);
    _movingNpc->SetPosition(path.Position(share));
    _movingNpc->SetRotation(Engine::Rotation::Looking({direction.X, 0, direction.Z}));
    _animator->SetBool("Movement", true);
    co_await Engine::NextFrame();
  }
  _movingNpc->SetActive(false);
}

}  // namespace Zendrik::Game
