#pragma once

#include <functional>

#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

// Sends icons, one after the other, from a place in the world to a place in the interface.
class ResourcesEmitter : public Engine::Component {
 public:
  // Its lifetime and first speed are authored.
  Ref<Engine::ParticleSystem> ResourcesParticles;
  // By a particle's age: the share of the rest of its way that it goes in a frame.
  Curve TrophyParticlePositionControl = Curve::Ease();
  float EndProgressThreshold = 0.9f;   // above it, the particle has arrived
  float RepeatIntervalSpawn = 0.075f;  // seconds
  float ParticleSizeCorrection = 340;  // a sprite's pixels for each unit

  // Nothing is left of a burst.
  Framework::Event<> OnComplete;

  // Calls back as each arrives. What is still under way of the burst before joins this one.
  void SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite, const Engine::Object& from,
                          const Engine::Object& to, int amount, std::function<void()> hitCallback);

  void Update() override;

  using Self = ResourcesEmitter;
  static constexpr Members<&Self::ResourcesParticles, &Self::TrophyParticlePositionControl, &Self::EndProgressThreshold,
                           &Self::RepeatIntervalSpawn, &Self::ParticleSizeCorrection>
      DeclareFields{};

 private:
  // How many have arrived.
  int Steer();

  Vector3 _targetPosition;
  std::function<void()> _hitCallback;
  int _toEmit = 0, _toHit = 0;
  float _untilNext = 0;
  bool _isStarted = false;
};

}  // namespace Zendrik::Game
