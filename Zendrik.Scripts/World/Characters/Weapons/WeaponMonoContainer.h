#pragma once

#include <map>

#include "Engine/Animation/Animation.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Physics/RigidBody.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

// A weapon, on the root of its template. Its projectiles are particles that it steers to the target; every part may be
// absent.
class WeaponMonoContainer : public Engine::Component {
 public:
  Ref<Engine::Object> GameObjectWeapon;  // the model
  Ref<Engine::Object> ParentLeftHand;    // the second grip
  Ref<Engine::Object> AdditionalEquipment;
  Ref<Engine::RigidBody> RigidbodyWeapon;  // the one on its own object, unless content names another
  Ref<Engine::ParticleSystem> MuzzleParticles;
  Ref<Engine::Animation> WeaponAnimationFire;
  Ref<Engine::ParticleSystem> HitParticles;
  bool IsSpawnProjectileAnimation = false;  // a clip releases the projectile, not the attack itself
  Ref<Engine::Object> ProjectileTransform;  // the muzzle
  float SpawnOffsetRadius = 0.5f;
  Ref<Engine::ParticleSystem> ProjectileParticles;
  Ref<Engine::Object> ReloadProjectileGameObject;          // the one that is loaded
  Ref<Engine::ParticleSystem> ReserveProjectileParticles;  // spare ones, used up but for the last
  float PvpProjectileTargetReachedDistance = 0.5f;         // before another player, it vanishes
  Ref<Engine::Mesh> ProjectileMesh;                        // of one that stays stuck in its target
  Ref<Engine::Material> ProjectileMaterial;
  float SpeedProjectile = 0.3f;
  float DeathProjectileMultiplier = 1;  // frames for which it stays after its arrival

  Framework::Event<> OnSpawnProjectileEvent;

  // Takes aim, and flashes.
  void WeaponAttack(ICharacterObject& target, bool isPvp);
  void SpawnVisualProjectile();
  void ReloadProjectile() const;
  void ChangeWeaponVisibility(bool isVisible) const;
  // Lets it fall to the ground at that height.
  void EnablePhysics(float floor) const;
  void DisablePhysics() const;

  void OnCreated() override;
  void OnEnabled() override;
  void Update() override;
  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<WeaponMonoContainer> fields);

 private:
  struct ParticleData {
    Vector3 StartPosition, RandomSpawnOffset;
    float FlightSeconds;
    float PvpProjectileTargetReachedT;
  };

  Vector3 AimPoint() const { return _target->GetPosition() + _target->HitPoint(); }
  void UseReserve() const;

  Ref<ICharacterObject> _target;
  bool _isPvp = false;
  std::map<std::uint32_t, ParticleData> _flights;  // by the particle's seed
  std::uint32_t _shots = 0;
};

}  // namespace Zendrik::Game
