#pragma once

#include <functional>

#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

// Lets icons of a prize fly, one after the other, from a card to the place on the screen where the prize is counted.
class ResourcesEmitter : public Engine::Component {
 public:
  Ref<Engine::ParticleSystem> ResourcesParticles;  // its particles are the icons
  // How fast an icon flies, from its start (time 0) to the end of its life (time 1). With a value of 0.5, the icon
  // covers half of the way that is left in one frame.
  Curve TrophyParticlePositionControl = Curve::Ease();
  float EndProgressThreshold = 0.9f;   // when the curve is above this value, the icon has arrived
  float RepeatIntervalSpawn = 0.075f;  // seconds between two icons
  float ParticleSizeCorrection = 340;  // how many pixels of the picture make one unit in the scene

  Framework::Event<> OnComplete;  // raised when the last icon has disappeared

  // Calls hitCallback for each icon that arrives. Icons of an earlier call that are still flying now fly to the new
  // target, too.
  void SpawnBurstResource(const Engine::Camera& camera, Ref<Engine::Sprite> sprite, const Engine::Object& from,
                          const Engine::Object& to, int amount, std::function<void()> hitCallback);

  void Update() override;

  using Self = ResourcesEmitter;
  static constexpr Members<&Self::ResourcesParticles, &Self::TrophyParticlePositionControl, &Self::EndProgressThreshold,
                           &Self::RepeatIntervalSpawn, &Self::ParticleSizeCorrection>
      DeclareFields{};

 private:
  void SendDueIcons();
  int MoveIcons();

  Vector3 _targetPosition;
  std::function<void()> _hitCallback;
  int _toEmit = 0, _toHit = 0;  // how many icons have yet to start, and how many to arrive
  float _untilNext = 0;         // seconds until the next icon starts
  bool _isStarted = false;
};

}  // namespace Zendrik::Game
