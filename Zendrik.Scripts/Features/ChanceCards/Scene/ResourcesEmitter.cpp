#include "Zendrik.Scripts/Features/ChanceCards/Scene/ResourcesEmitter.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Sprite.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ResourcesEmitter> classes;

}  // namespace

// Starts to send icons from an object in the scene, such as a card, to an object of the interface. Update lets the
// icons fly, and calls hitCallback for each icon that arrives.
void ResourcesEmitter::SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite,
                                          const Engine::Object& from, const Engine::Object& to, int amount,
                                          std::function<void()> hitCallback) {
  const float size = sprite->Size.X / ParticleSizeCorrection;  // from pixels to the scene's units
  ResourcesParticles->Sprite = sprite;
  ResourcesParticles->Size = {size, size};
  ResourcesParticles->Owner().SetPosition(from.Position());

  // The position of `to` is given in pixels on the screen. The icons fly to the place in the scene that the camera sees
  // at this position, as far away as the place where they start.
  const float distance = camera.WorldToScreenPoint(from.Position()).Z;
  _targetPosition = camera.ScreenToWorldPoint({to.Position().X, to.Position().Y, distance});

  _hitCallback = std::move(hitCallback);
  _toEmit = _toHit = amount;
  _untilNext = 0;  // the first icon starts at once
  _isStarted = true;
}

// Lets the icons start one after the other, moves them to their target, and calls hitCallback for each that arrives.
void ResourcesEmitter::Update() {
  if (!_isStarted) return;

  // Send out the icons that are due. In a long frame, these may be several.
  _untilNext -= Engine::Time::Delta();
  while (_toEmit > 0 && _untilNext <= 0) {
    ResourcesParticles->Emit(1);
    --_toEmit;
    _untilNext += RepeatIntervalSpawn;
  }

  // Icons from an earlier call of SpawnBurstResource may arrive, too. Even so, hitCallback is called only as often as
  // the last call has asked for.
  for (int arrived = MoveIcons(); arrived > 0 && _toHit > 0; --arrived) {
    --_toHit;
    if (_hitCallback) _hitCallback();
  }

  const bool isOver = _toEmit <= 0 && !ResourcesParticles->IsAlive();
  if (!isOver) return;
  _isStarted = false;
  OnComplete.Raise();
}

// Moves all icons towards the target, and returns how many have arrived in this frame.
int ResourcesEmitter::MoveIcons() {
  int arrived = 0;
  for (Engine::Particle& particle : ResourcesParticles->Particles) {
    const bool hasArrivedBefore = particle.RemainingLifetime <= 0;
    if (hasArrivedBefore) continue;

    // In each frame, the icon covers a part of the way that is left. This part becomes larger with the icon's age.
    const float part = TrophyParticlePositionControl.At(particle.Age());
    particle.Position = Lerp(particle.Position, _targetPosition, std::clamp(part, 0.0f, 1.0f));
    const bool hasArrived = part > EndProgressThreshold;
    if (hasArrived) {
      particle.RemainingLifetime = 0;  // so that it disappears
      ++arrived;
    }
  }
  return arrived;
}

}  // namespace Zendrik::Game
