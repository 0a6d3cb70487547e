#include "Zendrik.Scripts/Features/ChanceCards/Scene/ResourcesEmitter.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Sprite.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ResourcesEmitter> classes;

// Icons fly through the scene, but to an object of the interface (`target`). Returns the place in the scene that the
// player sees behind this object. It is as far from the camera as `start`.
Vector3 PlaceInSceneBehind(const Engine::Object& target, const Engine::Camera& camera, const Vector3& start) {
  const float distance = camera.WorldToScreenPoint(start).Z;
  const Vector3 pixel = target.Position();  // the position of an object of the interface is given in pixels
  return camera.ScreenToWorldPoint({pixel.X, pixel.Y, distance});
}

}  // namespace

// Lets icons fly from an object in the scene, such as a card, to an object of the interface. Update moves them, and
// calls hitCallback for each icon that arrives.
void ResourcesEmitter::SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite,
                                          const Engine::Object& from, const Engine::Object& to, int amount,
                                          std::function<void()> hitCallback) {
  const float size = sprite->Size.X / ParticleSizeCorrection;  // from pixels to the scene's units
  ResourcesParticles->Sprite = sprite;
  ResourcesParticles->Size = {size, size};
  ResourcesParticles->Owner().SetPosition(from.Position());

  // The icons fly through the scene, to the place that the player sees behind `to`.
  _targetPosition = PlaceInSceneBehind(to, camera, from.Position());

  _hitCallback = std::move(hitCallback);
  _toEmit = amount;  // how many icons have yet to start
  _toHit = amount;   // how many have yet to arrive
  _untilNext = 0;    // the first icon starts at once
  _isStarted = true;
}

// In a long frame, several icons may be due.
void ResourcesEmitter::SendDueIcons() {
  _untilNext -= Engine::Time::Delta();
  while (_toEmit > 0 && _untilNext <= 0) {
    ResourcesParticles->Emit(1);
    --_toEmit;
    _untilNext += RepeatIntervalSpawn;
  }
}

// Icons of a prize fly from a card to the list of prizes.
void ResourcesEmitter::Update() {
  if (!_isStarted) return;
  SendDueIcons();

  // Icons of an earlier prize may still be flying. They count like the new ones, but hitCallback isn't called more
  // often than this prize has icons (_toHit).
  for (int arrived = MoveIcons(); arrived > 0 && _toHit > 0; --arrived) {
    --_toHit;
    if (_hitCallback) _hitCallback();
  }

  const bool isOver = _toEmit <= 0 && !ResourcesParticles->IsAlive();
  if (!isOver) return;
  _isStarted = false;
  OnComplete.Raise();
}

int ResourcesEmitter::MoveIcons() {
  int arrived = 0;
  for (Engine::Particle& particle : ResourcesParticles->Particles) {
    const bool hasArrivedBefore = particle.RemainingLifetime <= 0;
    if (hasArrivedBefore) continue;

    // In each frame, the icon covers this part of the way that is left.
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
