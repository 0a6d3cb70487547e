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

// The square root spreads the points evenly; without it, most would be near the middle.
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

// Spare projectiles, such as the arrows in a quiver, are particles.
void WeaponMonoContainer::OnEnabled() {
  if (!ReserveProjectileParticles) return;
  ReserveProjectileParticles->Burst = ReserveProjectileParticles->MaxParticles;  // all appear at once
  // If the particle system becomes active only later, it then plays by itself.
  ReserveProjectileParticles->PlaysAutomatically = true;
  ReserveProjectileParticles->Play();
}

// A part that hangs on the character's body, such as a quiver, isn't below the weapon in the scene, and so wouldn't be
// destroyed with it.
void WeaponMonoContainer::OnDestroyed() {
  if (AdditionalEquipment) Engine::Destroy(*AdditionalEquipment);
}

void WeaponMonoContainer::WeaponAttack(ICharacterObject& target, bool isPvp) {
  _target = target;
  _isPvp = isPvp;
  if (MuzzleParticles) MuzzleParticles->Play();
  if (WeaponAnimationFire) WeaponAnimationFire->Play();
}

// The effect of the hit is shown at once, and not only when the projectile arrives.
void WeaponMonoContainer::SpawnVisualProjectile() {
  if (!_target) return;  // it has been destroyed

  // In the arena, nothing is hit: the projectiles vanish before they reach the other player's character.
  if (!_isPvp) ShowHit();
  if (!ProjectileParticles) return;  // this weapon has no projectiles

  // For a crossbow, this means: one bolt less is in the quiver, none lies in the crossbow any more, and one flies to
  // the target.
  UseReserve();
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(false);
  LaunchProjectile();
  OnSpawnProjectileEvent.Raise();
}

void WeaponMonoContainer::ShowHit() const {
  if (!HitParticles) return;
  HitParticles->Owner().SetPosition(AimPoint());
  HitParticles->Owner().SetRotation(_target->LandingObjectTransform().Rotation());
  HitParticles->Play();
}

void WeaponMonoContainer::UseReserve() const {
  if (!ReserveProjectileParticles) return;
  std::vector<Engine::Particle>& reserve = ReserveProjectileParticles->Particles;
  if (reserve.size() <= 1) return;
  reserve.erase(reserve.begin() + Engine::Random::Range(0, static_cast<int>(reserve.size())));
}

void WeaponMonoContainer::LaunchProjectile() {
  const ParticleData flight = PlanFlight();

  std::vector<Engine::Particle>& particles = ProjectileParticles->Particles;
  const std::size_t countBefore = particles.size();
  ProjectileParticles->Emit(1);
  const bool isFull = particles.size() <= countBefore;
  if (isFull) return;  // too many projectiles are flying already

  Engine::Particle& projectile = particles.back();
  projectile.Position = flight.StartPosition;
  projectile.Velocity = {};  // MoveProjectile moves it, and not the particle system
  projectile.Turn = Engine::Rotation::Looking(EndOf(flight) - flight.StartPosition).ToEuler();

  // The projectile can still be seen for some frames after it has arrived.
  const float lifetime = flight.FlightSeconds + SecondsPerFrame() * DeathProjectileMultiplier;
  projectile.StartLifetime = lifetime;
  projectile.RemainingLifetime = lifetime;

  // MoveProjectile finds the flight by the number of the shot, which the projectile keeps as its Seed.
  ++_shots;
  projectile.Seed = _shots;
  _flights[_shots] = flight;
}

WeaponMonoContainer::ParticleData WeaponMonoContainer::PlanFlight() const {
  // Several projectiles fly side by side, so each is moved aside a little.
  const Vector3 offset = Muzzle().Rotation() * InsideUnitDisc() * SpawnOffsetRadius;
  const Vector3 start = Muzzle().Position() + offset;
  const Vector3 end = AimPoint() + offset;
  const float distance = Length(end - start);
  const float seconds = SpeedProjectile > 0 ? distance / SpeedProjectile : 0;

  // In the arena, the projectile vanishes a little before the other player's character. If it vanishes 0.5 before the
  // end, and the distance is 10, this is after 0.95 of the way.
  const bool vanishesBeforeEnd = _isPvp && distance > 0;
  const float shareSeen = vanishesBeforeEnd ? 1 - PvpProjectileTargetReachedDistance / distance : 1;

  return {.StartPosition = start,
          .RandomSpawnOffset = offset,
          .FlightSeconds = seconds,
          .PvpProjectileTargetReachedT = shareSeen};
}

// The projectiles are particles, which the particle system removes when they have arrived. _flights says from where
// each of them has started, and how long it flies.
void WeaponMonoContainer::Update() {
  if (_flights.empty()) return;  // no projectile is on its way to the target
  if (!_target) {                // it has been destroyed
    _flights.clear();
    return;
  }

  for (Engine::Particle& projectile : ProjectileParticles->Particles) MoveProjectile(projectile);
  const bool areFlying = !ProjectileParticles->Particles.empty();
  if (areFlying) return;

  _flights.clear();
  const bool canBeStuck = ProjectileMesh && ProjectileMaterial;  // true for a crossbow, for example
  if (canBeStuck) {
    // The stuck projectile is turned towards the muzzle, from which it has come.
    _target->SetHitProjectile(*ProjectileMesh, *ProjectileMaterial, Muzzle().Position());
  }
}

void WeaponMonoContainer::MoveProjectile(Engine::Particle& projectile) const {
  // `Seed` holds the number of the shot. Its flight is missing if the target has been destroyed.
  const auto found = _flights.find(projectile.Seed);
  if (found == _flights.end()) return;
  const ParticleData& flight = found->second;

  const float secondsFlown = projectile.StartLifetime - projectile.RemainingLifetime;
  const float share = flight.FlightSeconds > 0 ? secondsFlown / flight.FlightSeconds : 1;

  // The target may move during the flight.
  projectile.Position = Lerp(flight.StartPosition, EndOf(flight), std::min(share, 1.0f));

  // In the arena, the projectile vanishes a little before the other player's character.
  const bool hasVanished = _isPvp && share > flight.PvpProjectileTargetReachedT;
  if (hasVanished) projectile.Size = 0;
}

void WeaponMonoContainer::ReloadProjectile() const {
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(true);
}

void WeaponMonoContainer::ChangeWeaponVisibility(bool isVisible) const {
  if (GameObjectWeapon) GameObjectWeapon->SetActive(isVisible);
}

// Lets the weapon of a character that dies fall to the ground.
void WeaponMonoContainer::EnablePhysics(float floor) const {
  if (!RigidbodyWeapon) return;
  RigidbodyWeapon->IsKinematic = false;
  RigidbodyWeapon->Floor = floor;  // the height of the ground
  RigidbodyWeapon->Velocity = {};
  RigidbodyWeapon->AddImpulse(Owner().Rotation() * Vector3{1, 0, 0});
}

void WeaponMonoContainer::DisablePhysics() const {
  if (RigidbodyWeapon) RigidbodyWeapon->IsKinematic = true;
}

}  // namespace Zendrik::Game
