#pragma once

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Turns the upper body towards a target and raises the weapon arm to it, on top of what the clips do. Each turns a bone
// of its own, which no clip moves.
class AimIKMono : public Engine::Component {
 public:
  Ref<Engine::Object> WeaponLeft, WeaponRight, AdditionalEquipment;  // where things are mounted
  Ref<Engine::Object> RootIk, ArmIk;
  Vector2 LimitRootIk{-80, 80}, LimitArmIK{-40, 40};  // in degrees
  float SpeedWeight = 1, SpeedWeightBack = 5;         // of fading in and out
  // Seconds by which the aim lags, towards a target and on the way back.
  float SmoothTimeTargetPlaceHolder = 0.1f, SmoothTimeTargetPlaceHolderBack = 0.1f;

  // The arm takes no part for a weapon in the left hand. Its offset is in degrees.
  void Init(Engine::Object& landingObject, Engine::Animator& animator, const Vector3& offsetArmIKLanding,
            bool isLeftHandSpawn);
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
  void TurnBones() const;

  Ref<Engine::Object> _landingObject, _target;
  Ref<Engine::Animator> _animator;
  Vector3 _offsetTargetPosition, _offsetArmIk;
  bool _isAiming = false, _usesArm = true;
  float _weight = 0, _armWeight = 0;
  Vector3 _lookAt, _velocity;  // in the character's own axes
};

}  // namespace Zendrik::Game
