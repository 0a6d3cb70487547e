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

// Starts to send icons from an object in the scene, such as a card, to an object of the interface. Update lets the
// icons fly, and calls hitCallback for each icon that arrives.
void ResourcesEmitter::SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite,
                                          const Engine::Object& from, const Engine::Object& to, int amount,
                                          std::function<void()> hitCallback) {
  const float size = sprite->Size.X / ParticleSizeCorrection;  // from pixels to the scene's units
  ResourcesParticles->Sprite = sprite;
  ResourcesParticles->Size = {size, size};
  ResourcesParticles->Owner().SetPosition(from.Position());

  // The icons fly through the scene, to the place that the player sees behind the object of the interface.
  _targetPosition = PlaceInSceneBehind(to, camera, from.Position());

  // From now on, Update sends out the icons and moves them.
  _hitCallback = std::move(hitCallback);
  _toEmit = amount;  // how many icons have yet to start
  _toHit = amount;   // how many have yet to arrive
  _untilNext = 0;    // the first icon starts at once
  _isStarted = true;
}

// Sends out the icons that are due, one after the other. In a long frame, these may be several.
void ResourcesEmitter::SendDueIcons() {
  _untilNext -= Engine::Time::Delta();
  while (_toEmit > 0 && _untilNext <= 0) {
    ResourcesParticles->Emit(1);
    --_toEmit;
    _untilNext += RepeatIntervalSpawn;
  }
}

// Called in each frame. Icons of a prize fly from a card to the list of prizes. This function lets them start one after
// the other, moves them, and calls hitCallback for each icon that arrives.
void ResourcesEmitter::Update() {
  if (!_isStarted) return;
  SendDueIcons();

  // Call hitCallback for each icon that arrives, but not more often than this prize has icons (_toHit counts down).
  // Icons of an earlier prize may still be flying. They count like the new ones, because they now look the same and fly
  // to the same target.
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
