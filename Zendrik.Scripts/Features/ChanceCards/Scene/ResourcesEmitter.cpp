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

void ResourcesEmitter::SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite,
                                          const Engine::Object& from, const Engine::Object& to, int amount,
                                          std::function<void()> hitCallback) {
  const float size = sprite->Size.X / ParticleSizeCorrection;
  ResourcesParticles->Sprite = sprite;
  ResourcesParticles->Size = {size, size};
  ResourcesParticles->Owner().SetPosition(from.Position());
  // On the screen, positions are pixels.
  const float distance = camera.WorldToScreenPoint(from.Position()).Z;
  _targetPosition = camera.ScreenToWorldPoint({to.Position().X, to.Position().Y, distance});
  _hitCallback = std::move(hitCallback);
  _toEmit = _toHit = amount;
  _untilNext = 0;
  _isStarted = true;
}

void ResourcesEmitter::Update() {
  if (!_isStarted) return;
  for (_untilNext -= Engine::Time::Delta(); _toEmit > 0 && _untilNext <= 0; _untilNext += RepeatIntervalSpawn) {
    ResourcesParticles->Emit(1);
    --_toEmit;
  }
  for (int arrived = Steer(); arrived > 0 && _toHit > 0; --arrived) {
    --_toHit;
    if (_hitCallback) _hitCallback();
  }
  if (_toEmit > 0 || ResourcesParticles->IsAlive()) return;
  _isStarted = false;
  OnComplete.Raise();
}

int ResourcesEmitter::Steer() {
  int arrived = 0;
  for (Engine::Particle& particle : ResourcesParticles->Particles) {
    if (particle.RemainingLifetime <= 0) continue;
    const float pull = TrophyParticlePositionControl.At(particle.Age());
    particle.Position = Lerp(particle.Position, _targetPosition, std::clamp(pull, 0.0f, 1.0f));
    if (pull <= EndProgressThreshold) continue;
    particle.RemainingLifetime = 0;
    ++arrived;
  }
  return arrived;
}

}  // namespace Zendrik::Game
