#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<WeaponMonoContainer> classes;

float SecondsPerFrame() {
  const int rate = Engine::Time::TargetFrameRate();
  return 1.0f / static_cast<float>(rate > 0 ? rate : 60);
}

Vector3 InsideUnitDisc() {
  const float radius = std::sqrt(Engine::Random::Value());
  const float angle = Engine::Random::Range(0.0f, 2 * std::numbers::pi_v<float>);
  return {radius * std::cos(angle), radius * std::sin(angle), 0};
}

}  // namespace

void WeaponMonoContainer::DeclareFields(Framework::Fields<WeaponMonoContainer> fields) {
  using Self = WeaponMonoContainer;
  Members<&Self::GameObjectWeapon, &Self::ParentLeftHand, &Self::AdditionalEquipment, &Self::RigidbodyWeapon,
          &Self::MuzzleParticles, &Self::WeaponAnimationFire, &Self::HitParticles, &Self::IsSpawnProjectileAnimation,
          &Self::ProjectileTransform, &Self::SpawnOffsetRadius, &Self::ProjectileParticles,
          &Self::ReloadProjectileGameObject, &Self::ReserveProjectileParticles,
          &Self::PvpProjectileTargetReachedDistance, &Self::ProjectileMesh, &Self::ProjectileMaterial,
          &Self::SpeedProjectile, &Self::DeathProjectileMultiplier>()(fields);
}

void WeaponMonoContainer::OnCreated() {
  if (!RigidbodyWeapon) RigidbodyWeapon = Owner().Find<Engine::RigidBody>();
}

void WeaponMonoContainer::OnEnabled() {
  if (!ReserveProjectileParticles) return;
  // The system may become active after this component.
  ReserveProjectileParticles->Burst = ReserveProjectileParticles->MaxParticles;
  ReserveProjectileParticles->PlaysAutomatically = true;
  ReserveProjectileParticles->Play();
}

// Its equipment hangs elsewhere on the character.
void WeaponMonoContainer::OnDestroyed() {
  if (AdditionalEquipment) Engine::Destroy(*AdditionalEquipment);
}

void WeaponMonoContainer::WeaponAttack(ICharacterObject& target, bool isPvp) {
  _target = target;
  _isPvp = isPvp;
  if (MuzzleParticles) MuzzleParticles->Play();
  if (WeaponAnimationFire) WeaponAnimationFire->Play();
}

void WeaponMonoContainer::SpawnVisualProjectile() {
  if (!_target) return;
  // Placed there, not handed over: a target goes back to its pool with all that is below it.
  if (!_isPvp && HitParticles) {
    HitParticles->Owner().SetPosition(AimPoint());
    HitParticles->Owner().SetRotation(_target->LandingObjectTransform().Rotation());
    HitParticles->Play();
  }
  if (!ProjectileParticles) return;
  UseReserve();
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(false);

  const Engine::Object& muzzle = ProjectileTransform ? *ProjectileTransform : Owner();
  const Vector3 offset = muzzle.Rotation() * InsideUnitDisc() * SpawnOffsetRadius;
  const Vector3 start = muzzle.Position() + offset, way = AimPoint() + offset - start;
  std::vector<Engine::Particle>& particles = ProjectileParticles->Particles;
  const std::size_t before = particles.size();
  ProjectileParticles->Emit(1);
  if (particles.size() > before) {
    const float distance = Length(way), seconds = SpeedProjectile > 0 ? distance / SpeedProjectile : 0;
    Engine::Particle& projectile = particles.back();
    projectile.Position = start;
    projectile.Velocity = {};
    projectile.Turn = Engine::Rotation::Looking(way).ToEuler();
    projectile.StartLifetime = projectile.RemainingLifetime = seconds + SecondsPerFrame() * DeathProjectileMultiplier;
    projectile.Seed = ++_shots;
    const float reached = _isPvp && distance > 0 ? 1 - PvpProjectileTargetReachedDistance / distance : 1;
    _flights[projectile.Seed] = {start, offset, seconds, reached};
  }
  OnSpawnProjectileEvent.Raise();
}

void WeaponMonoContainer::UseReserve() const {
  if (!ReserveProjectileParticles) return;
  std::vector<Engine::Particle>& reserve = ReserveProjectileParticles->Particles;
  if (reserve.size() > 1) reserve.erase(reserve.begin() + Engine::Random::Range(0, static_cast<int>(reserve.size())));
}

void WeaponMonoContainer::Update() {
  if (_flights.empty()) return;
  if (!_target) return _flights.clear();
  for (Engine::Particle& projectile : ProjectileParticles->Particles) {
    const auto found = _flights.find(projectile.Seed);
    if (found == _flights.end()) continue;
    const ParticleData& flight = found->second;
    const float flown = projectile.StartLifetime - projectile.RemainingLifetime;
    const float share = flight.FlightSeconds > 0 ? flown / flight.FlightSeconds : 1;
    if (_isPvp && share > flight.PvpProjectileTargetReachedT) projectile.Size = 0;
    projectile.Position = Lerp(flight.StartPosition, AimPoint() + flight.RandomSpawnOffset, std::min(share, 1.0f));
  }
  if (!ProjectileParticles->Particles.empty()) return;
  _flights.clear();
  if (ProjectileMesh && ProjectileMaterial) {
    const Engine::Object& muzzle = ProjectileTransform ? *ProjectileTransform : Owner();
    _target->SetHitProjectile(*ProjectileMesh, *ProjectileMaterial, muzzle.Position());
  }
}

void WeaponMonoContainer::ReloadProjectile() const {
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(true);
}

void WeaponMonoContainer::ChangeWeaponVisibility(bool isVisible) const {
  if (GameObjectWeapon) GameObjectWeapon->SetActive(isVisible);
}

void WeaponMonoContainer::EnablePhysics(float floor) const {
  if (!RigidbodyWeapon) return;
  RigidbodyWeapon->IsKinematic = false;
  RigidbodyWeapon->Floor = floor;
  RigidbodyWeapon->Velocity = {};
  RigidbodyWeapon->AddImpulse(Owner().Rotation() * Vector3{1, 0, 0});
}

void WeaponMonoContainer::DisablePhysics() const {
  if (RigidbodyWeapon) RigidbodyWeapon->IsKinematic = true;
}

}  // namespace Zendrik::Game
