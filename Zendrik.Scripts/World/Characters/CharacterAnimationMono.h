#pragma once

#include <optional>

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

class AimIKMono;
class DeathAnimatorMono;
class WeaponMonoContainer;

// A character has two bodies, one for each gender. If the JSON file doesn't set `Animator` and the next three fields,
// the components on the body's own object are used.
class CharacterAnimationMono : public Engine::Component {
 public:
  Ref<Engine::Animator> Animator;
  Ref<AimIKMono> AimIk;  // null if this body can't aim
  Ref<Game::CharacterAnimatedEvents> CharacterAnimatedEvents;
  Ref<DeathAnimatorMono> DeathAnimator;
  Ref<Engine::Object> LeftArm;  // the bone of the left arm, which is turned towards the weapon

  Ref<WeaponMonoContainer> Weapon;
  Ref<Game::DeathAnimationSettings> DeathAnimationSettings;  // how the character will fall
  float WeaponIk = 0;                                        // how firmly the left hand holds the weapon, from 0 to 1

  Engine::Object* GetBoneTransform(std::string_view bone) const { return Animator->Bone(bone); }

  void SetTarget(const ICharacterObject& target);
  void Attack(ICharacterObject& target, bool isPvp);
  // DisableAnimationOptions ends PreparingAttack, and also ends aiming.
  void PreparingAttack();
  void DisableAnimationOptions();
  void SetActiveWeapon() { ShowWeapon(true); }
  void HitReaction(const Vector3& direction);
  void Death();
  void Revive();

  // Clips call ProjectileRelease when the projectile leaves the weapon, and ProjectileReload when a new one lies in it.
  void ProjectileRelease();
  void ProjectileReload();

  void OnCreated() override;
  void LateUpdate() override;
  void OnDestroyed() override { PickUpWeapon(); }
  static void DeclareFields(Framework::Fields<CharacterAnimationMono> fields);
  static void DeclareMethods(Engine::Methods<CharacterAnimationMono> methods);

 private:
  // A weapon that lies on the ground, and where it was in the hand.
  struct Dropped {
    Ref<WeaponMonoContainer> Weapon;
    Ref<Engine::Object> Parent;
    Engine::Placement Local;
  };

  void ShowWeapon(bool isShown);
  void StopAiming();
  void DropWeapon();
  void PickUpWeapon();
  void OnAnimatorIK();

  std::optional<Dropped> _dropped;  // empty while the weapon is in the hand
  Framework::Subscription _visibility, _aim;
};

// The lamp that the character carries at night.
struct AdditionalLightContainerMono : Engine::Component {
  Ref<Engine::Object> AdditionalLightGameObject;

  void SetObjectActive(bool isActive) const { AdditionalLightGameObject->SetActive(isActive); }

  static constexpr Members<&AdditionalLightContainerMono::AdditionalLightGameObject> DeclareFields{};
};

}  // namespace Zendrik::Game
