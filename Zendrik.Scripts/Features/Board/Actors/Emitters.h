#pragma once

#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// How rare an award is.
enum class EmitterRarityType { Common, Rare, Unique };

// Plays a particle system, and raises the event Complete when its last particle has disappeared.
class EmitterMono : public Engine::Component {
 public:
  EmitterRarityType RarityType = EmitterRarityType::Common;
  Ref<Engine::ParticleSystem> Particle;
  Ref<Engine::Object> Root;
  Vector3 DefaultRootPosition{0, 0.3f, 0};

  Framework::Event<> Complete;

  bool IsPlaying() const { return _isPlaying; }
  virtual void Play(Engine::Object* target);

  // The height is always that of DefaultRootPosition.
  void SetRootXZPosition(const Vector3& position) const;
  void SetDefaultRootLocalY() const;
  void SetDefaultRootLocalPosition() const;

  void Update() override;
  void OnDisabled() override { _isPlaying = false; }
  using Self = EmitterMono;
  static constexpr Members<&Self::RarityType, &Self::Particle, &Self::Root, &Self::DefaultRootPosition> DeclareFields{};

 protected:
  bool _isPlaying = false;
};

// Sends particles to a target, such as the player's character.
class EmitterToTargetMono : public EmitterMono {
 public:
  Vector3 Offset;           // from the target's position to where the particles fly
  float SpeedModifer = 30;  // units per second, multiplied by the curve Speed
  int Count = 20;           // how many particles are sent
  Curve Speed;              // by a particle's age: 0 when it starts, 1 at the end of its life

  // Does nothing if earlier particles are still flying.
  void Play(Engine::Object* target) override;
  void Stop();

  void Update() override;
  using Self = EmitterToTargetMono;
  static constexpr MembersAfter<EmitterMono, &Self::Offset, &Self::SpeedModifer, &Self::Count, &Self::Speed>
      DeclareFields{};

 private:
  void MoveParticle(Engine::Particle& particle) const;

  Ref<Engine::Object> _to;
  int _emitCount = 0;  // how many particles have not started yet
};

}  // namespace Zendrik::Game
