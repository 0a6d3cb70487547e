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

// Returns how many seconds a frame lasts at the frame rate that the game aims at.
float SecondsPerFrame() {
  const int rate = Engine::Time::TargetFrameRate();
  return 1.0f / static_cast<float>(rate > 0 ? rate : 60);
}

// Returns a random point in a circle with the radius 1. The square root spreads the points evenly; without it, most
// would be near the middle.
Vector3 InsideUnitDisc() {
  const float radius = std::sqrt(Engine::Random::Value());
  const float angle = Engine::Random::Range(0.0f, 2 * std::numbers::pi_v<float>);
  return {radius * std::cos(angle), radius * std::sin(angle), 0};
}

}  // namespace

// Lists the fields that the JSON file of a weapon can set. The file may leave out any of them.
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

// Shows all spare projectiles, such as the arrows in a quiver. Each is a particle.
void WeaponMonoContainer::OnEnabled() {
  if (!ReserveProjectileParticles) return;
  ReserveProjectileParticles->Burst = ReserveProjectileParticles->MaxParticles;  // all appear at once
  // If the particle system becomes active only later, it then plays by itself.
  ReserveProjectileParticles->PlaysAutomatically = true;
  ReserveProjectileParticles->Play();
}

// Destroys the part that hangs on the character's body, such as a quiver. It isn't below the weapon in the scene, and
// so wouldn't be destroyed with it.
void WeaponMonoContainer::OnDestroyed() {
  if (AdditionalEquipment) Engine::Destroy(*AdditionalEquipment);
}

// Called at the beginning of an attack. Notes the target, to which the projectiles will fly, and shows the flash and
// the movement of the weapon.
void WeaponMonoContainer::WeaponAttack(ICharacterObject& target, bool isPvp) {
  _target = target;
  _isPvp = isPvp;
  if (MuzzleParticles) MuzzleParticles->Play();
  if (WeaponAnimationFire) WeaponAnimationFire->Play();
}

// Called at the moment of the shot. Shows a projectile that flies to the target. The effect of the hit is shown at
// once, and not only when the projectile arrives.
void WeaponMonoContainer::SpawnVisualProjectile() {
  if (!_target) return;              // it has been destroyed
  if (!_isPvp) ShowHit();            // in the arena, projectiles vanish before they hit the other player's character
  if (!ProjectileParticles) return;  // this weapon has no projectiles

  // For a bow, this means: one arrow less is in the quiver, none lies on the bow any more, and one flies to the target.
  UseReserve();
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(false);
  LaunchProjectile();
  OnSpawnProjectileEvent.Raise();
}

// Plays the particles of a hit at the place where the target is hit.
void WeaponMonoContainer::ShowHit() const {
  if (!HitParticles) return;
  HitParticles->Owner().SetPosition(AimPoint());
  HitParticles->Owner().SetRotation(_target->LandingObjectTransform().Rotation());
  HitParticles->Play();
}

// Removes one of the spare projectiles that are shown, such as the arrows in a quiver. The last one always stays.
void WeaponMonoContainer::UseReserve() const {
  if (!ReserveProjectileParticles) return;
  std::vector<Engine::Particle>& reserve = ReserveProjectileParticles->Particles;
  if (reserve.size() <= 1) return;
  reserve.erase(reserve.begin() + Engine::Random::Range(0, static_cast<int>(reserve.size())));
}

// Creates a projectile in the muzzle, and stores its flight. Update then moves it to the target.
void WeaponMonoContainer::LaunchProjectile() {
  const ParticleData flight = PlanFlight();

  std::vector<Engine::Particle>& particles = ProjectileParticles->Particles;
  const std::size_t countBefore = particles.size();
  ProjectileParticles->Emit(1);
  const bool isFull = particles.size() <= countBefore;
  if (isFull) return;  // too many projectiles are flying already

  // Place the projectile at the start of its flight, and turn it to the end.
  Engine::Particle& projectile = particles.back();
  projectile.Position = flight.StartPosition;
  projectile.Velocity = {};  // MoveProjectile moves it, and not the particle system
  projectile.Turn = Engine::Rotation::Looking(EndOf(flight) - flight.StartPosition).ToEuler();

  // The projectile can still be seen for some frames after it has arrived.
  const float lifetime = flight.FlightSeconds + SecondsPerFrame() * DeathProjectileMultiplier;
  projectile.StartLifetime = lifetime;
  projectile.RemainingLifetime = lifetime;

  // Store the flight under the number of the shot, which the projectile keeps as its Seed.
  ++_shots;
  projectile.Seed = _shots;
  _flights[_shots] = flight;
}

// Returns the flight of a new projectile from the muzzle to the target.
WeaponMonoContainer::ParticleData WeaponMonoContainer::PlanFlight() const {
  // So that several projectiles fly side by side, each is moved aside a little, by a random offset.
  const Vector3 offset = Muzzle().Rotation() * InsideUnitDisc() * SpawnOffsetRadius;
  const Vector3 start = Muzzle().Position() + offset;
  const Vector3 end = AimPoint() + offset;
  const float distance = Length(end - start);
  const float seconds = SpeedProjectile > 0 ? distance / SpeedProjectile : 0;

  // In the arena, no effect of a hit is shown: the projectile just vanishes a little before the other player's
  // character. If it vanishes 0.5 before the end, and the distance is 10, this is after 0.95 of the way.
  const bool vanishesBeforeEnd = _isPvp && distance > 0;
  const float shareSeen = vanishesBeforeEnd ? 1 - PvpProjectileTargetReachedDistance / distance : 1;

  return {.StartPosition = start,
          .RandomSpawnOffset = offset,
          .FlightSeconds = seconds,
          .PvpProjectileTargetReachedT = shareSeen};
}

// Called in each frame. Moves the projectiles towards the target. When all have arrived, shows a projectile that stays
// stuck in the target.
void WeaponMonoContainer::Update() {
  if (_flights.empty()) return;
  if (!_target) {  // it has been destroyed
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

// Called in each frame. Moves a projectile a little further towards the target.
void WeaponMonoContainer::MoveProjectile(Engine::Particle& projectile) const {
  // `Seed` holds the number of the shot. LaunchProjectile has stored the shot's flight under this number. The flight is
  // missing if its target has been destroyed.
  const auto found = _flights.find(projectile.Seed);
  if (found == _flights.end()) return;
  const ParticleData& flight = found->second;

  const float secondsFlown = projectile.StartLifetime - projectile.RemainingLifetime;
  const float share = flight.FlightSeconds > 0 ? secondsFlown / flight.FlightSeconds : 1;

  // The target may move during the flight. EndOf returns where it is now.
  projectile.Position = Lerp(flight.StartPosition, EndOf(flight), std::min(share, 1.0f));

  // In the arena, no effect of a hit is shown. The projectile just vanishes a little before the other player's
  // character.
  const bool hasVanished = _isPvp && share > flight.PvpProjectileTargetReachedT;
  if (hasVanished) projectile.Size = 0;
}

void WeaponMonoContainer::ReloadProjectile() const {
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(true);
}

void WeaponMonoContainer::ChangeWeaponVisibility(bool isVisible) const {
  if (GameObjectWeapon) GameObjectWeapon->SetActive(isVisible);
}

// Lets the weapon fall to the ground, and gives it a push to its side.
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
