#include "Zendrik.Scripts/World/Characters/AimIKMono.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatorParameters.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<AimIKMono> classes;

constexpr Vector3 RestingAim{-0.5f, 1, 2};
constexpr float AimDistance = 2;

// One step of a critically damped spring.
Vector3 SmoothAim(const Vector3& from, const Vector3& to, Vector3& velocity, float smoothTime, float seconds) {
  const float rate = 2 / std::max(smoothTime, 1e-4f), decay = std::exp(-rate * seconds);
  const Vector3 gap = from - to, drift = (velocity + gap * rate) * seconds;
  velocity = (velocity - drift * rate) * decay;
  return to + (gap + drift) * decay;
}

float LimitedAngle(float across, float along, Vector2 limits) {
  return std::min(std::max(std::atan2(across, along) * 180 / std::numbers::pi_v<float>, limits.X), limits.Y);
}

}  // namespace

void AimIKMono::Init(Engine::Object& landingObject, Engine::Animator& animator, const Vector3& offsetArmIKLanding,
                     bool isLeftHandSpawn) {
  _landingObject = landingObject;
  _animator = animator;
  _offsetArmIk = offsetArmIKLanding;
  _usesArm = !isLeftHandSpawn;
  _lookAt = RestingAim;
  DisableTarget();
}

void AimIKMono::SetTarget(Engine::Object& target, const Vector3& offset) {
  _target = target;
  _offsetTargetPosition = offset;
  _isAiming = true;
}

void AimIKMono::Update() {
  if (!_landingObject) return;
  const float seconds = Engine::Time::Delta();
  if (_isAiming && _target) {
    const Vector3 direction = Normalized(_target->Position() - _landingObject->Position());
    const Vector3 aim = _landingObject->Rotation().Inverse() * (direction * AimDistance + _offsetTargetPosition);
    _weight += (1 - _weight) * std::clamp(seconds * SpeedWeight, 0.0f, 1.0f);
    _lookAt = SmoothAim(_lookAt, aim, _velocity, SmoothTimeTargetPlaceHolder, seconds);
    _armWeight = _usesArm ? _animator->GetFloat(AnimatorParameters::ArmIK) : 0;
  } else {
    _weight -= _weight * std::clamp(seconds * SpeedWeightBack, 0.0f, 1.0f);
    _lookAt = SmoothAim(_lookAt, RestingAim, _velocity, SmoothTimeTargetPlaceHolderBack, seconds);
  }
  TurnBones();
}

void AimIKMono::TurnBones() const {
  if (RootIk) {
    const float yaw = LimitedAngle(_lookAt.X, _lookAt.Z, LimitRootIk);
    RootIk->SetLocalRotation(Engine::Rotation::FromEuler({0, yaw * _weight, 0}));
  }
  if (ArmIk) {
    const float shoulder = ArmIk->Position().Y - _landingObject->Position().Y;
    const float pitch = LimitedAngle(shoulder - _lookAt.Y, std::hypot(_lookAt.X, _lookAt.Z), LimitArmIK);
    ArmIk->SetLocalRotation(Engine::Rotation::FromEuler((Vector3{pitch, 0, 0} + _offsetArmIk) * _weight * _armWeight));
  }
}

}  // namespace Zendrik::Game
