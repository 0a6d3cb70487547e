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

// Moves a point smoothly towards another one, and returns where the point is after these seconds. The point needs about
// `smoothTime` seconds for the whole way. `velocity` says how fast the point moves, and is updated for the next call.
Vector3 SmoothAim(const Vector3& from, const Vector3& to, Vector3& velocity, float smoothTime, float seconds) {
  // The point moves as if a spring pulled it, with just so much friction that it doesn't swing past its end. The lines
  // below are the usual formula for such a spring.
  const float rate = 2 / std::max(smoothTime, 1e-4f);
  const float decay = std::exp(-rate * seconds);
  const Vector3 gap = from - to;
  const Vector3 drift = (velocity + gap * rate) * seconds;
  velocity = (velocity - drift * rate) * decay;
  return to + (gap + drift) * decay;
}

// Returns the angle in degrees between straight ahead and a point. `across` and `along` say how far the point lies to
// the side and ahead. The result stays between the two limits.
float LimitedAngle(float across, float along, Vector2 limits) {
  const float degrees = std::atan2(across, along) * 180 / std::numbers::pi_v<float>;
  return std::min(std::max(degrees, limits.X), limits.Y);
}

}  // namespace

// Prepares the character to aim with a new weapon. `landingObject` is the object that turns with the whole character.
void AimIKMono::Init(Engine::Object& landingObject, Engine::Animator& animator, const Vector3& offsetArmIKLanding,
                     bool isLeftHandSpawn) {
  _landingObject = landingObject;
  _animator = animator;
  _offsetArmIk = offsetArmIKLanding;
  _usesArm = !isLeftHandSpawn;  // only the right arm can be raised to aim

  // There is no target yet, so the character looks ahead.
  _lookAt = RestingAim;
  DisableTarget();
}

void AimIKMono::SetTarget(Engine::Object& target, const Vector3& offset) {
  _target = target;
  _offsetTargetPosition = offset;
  _isAiming = true;
}

// Called in each frame. Moves `_lookAt`, the point at which the character aims, closer to the target, or back to the
// front if there is no target. Then turns the body towards this point. `_weight` says how far the body is turned: it
// gets closer to 1 while the character aims, and to 0 afterwards.
void AimIKMono::Update() {
  if (!_landingObject) return;  // the character hasn't got a weapon yet
  const float seconds = Engine::Time::Delta();
  if (_isAiming && _target) {
    // `aim` is the point at which the character aims: a little way in front of it, in the direction of the target. The
    // sum is relative to the world. The inverse rotation makes it relative to the character, as `_lookAt` is.
    const Vector3 direction = Normalized(_target->Position() - _landingObject->Position());
    const Vector3 aim = _landingObject->Rotation().Inverse() * (direction * AimDistance + _offsetTargetPosition);
    _weight += (1 - _weight) * std::clamp(seconds * SpeedWeight, 0.0f, 1.0f);
    _lookAt = SmoothAim(_lookAt, aim, _velocity, SmoothTimeTargetPlaceHolder, seconds);
    // The animator's state says how far the arm takes part: not at all while the character walks, for instance.
    _armWeight = _usesArm ? _animator->GetFloat(AnimatorParameters::ArmIK) : 0;
  } else {
    _weight -= _weight * std::clamp(seconds * SpeedWeightBack, 0.0f, 1.0f);
    _lookAt = SmoothAim(_lookAt, RestingAim, _velocity, SmoothTimeTargetPlaceHolderBack, seconds);
  }
  TurnBones();
}

// Turns the upper body to the left or right, and the arm up or down, towards the point at which the character aims.
void AimIKMono::TurnBones() const {
  // `_lookAt` is relative to the character: X leads to its right, Y upwards, and Z ahead.
  if (RootIk) {
    const float yaw = LimitedAngle(_lookAt.X, _lookAt.Z, LimitRootIk);
    RootIk->SetLocalRotation(Engine::Rotation::FromEuler({0, yaw * _weight, 0}));
  }
  if (ArmIk) {
    const float shoulderHeight = ArmIk->Position().Y - _landingObject->Position().Y;
    const float distance = std::hypot(_lookAt.X, _lookAt.Z);
    const float pitch = LimitedAngle(shoulderHeight - _lookAt.Y, distance, LimitArmIK);  // above 0 if it points down
    const Vector3 angles = Vector3{pitch, 0, 0} + _offsetArmIk;
    ArmIk->SetLocalRotation(Engine::Rotation::FromEuler(angles * _weight * _armWeight));
  }
}

}  // namespace Zendrik::Game
