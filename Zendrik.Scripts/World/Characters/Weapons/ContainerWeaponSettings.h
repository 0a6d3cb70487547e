#pragma once

#include <vector>

#include "Engine/Animation/AnimatorController.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"
#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

namespace Zendrik::Game {

// How one gender holds a weapon, and moves with it.
struct WeaponHold {
  CustomTransform OffsetWeapon;    // on its mount
  CustomTransform OffsetLeftHand;  // on the weapon
  CustomTransform OffsetAdditionalEquipment;
  Vector3 OffsetArmIKLanding;
  // On the board, as the own and as the other fighter of a duel, and in previews.
  Ref<Engine::AnimatorController> AnimatorController, PvpStandPlayerAnimator, PvpStandOtherAnimator,
      CustomizationAnimator;

  using Self = WeaponHold;
  static constexpr Members<&Self::OffsetWeapon, &Self::OffsetLeftHand, &Self::OffsetAdditionalEquipment,
                           &Self::OffsetArmIKLanding, &Self::AnimatorController, &Self::PvpStandPlayerAnimator,
                           &Self::PvpStandOtherAnimator, &Self::CustomizationAnimator>
      DeclareFields{};
};

// How a character carries the weapon.
struct ContainerWeaponSettings : DataAsset {
  Ref<WeaponMonoContainer> Weapon;  // its template
  bool IsLeftHandSpawn = false;
  WeaponHold Male, Female;
  std::vector<Ref<DeathAnimationSettings>> DeathAnimatorMono;  // for its victims

  const WeaponHold& Hold(Shared::GenderType gender) const {
    return gender == Shared::GenderType::Female ? Female : Male;
  }

  using Self = ContainerWeaponSettings;
  static constexpr Members<&Self::Weapon, &Self::IsLeftHandSpawn, &Self::Male, &Self::Female, &Self::DeathAnimatorMono>
      DeclareFields{};
};

}  // namespace Zendrik::Game
