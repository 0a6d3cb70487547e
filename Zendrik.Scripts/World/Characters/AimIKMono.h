#pragma once

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Makes a character aim: it turns its upper body towards the target, and raises its right arm to it. Meanwhile,
// animation clips can go on playing, because aiming only turns two bones, and no clip moves these two.
class AimIKMono : public Engine::Component {
 public:
  Ref<Engine::Object> WeaponLeft, WeaponRight, AdditionalEquipment;  // the places on the body where weapons are held
  Ref<Engine::Object> RootIk, ArmIk;                                 // the bones that turn the upper body, and the arm
  Vector2 LimitRootIk{-80, 80}, LimitArmIK{-40, 40};                 // the angles in degrees between which they turn
  float SpeedWeight = 1, SpeedWeightBack = 5;                        // how fast the character begins and stops aiming
  // About how many seconds the character needs to follow a new target, and to look ahead again after aiming.
  float SmoothTimeTargetPlaceHolder = 0.1f, SmoothTimeTargetPlaceHolderBack = 0.1f;

  // While the character aims, the arm is also turned by the angles `offsetArmIKLanding`, in degrees. If the left hand
  // holds the weapon, the arm isn't moved.
  void Init(Engine::Object& landingObject, Engine::Animator& animator, const Vector3& offsetArmIKLanding,
            bool isLeftHandSpawn);
  // `offset` leads from the target's position to the point at which to aim.
  void SetTarget(Engine::Object& target, const Vector3& offset);
  void DisableTarget() { _isAiming = false; }

  void Update() override;
  using Self = AimIKMono;
  static constexpr Members<&Self::WeaponLeft, &Self::WeaponRight, &Self::AdditionalEquipment, &Self::RootIk,
                           &Self::ArmIk, &Self::LimitRootIk, &Self::LimitArmIK, &Self::SpeedWeight,
                           &Self::SpeedWeightBack, &Self::SmoothTimeTargetPlaceHolder,
                           &Self::SmoothTimeTargetPlaceHolderBack>
      DeclareFields{};

 private:
  void FollowTarget(float seconds);
  Vector3 PointTowardsTarget() const;
  void LookAhead(float seconds);
  void TurnBody() const;
  void TurnArm() const;

  Ref<Engine::Object> _landingObject, _target;
  Ref<Engine::Animator> _animator;
  Vector3 _offsetTargetPosition, _offsetArmIk;
  bool _isAiming = false, _usesArm = true;
  float _weight = 0, _armWeight = 0;  // how far body and arm are turned to the target, from 0 to 1
  // The point at which the character aims, and how fast this point moves. Both are relative to the character.
  Vector3 _lookAt, _velocity;
};

}  // namespace Zendrik::Game
