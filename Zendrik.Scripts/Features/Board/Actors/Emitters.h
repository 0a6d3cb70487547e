#pragma once

#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Chooses the sound.
enum class EmitterRarityType { Common, Rare, Unique };

// Plays a particle system where it is, and tells when nothing of it is left.
class EmitterMono : public Engine::Component {
 public:
  EmitterRarityType RarityType = EmitterRarityType::Common;
  Ref<Engine::ParticleSystem> Particle;
  Ref<Engine::Object> Root;
  Vector3 DefaultRootPosition{0, 0.3f, 0};

  Framework::Event<> Complete;

  bool IsPlaying() const { return _isPlaying; }
  virtual void Play(Engine::Object* target);

  // A place in the world, at the root's usual height.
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

// Emits one particle in each frame, and flies them all to the target.
class EmitterToTargetMono : public EmitterMono {
 public:
  Vector3 Offset;           // from the target
  float SpeedModifer = 30;  // units in a second where the curve is at 1
  int Count = 20;
  Curve Speed;  // over a particle's age

  // Ignored while it plays.
  void Play(Engine::Object* target) override;
  void Stop();

  void Update() override;
  using Self = EmitterToTargetMono;
  static constexpr MembersAfter<EmitterMono, &Self::Offset, &Self::SpeedModifer, &Self::Count, &Self::Speed>
      DeclareFields{};

 private:
  void MoveParticle(Engine::Particle& particle) const;

  Ref<Engine::Object> _to;
  int _emitCount = 0;  // those that are still to come
};

}  // namespace Zendrik::Game
