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

// Returns how long a frame lasts.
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

// Lists the fields that the game's JSON files can set.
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
  // The particle system may become active only after this component. It then plays by itself.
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

// Called at the moment of the shot. Shows the hit at the target at once, and a projectile that flies there.
void WeaponMonoContainer::SpawnVisualProjectile() {
  if (!_target) return;  // it has been destroyed
  // Another player's character, in the arena, isn't touched, so no hit is shown there.
  if (!_isPvp && HitParticles) {
    // The particles only get the target's position, and don't become its child: enemies are used again for others, and
    // would keep them.
    HitParticles->Owner().SetPosition(AimPoint());
    HitParticles->Owner().SetRotation(_target->LandingObjectTransform().Rotation());
    HitParticles->Play();
  }
  if (!ProjectileParticles) return;  // this weapon has no projectiles

  // One of the spare projectiles flies now, so one less of them is shown, except that the last one always stays. The
  // projectile that lay ready in the weapon is hidden.
  UseReserve();
  if (ReloadProjectileGameObject) ReloadProjectileGameObject->SetActive(false);
  LaunchProjectile();
  OnSpawnProjectileEvent.Raise();
}

// Removes one of the spare projectiles that one can see at the weapon. The last one always stays.
void WeaponMonoContainer::UseReserve() const {
  if (!ReserveProjectileParticles) return;
  std::vector<Engine::Particle>& reserve = ReserveProjectileParticles->Particles;
  if (reserve.size() <= 1) return;
  reserve.erase(reserve.begin() + Engine::Random::Range(0, static_cast<int>(reserve.size())));
}

// Creates a projectile at a random place in the muzzle, and stores its flight. Update then moves it to the target.
void WeaponMonoContainer::LaunchProjectile() {
  // The projectile starts anywhere in a circle that lies across the direction of the shot. It ends at the same distance
  // beside the point at which the weapon aims. So all projectiles fly side by side.
  const Vector3 offset = Muzzle().Rotation() * InsideUnitDisc() * SpawnOffsetRadius;
  const Vector3 start = Muzzle().Position() + offset;
  const Vector3 toTarget = AimPoint() + offset - start;

  std::vector<Engine::Particle>& particles = ProjectileParticles->Particles;
  const std::size_t countBefore = particles.size();
  ProjectileParticles->Emit(1);
  const bool isFull = particles.size() <= countBefore;
  if (isFull) return;  // too many projectiles are flying already

  const float distance = Length(toTarget);
  const float seconds = SpeedProjectile > 0 ? distance / SpeedProjectile : 0;
  // The projectile can still be seen for some frames after it has arrived.
  const float lifetime = seconds + SecondsPerFrame() * DeathProjectileMultiplier;
  ++_shots;

  Engine::Particle& projectile = particles.back();
  projectile.Position = start;
  projectile.Velocity = {};
  projectile.Turn = Engine::Rotation::Looking(toTarget).ToEuler();
  projectile.StartLifetime = lifetime;
  projectile.RemainingLifetime = lifetime;
  projectile.Seed = _shots;  // by this number, Update finds the flight

  // In the arena, the projectile vanishes a little before it reaches the other player's character.
  const float reached = _isPvp && distance > 0 ? 1 - PvpProjectileTargetReachedDistance / distance : 1;
  _flights[_shots] = {.StartPosition = start,
                      .RandomSpawnOffset = offset,
                      .FlightSeconds = seconds,
                      .PvpProjectileTargetReachedT = reached};
}

// Called in each frame. Moves the projectiles towards the target, which may move itself. When the last projectile has
// arrived, shows a projectile that stays stuck in the target.
void WeaponMonoContainer::Update() {
  if (_flights.empty()) return;
  if (!_target) {  // it has been destroyed
    _flights.clear();
    return;
  }

  for (Engine::Particle& projectile : ProjectileParticles->Particles) {
    // LaunchProjectile has stored the flight of each projectile under the number that is the projectile's Seed.
    const auto found = _flights.find(projectile.Seed);
    if (found == _flights.end()) continue;  // its target has been destroyed
    const ParticleData& flight = found->second;
    const float secondsFlown = projectile.StartLifetime - projectile.RemainingLifetime;
    const float share = flight.FlightSeconds > 0 ? secondsFlown / flight.FlightSeconds : 1;
    // In the arena, the projectile vanishes a little before the other player's character.
    if (_isPvp && share > flight.PvpProjectileTargetReachedT) projectile.Size = 0;
    projectile.Position = Lerp(flight.StartPosition, AimPoint() + flight.RandomSpawnOffset, std::min(share, 1.0f));
  }

  const bool areFlying = !ProjectileParticles->Particles.empty();
  if (areFlying) return;
  _flights.clear();
  if (ProjectileMesh && ProjectileMaterial) {
    _target->SetHitProjectile(*ProjectileMesh, *ProjectileMaterial, Muzzle().Position());
  }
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
