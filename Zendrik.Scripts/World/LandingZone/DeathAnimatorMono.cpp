#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Rendering/Shapes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DeathAnimationSettings, DeathAnimatorMono> classes;

constexpr int FramesOfFall = 179;
constexpr int FirstPulledFrame = 31;  // from this frame on, the bodies fall faster than by gravity alone
constexpr float ExtraPull = 0.1f;     // by how much their speed then rises in each frame
constexpr float TippingSeconds = 0.45f;
constexpr float DegreesPerPush = 30;  // how far a limb turns if it is pushed at a speed of 1

// In DirectionVector, the rigid bodies come first, and the limbs after them.
Vector3 PushOf(const DeathAnimationSettings* settings, std::size_t part) {
  const bool isPushed = settings && part < settings->DirectionVector.size();
  return isPushed ? settings->DirectionVector[part] : Vector3();
}

// `push` is seen from the body: X leads to its right, and Z ahead.
Engine::Rotation LyingRotation(const Engine::Rotation& standing, const Vector3& push) {
  const bool isPushedAside = push.X != 0 || push.Z != 0;
  const Vector3 backwards{0, 0, -1};
  const Vector3 fall = isPushedAside ? Normalized(Vector3{push.X, 0, push.Z}) : backwards;

  // A falling body turns by 90 degrees about a line on the ground. If it falls ahead, for example, this line leads from
  // its left to its right.
  const Vector3 acrossFall = Cross({0, 1, 0}, fall);
  return standing * Engine::Rotation::AboutAxis(acrossFall, 90);
}

void Throw(Engine::RigidBody& body, const Vector3& velocity, float floor) {
  body.IsKinematic = false;  // the physics move it from now on
  body.UsesGravity = true;
  body.Floor = floor;  // the height of the ground
  body.Velocity = {};
  body.AddImpulse(velocity * body.Mass);
}

}  // namespace

DeathAnimationSettings* DeathAnimationSettings::AnyOf(const std::vector<Ref<DeathAnimationSettings>>& variants) {
  if (variants.empty()) return nullptr;
  return variants[Engine::Random::Range(0, static_cast<int>(variants.size()))].Get();
}

// The figure consists of rigid bodies, which fly through the air, and of limbs, which stay at these bodies and only
// swing.
void DeathAnimatorMono::KillCharacter(const DeathAnimationSettings* settings) {
  if (!Owner().IsActiveInScene()) return;  // a hidden figure doesn't fall

  const bool isStanding = _placesBeforeFall.empty();  // StandUp has emptied it, or the figure has never fallen
  if (isStanding) NotePlaces();                       // fills it

  // The bodies begin to fly now, and `lying` says how each of them has to be turned when it lies on the ground.
  std::vector<Engine::Rotation> lying = ThrowBodies(settings);
  std::vector<Vector3> limbPushes;  // the settings list the pushes of the bodies first, and then these
  for (std::size_t i = 0; i < Limbs.size(); ++i) limbPushes.push_back(PushOf(settings, Rigidbodies.size() + i));

  ShowShadow(false);  // the shadow would stay where the figure stood

  _fall.Stop();  // the fall after an earlier blow
  _fall = StartRoutine(Fall(std::move(lying), std::move(limbPushes)));
}

// The figure that falls consists of several rigid bodies. Throws each of them, and returns how it has to be turned when
// it lies on the ground.
std::vector<Engine::Rotation> DeathAnimatorMono::ThrowBodies(const DeathAnimationSettings* settings) const {
  // The bodies fall down to the height of this object, and are pushed in directions that are relative to it. Some
  // figures have an object of their own for this, which stands on the ground (PlaceHolderTransform).
  const Engine::Object& ground = PlaceHolderTransform ? *PlaceHolderTransform : Owner();
  std::vector<Engine::Rotation> lying;
  for (std::size_t i = 0; i < Rigidbodies.size(); ++i) {
    const Vector3 push = PushOf(settings, i);
    Throw(*Rigidbodies[i], ground.Rotation() * push, ground.Position().Y);
    lying.push_back(LyingRotation(ground.Rotation(), push));
  }
  return lying;
}

// StandUp puts the parts back to these places.
void DeathAnimatorMono::NotePlaces() {
  for (const auto& body : Rigidbodies) _placesBeforeFall.push_back(body->Owner().Local());
  for (const auto& limb : Limbs) _placesBeforeFall.push_back(limb->Local());
}

// The physics move the rigid bodies, but don't turn them. So this function tips them over.
Framework::Awaiter<> DeathAnimatorMono::Fall(std::vector<Engine::Rotation> lying, std::vector<Vector3> limbPushes) {
  std::vector<Engine::Rotation> upright;
  for (const auto& body : Rigidbodies) upright.push_back(body->Owner().Rotation());

  float seconds = 0;
  for (int frame = 1; frame <= FramesOfFall; ++frame) {
    co_await Engine::EndOfFrame();
    seconds += Engine::Time::Delta();

    const float tipped = std::min(seconds / TippingSeconds, 1.0f);  // from 0, upright, to 1, lying
    const bool isPulled = frame >= FirstPulledFrame;                // the last part of the fall is faster
    for (std::size_t i = 0; i < Rigidbodies.size(); ++i) {
      Rigidbodies[i]->Owner().SetRotation(Engine::Rotation::Slerp(upright[i], lying[i], tipped));
      if (isPulled) Rigidbodies[i]->Velocity.Y -= ExtraPull;
    }
    SwingLimbs(limbPushes, seconds);
  }
}

// `seconds` is the time since the fall has begun.
void DeathAnimatorMono::SwingLimbs(const std::vector<Vector3>& pushes, float seconds) const {
  // A limb with a push of 1 comes to rest at an angle of 30 degrees (DegreesPerPush). Before, it swings past this angle
  // and back, less and less each time.
  constexpr float swingSpeed = 11, calmingSpeed = 4;
  const float swing = std::exp(-calmingSpeed * seconds) * std::cos(swingSpeed * seconds);
  const float degrees = DegreesPerPush * (1 - swing);

  for (std::size_t i = 0; i < Limbs.size(); ++i) {
    // A limb hangs down. To swing it ahead (Z), turn it about the X axis, and to swing it aside (X), about the Z axis.
    const Vector3& push = pushes[i];
    const auto swung = Engine::Rotation::FromEuler({-push.Z * degrees, 0, push.X * degrees});
    const std::size_t place = Rigidbodies.size() + i;  // in _placesBeforeFall, the limbs come after the rigid bodies
    Limbs[i]->SetLocalRotation(swung * _placesBeforeFall[place].Rotation);
  }
}

// Ends the fall of a beaten fighter.
void DeathAnimatorMono::ResetRigidbody() {
  _fall.Stop();
  for (const auto& body : Rigidbodies) {
    body->IsKinematic = true;  // the physics don't move it any more
    body->UsesGravity = false;
  }
}

void DeathAnimatorMono::StandUp() {
  ResetRigidbody();

  // KillCharacter has stored the places of all parts: first those of the rigid bodies, and then those of the limbs.
  for (std::size_t i = 0; i < _placesBeforeFall.size(); ++i) {
    const bool isBody = i < Rigidbodies.size();
    Engine::Object& part = isBody ? Rigidbodies[i]->Owner() : *Limbs[i - Rigidbodies.size()];
    part.SetLocal(_placesBeforeFall[i]);
  }
  _placesBeforeFall.clear();
  ShowShadow(true);
}

void DeathAnimatorMono::ShowShadow(bool isShown) const {
  if (auto* const shadow = Owner().Find<Engine::Shapes::Shadow>()) shadow->SetEnabled(isShown);
}

}  // namespace Zendrik::Game
