#pragma once

#include <map>

#include "Engine/Animation/Animation.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Physics/RigidBody.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

// The projectiles of the weapon, such as bullets and arrows, are particles, and this class moves them to the target.
// The JSON file may leave out any of the weapon's parts.
class WeaponMonoContainer : public Engine::Component {
 public:
  Ref<Engine::Object> GameObjectWeapon;         // what one sees of the weapon
  Ref<Engine::Object> ParentLeftHand;           // where the left hand holds the weapon
  Ref<Engine::Object> AdditionalEquipment;      // a part that hangs on the body, such as a quiver
  Ref<Engine::RigidBody> RigidbodyWeapon;       // lets the weapon fall; by default, the one on the weapon's own object
  Ref<Engine::ParticleSystem> MuzzleParticles;  // the flash of a shot
  Ref<Engine::Animation> WeaponAnimationFire;   // how the weapon itself moves at a shot
  Ref<Engine::ParticleSystem> HitParticles;     // what is seen at the target
  bool IsSpawnProjectileAnimation = false;      // true if a clip of the character calls SpawnVisualProjectile
  Ref<Engine::Object> ProjectileTransform;      // the muzzle
  float SpawnOffsetRadius = 0.5f;               // how far from the middle of the muzzle a projectile may start
  Ref<Engine::ParticleSystem> ProjectileParticles;
  Ref<Engine::Object> ReloadProjectileGameObject;          // the projectile that lies in the weapon before a shot
  Ref<Engine::ParticleSystem> ReserveProjectileParticles;  // spare projectiles; each shot removes one, but not the last
  float PvpProjectileTargetReachedDistance = 0.5f;  // how far before another player's character a projectile vanishes
  Ref<Engine::Mesh> ProjectileMesh;                 // the look of a projectile that stays stuck in its target
  Ref<Engine::Material> ProjectileMaterial;
  float SpeedProjectile = 0.3f;         // in units per second
  float DeathProjectileMultiplier = 1;  // for how many frames a projectile can be seen after it has reached the target

  Framework::Event<> OnSpawnProjectileEvent;

  // Called at the beginning of an attack. SpawnVisualProjectile then makes the projectile fly to the target.
  void WeaponAttack(ICharacterObject& target, bool isPvp);
  void SpawnVisualProjectile();
  void ReloadProjectile() const;
  void ChangeWeaponVisibility(bool isVisible) const;
  // `floor` is the height of the ground.
  void EnablePhysics(float floor) const;
  void DisablePhysics() const;

  void OnCreated() override;
  void OnEnabled() override;
  void Update() override;
  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<WeaponMonoContainer> fields);

 private:
  // The flight of one projectile.
  struct ParticleData {
    Vector3 StartPosition, RandomSpawnOffset;
    float FlightSeconds;
    float PvpProjectileTargetReachedT;  // the part of the way after which it vanishes before another player's character
  };

  Vector3 AimPoint() const { return _target->GetPosition() + _target->HitPoint(); }
  // The end of a flight changes when the target moves.
  Vector3 EndOf(const ParticleData& flight) const { return AimPoint() + flight.RandomSpawnOffset; }
  const Engine::Object& Muzzle() const { return ProjectileTransform ? *ProjectileTransform : Owner(); }
  void ShowHit() const;
  void UseReserve() const;
  void LaunchProjectile();
  ParticleData PlanFlight() const;
  void MoveProjectile(Engine::Particle& projectile) const;

  Ref<ICharacterObject> _target;
  bool _isPvp = false;
  std::map<std::uint32_t, ParticleData> _flights;  // by the numbers of the shots, which the particles have as seeds
  std::uint32_t _shots = 0;                        // how many shots there were
};

}  // namespace Zendrik::Game
