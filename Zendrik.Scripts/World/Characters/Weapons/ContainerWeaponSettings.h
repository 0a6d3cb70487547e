#pragma once

#include <vector>

#include "Engine/Animation/AnimatorController.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"
#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

namespace Zendrik::Game {

// How a character of one gender holds a weapon, and moves with it.
struct WeaponHold {
  CustomTransform OffsetWeapon;               // where the weapon lies in the hand
  CustomTransform OffsetLeftHand;             // where the left hand holds the weapon
  CustomTransform OffsetAdditionalEquipment;  // where a part such as the quiver hangs on the body
  Vector3 OffsetArmIKLanding;                 // the angles in degrees by which the arm is turned while it aims
  // These controllers hold the clips with which the character moves: on the board, in the arena (one for the player's
  // own character, and one for the other), and on the screens that only show the character.
  Ref<Engine::AnimatorController> AnimatorController, PvpStandPlayerAnimator, PvpStandOtherAnimator,
      CustomizationAnimator;

  using Self = WeaponHold;
  static constexpr Members<&Self::OffsetWeapon, &Self::OffsetLeftHand, &Self::OffsetAdditionalEquipment,
                           &Self::OffsetArmIKLanding, &Self::AnimatorController, &Self::PvpStandPlayerAnimator,
                           &Self::PvpStandOtherAnimator, &Self::CustomizationAnimator>
      DeclareFields{};
};

// How characters carry a weapon, and what it does to those whom it hits.
struct ContainerWeaponSettings : DataAsset {
  Ref<WeaponMonoContainer> Weapon;  // the template of which each character gets a copy
  bool IsLeftHandSpawn = false;     // true if the left hand holds the weapon
  WeaponHold Male, Female;
  std::vector<Ref<DeathAnimationSettings>> DeathAnimatorMono;  // how victims fall; one of these is chosen at random

  const WeaponHold& Hold(Shared::GenderType gender) const {
    return gender == Shared::GenderType::Female ? Female : Male;
  }

  using Self = ContainerWeaponSettings;
  static constexpr Members<&Self::Weapon, &Self::IsLeftHandSpawn, &Self::Male, &Self::Female, &Self::DeathAnimatorMono>
      DeclareFields{};
};

}  // namespace Zendrik::Game
