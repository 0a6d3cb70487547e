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

// Called in each frame: raises the event Complete when the last particle has disappeared.
void EmitterMono::Update() {
  if (!_isPlaying || !Particle->Particles.empty()) return;
  _isPlaying = false;
  Complete.Raise();
}

// Lets the particles start from a place in the world, but at their usual height.
void EmitterMono::SetRootXZPosition(const Vector3& position) const {
  Root->SetPosition(position);
  SetDefaultRootLocalY();
}

// Puts the start of the particles back to its usual height above the object to which it belongs.
void EmitterMono::SetDefaultRootLocalY() const {
  const Vector3 local = Root->Local().Position;
  Root->SetLocalPosition({local.X, DefaultRootPosition.Y, local.Z});
}

void EmitterMono::SetDefaultRootLocalPosition() const {
  Root->SetLocalPosition(DefaultRootPosition);
}

// Starts to send particles to the target: from now on, Update lets one of them start in each frame. Does nothing if
// particles are still flying.
void EmitterToTargetMono::Play(Engine::Object* target) {
  if (_isPlaying) return;
  _to = target;
  _emitCount = Count;
  EmitterMono::Play(target);
}

// Removes all particles at once, and raises the event Complete, because none are left.
void EmitterToTargetMono::Stop() {
  _isPlaying = false;
  Particle->Stop();
  Particle->Clear();
  Complete.Raise();
}

// Called in each frame. Lets one more particle start if some of them (_emitCount) haven't started yet, and moves all
// that are flying towards the target.
void EmitterToTargetMono::Update() {
  if (!_isPlaying) return;
  if (_emitCount > 0) {
    --_emitCount;
    Particle->Emit(1);
  }
  for (Engine::Particle& particle : Particle->Particles) MoveParticle(particle);

  const bool haveAllDisappeared = Particle->Particles.empty();
  if (haveAllDisappeared) Stop();
}

// Moves one particle towards the target. The particle's speed depends on its age.
void EmitterToTargetMono::MoveParticle(Engine::Particle& particle) const {
  if (!_to) return;
  const Vector3 goal = _to->Position() + Offset;
  const float distance = Engine::Time::Delta() * SpeedModifer * Speed.At(particle.Age());
  particle.Position = MoveTowards(particle.Position, goal, distance);

  // A particle that has arrived becomes invisible until its life ends.
  const Vector3 rest = particle.Position - goal;
  const bool hasArrived = Dot(rest, rest) <= 0.001f;
  if (hasArrived) particle.Size = 0;
}

}  // namespace Zendrik::Game
