#pragma once

#include <optional>

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

class AimIKMono;
class DeathAnimatorMono;
class WeaponMonoContainer;

// The rig of one gender: how it attacks, flinches, falls and gets up. Parts that content leaves out are those on its
// own object.
class CharacterAnimationMono : public Engine::Component {
 public:
  Ref<Engine::Animator> Animator;
  Ref<AimIKMono> AimIk;  // may be absent
  Ref<Game::CharacterAnimatedEvents> CharacterAnimatedEvents;
  Ref<DeathAnimatorMono> DeathAnimator;
  Ref<Engine::Object> LeftArm;  // hangs down its Y, and reaches for the weapon

  Ref<WeaponMonoContainer> Weapon;
  Ref<Game::DeathAnimationSettings> DeathAnimationSettings;  // for its next death
  float WeaponIk = 0;                                        // how firmly the left hand holds the weapon

  // Null without such a bone.
  Engine::Object* GetBoneTransform(std::string_view bone) const { return Animator->Bone(bone); }

  void SetTarget(const ICharacterObject& target);
  void Attack(ICharacterObject& target, bool isPvp);
  // The stance of a fight, and the way out of it.
  void PreparingAttack();
  void DisableAnimationOptions();
  void SetActiveWeapon() { ShowWeapon(true); }
  // Ignored while one plays.
  void HitReaction(const Vector3& direction);
  // Drops the weapon, which Revive puts back.
  void Death();
  void Revive();

  // For clips.
  void ProjectileRelease();
  void ProjectileReload();

  void OnCreated() override;
  void LateUpdate() override;
  void OnDestroyed() override { PickUpWeapon(); }
  static void DeclareFields(Framework::Fields<CharacterAnimationMono> fields);
  static void DeclareMethods(Engine::Methods<CharacterAnimationMono> methods);

 private:
  struct Dropped {
    Ref<WeaponMonoContainer> Weapon;
    Ref<Engine::Object> Parent;
    Engine::Placement Local;
  };

  void ShowWeapon(bool isShown);
  void StopAiming();
  void PickUpWeapon();
  void OnAnimatorIK();

  std::optional<Dropped> _dropped;
  Framework::Subscription _visibility, _aim;
};

// A lamp that the character carries where it is dark.
struct AdditionalLightContainerMono : Engine::Component {
  Ref<Engine::Object> AdditionalLightGameObject;

  void SetObjectActive(bool isActive) const { AdditionalLightGameObject->SetActive(isActive); }

  static constexpr Members<&AdditionalLightContainerMono::AdditionalLightGameObject> DeclareFields{};
};

}  // namespace Zendrik::Game
