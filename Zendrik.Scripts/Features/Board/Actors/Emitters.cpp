#include "Zendrik.Scripts/Features/Board/Actors/Emitters.h"

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<EmitterMono, EmitterToTargetMono> classes;

}  // namespace

void EmitterMono::Play(Engine::Object*) {
  _isPlaying = true;
  Particle->Play();
}

void EmitterMono::Update() {
  if (!_isPlaying || !Particle->Particles.empty()) return;
  _isPlaying = false;
  Complete.Raise();
}

void EmitterMono::SetRootXZPosition(const Vector3& position) const {
  Root->SetPosition(position);
  SetDefaultRootLocalY();
}

void EmitterMono::SetDefaultRootLocalY() const {
  const Vector3 local = Root->Local().Position;
  Root->SetLocalPosition({local.X, DefaultRootPosition.Y, local.Z});
}

void EmitterMono::SetDefaultRootLocalPosition() const {
  Root->SetLocalPosition(DefaultRootPosition);
}

void EmitterToTargetMono::Play(Engine::Object* target) {
  if (_isPlaying) return;
  _to = target;
  _emitCount = Count;
  EmitterMono::Play(target);
}

void EmitterToTargetMono::Stop() {
  _isPlaying = false;
  Particle->Stop();
  Particle->Clear();
  Complete.Raise();
}

void EmitterToTargetMono::Update() {
  if (!_isPlaying) return;
  if (_emitCount > 0) {
    --_emitCount;
    Particle->Emit(1);
  }
  for (Engine::Particle& particle : Particle->Particles) MoveParticle(particle);
  if (Particle->Particles.empty()) Stop();
}

void EmitterToTargetMono::MoveParticle(Engine::Particle& particle) const {
  if (!_to) return;
  const Vector3 goal = _to->Position() + Offset;
  particle.Position =
      MoveTowards(particle.Position, goal, Engine::Time::Delta() * SpeedModifer * Speed.At(particle.Age()));
  if (Dot(particle.Position - goal, particle.Position - goal) <= 0.001f) particle.Size = 0;
}

}  // namespace Zendrik::Game
