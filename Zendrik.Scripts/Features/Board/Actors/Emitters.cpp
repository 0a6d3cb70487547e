/*
 * Runs particle effects frame by frame and raises Complete when no particles are left. The plain
 * emitter only watches its particle system; the targeted one also emits the particles and steers
 * them. In both, Update does nothing until Play sets _isPlaying.
 */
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
  // Cleared before the event, so a listener can already call Play again.
  _isPlaying = false;
  Complete.Raise();
}

// The particles start at Root.
void EmitterMono::SetRootXZPosition(const Vector3& position) const {
  Root->SetPosition(position);
  // SetPosition also changed the height, so put the default back.
  SetDefaultRootLocalY();
}

void EmitterMono::SetDefaultRootLocalY() const {
  const Vector3 local = Root->Local().Position;
  Root->SetLocalPosition({local.X, DefaultRootPosition.Y, local.Z});
}

void EmitterMono::SetDefaultRootLocalPosition() const {
  Root->SetLocalPosition(DefaultRootPosition);
}

// From now on, Update lets one particle start in each frame.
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
  if (_emitCount > 0) {  // some particles haven't started yet
    --_emitCount;
    // Must come before the check for an empty system, which would otherwise end the effect in its
    // first frame.
    Particle->Emit(1);
  }
  for (Engine::Particle& particle : Particle->Particles) MoveParticle(particle);

  const bool haveAllDisappeared = Particle->Particles.empty();
  if (haveAllDisappeared) Stop();
}

void EmitterToTargetMono::MoveParticle(Engine::Particle& particle) const {
  if (!_to) return;
  const Vector3 goal = _to->Position() + Offset;
  // With a frame of 1/60 s, SpeedModifer 30 and a curve value of 1, this is 0.5 units.
  const float distance = Engine::Time::Delta() * SpeedModifer * Speed.At(particle.Age());
  particle.Position = MoveTowards(particle.Position, goal, distance);

  // A particle that has arrived becomes invisible until its life ends.
  const Vector3 rest = particle.Position - goal;
  // This compares the squared distance, so the limit is about 0.03 units.
  const bool hasArrived = Dot(rest, rest) <= 0.001f;
  if (hasArrived) particle.Size = 0;
}

}  // namespace Zendrik::Game
