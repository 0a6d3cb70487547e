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

constexpr Vector3 RestingAim{-0.5f, 1, 2};  // where the character looks without a target, relative to itself
constexpr float AimDistance = 2;            // how far before the character the point lies at which it aims

// Moves a point smoothly towards `to`. It needs about `smoothTime` seconds for the whole way. The caller keeps its
// `velocity` from frame to frame.
Vector3 SmoothAim(const Vector3& from, const Vector3& to, Vector3& velocity, float smoothTime, float seconds) {
  // The point moves as if a spring pulled it, with just so much friction that it doesn't swing past its end.
  const float rate = 2 / std::max(smoothTime, 1e-4f);
  const float decay = std::exp(-rate * seconds);
  const Vector3 gap = from - to;
  const Vector3 drift = (velocity + gap * rate) * seconds;
  velocity = (velocity - drift * rate) * decay;
  return to + (gap + drift) * decay;
}

// `across` and `along` say how far a point lies to the side and ahead.
float LimitedAngle(float across, float along, Vector2 limits) {
  const float degrees = std::atan2(across, along) * 180 / std::numbers::pi_v<float>;
  return std::min(std::max(degrees, limits.X), limits.Y);
}

}  // namespace

// `landingObject` is the object that is moved and turned when the whole character moves. `isLeftHandSpawn` is true if
// the left hand holds the weapon.
void AimIKMono::Init(Engine::Object& landingObject, Engine::Animator& animator, const Vector3& offsetArmIKLanding,
                     bool isLeftHandSpawn) {
  _landingObject = landingObject;
  _animator = animator;
  _offsetArmIk = offsetArmIKLanding;  // how the arm has to be turned for this weapon, in addition to the aiming
  _usesArm = !isLeftHandSpawn;        // only the right arm can be raised to aim

  _lookAt = RestingAim;
  DisableTarget();
}

void AimIKMono::SetTarget(Engine::Object& target, const Vector3& offset) {
  _target = target;
  _offsetTargetPosition = offset;
  _isAiming = true;
}

void AimIKMono::Update() {
  // `_landingObject` is the character itself. Init sets it when the character gets its first weapon.
  if (!_landingObject) return;
  const float seconds = Engine::Time::Delta();
  if (_isAiming && _target) {
    FollowTarget(seconds);
  } else {
    LookAhead(seconds);
  }
  TurnBody();
  TurnArm();
}

// TurnBody and TurnArm turn the character by what is computed here.
void AimIKMono::FollowTarget(float seconds) {
  _lookAt = SmoothAim(_lookAt, PointTowardsTarget(), _velocity, SmoothTimeTargetPlaceHolder, seconds);

  // _weight says how far the body is turned to this point, from 0 to 1.
  const float missingTurn = 1 - _weight;
  _weight += missingTurn * std::clamp(seconds * SpeedWeight, 0.0f, 1.0f);

  // _armWeight says how far the arm is raised: 1 while the character holds its weapon ready to shoot, and otherwise 0.
  _armWeight = _usesArm ? _animator->GetFloat(AnimatorParameters::ArmIK) : 0;
}

// The point is relative to the character: X leads to its right, Y upwards, and Z ahead.
Vector3 AimIKMono::PointTowardsTarget() const {
  const Vector3 direction = Normalized(_target->Position() - _landingObject->Position());
  // The offset leads from the target's feet up to where the target is hit.
  const Vector3 toPoint = direction * AimDistance + _offsetTargetPosition;
  return _landingObject->Rotation().Inverse() * toPoint;
}

// Called in each frame while the character doesn't aim.
void AimIKMono::LookAhead(float seconds) {
  _lookAt = SmoothAim(_lookAt, RestingAim, _velocity, SmoothTimeTargetPlaceHolderBack, seconds);
  _weight -= _weight * std::clamp(seconds * SpeedWeightBack, 0.0f, 1.0f);
}

// `_lookAt` is the point at which the character aims, relative to it: X leads to its right, Y upwards, and Z ahead.
void AimIKMono::TurnBody() const {
  if (!RootIk) return;
  const float degreesToRight = LimitedAngle(_lookAt.X, _lookAt.Z, LimitRootIk);
  RootIk->SetLocalRotation(Engine::Rotation::FromEuler({0, degreesToRight * _weight, 0}));
}

// `_lookAt` is the point at which the character aims, relative to its feet: X leads to its right, Y upwards, and Z
// ahead.
void AimIKMono::TurnArm() const {
  if (!ArmIk) return;
  const float shoulderHeight = ArmIk->Position().Y - _landingObject->Position().Y;
  const float belowShoulder = shoulderHeight - _lookAt.Y;
  const float distance = std::hypot(_lookAt.X, _lookAt.Z);
  const float degreesDown = LimitedAngle(belowShoulder, distance, LimitArmIK);

  // _weight says how far the body is turned to the target, and _armWeight how far the arm is raised, both from 0 to 1.
  const Vector3 angles = Vector3{degreesDown, 0, 0} + _offsetArmIk;  // each weapon is held a little differently
  ArmIk->SetLocalRotation(Engine::Rotation::FromEuler(angles * _weight * _armWeight));
}

}  // namespace Zendrik::Game
