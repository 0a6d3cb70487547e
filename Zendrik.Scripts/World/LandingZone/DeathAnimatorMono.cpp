#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Rendering/Shapes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DeathAnimationSettings, DeathAnimatorMono> classes;

constexpr int FramesOfFall = 179;        // how many frames a fall is shown
constexpr int FirstPulledFrame = 31;     // from this frame on, the bodies fall faster than by gravity alone
constexpr float ExtraPull = 0.1f;        // by how much their speed then rises in each frame
constexpr float TippingSeconds = 0.45f;  // how long a body needs to tip over
constexpr float DegreesPerPush = 30;     // how far a limb turns if it is pushed at a speed of 1

// Returns how fast the blow throws a part of the figure. In DirectionVector, the rigid bodies come first, and the limbs
// after them. The result is relative to how the figure is turned.
Vector3 PushOf(const DeathAnimationSettings* settings, std::size_t part) {
  const bool isPushed = settings && part < settings->DirectionVector.size();
  return isPushed ? settings->DirectionVector[part] : Vector3();
}

// Returns how a body lies on the ground after a push has tipped it over. `standing` is the rotation that the body had
// before. `push` is seen from the body: X leads to its right, and Z ahead.
Engine::Rotation LyingRotation(const Engine::Rotation& standing, const Vector3& push) {
  const bool isPushedAside = push.X != 0 || push.Z != 0;
  const Vector3 backwards{0, 0, -1};
  const Vector3 fall = isPushedAside ? Normalized(Vector3{push.X, 0, push.Z}) : backwards;

  // A falling body turns by 90 degrees about a line on the ground. If it falls ahead, for example, this line leads from
  // its left to its right.
  const Vector3 acrossFall = Cross({0, 1, 0}, fall);
  return standing * Engine::Rotation::AboutAxis(acrossFall, 90);
}

// Lets the physics move a body. It flies with this velocity, and falls to the ground, which is at the height `floor`.
void Throw(Engine::RigidBody& body, const Vector3& velocity, float floor) {
  body.IsKinematic = false;
  body.UsesGravity = true;
  body.Floor = floor;
  body.Velocity = {};
  body.AddImpulse(velocity * body.Mass);
}

}  // namespace

DeathAnimationSettings* DeathAnimationSettings::AnyOf(const std::vector<Ref<DeathAnimationSettings>>& variants) {
  if (variants.empty()) return nullptr;
  return variants[Engine::Random::Range(0, static_cast<int>(variants.size()))].Get();
}

// Pushes all parts of the figure, as the settings say, and starts its fall. The parts are rigid bodies, which fly
// through the air, and limbs, which stay at these bodies and only swing.
void DeathAnimatorMono::KillCharacter(const DeathAnimationSettings* settings) {
  if (!Owner().IsActiveInScene()) return;     // a hidden figure doesn't fall
  const bool isStanding = _standing.empty();  // otherwise, the figure is lying already
  if (isStanding) NotePlaces();

  // The bodies begin to fly now, and `lying` says how each of them has to be turned when it lies on the ground.
  std::vector<Engine::Rotation> lying = ThrowBodies(settings);
  std::vector<Vector3> limbPushes;  // the settings list the pushes of the bodies first, and then these
  for (std::size_t i = 0; i < Limbs.size(); ++i) limbPushes.push_back(PushOf(settings, Rigidbodies.size() + i));

  ShowShadow(false);  // the shadow would stay where the figure stood

  // In each frame from now on, Fall turns the bodies a little further, and swings the limbs.
  _fall.Stop();
  _fall = StartRoutine(Fall(std::move(lying), std::move(limbPushes)));
}

// Called when the figure is killed. Lets the parts of which it consists, the rigid bodies, fly as the settings say.
// Returns how each of them has to lie in the end.
std::vector<Engine::Rotation> DeathAnimatorMono::ThrowBodies(const DeathAnimationSettings* settings) const {
  // The bodies are pushed in directions that are relative to this object, and fall down to its height.
  const Engine::Object& ground = PlaceHolderTransform ? *PlaceHolderTransform : Owner();
  std::vector<Engine::Rotation> lying;
  for (std::size_t i = 0; i < Rigidbodies.size(); ++i) {
    const Vector3 push = PushOf(settings, i);
    Throw(*Rigidbodies[i], ground.Rotation() * push, ground.Position().Y);
    lying.push_back(LyingRotation(ground.Rotation(), push));
  }
  return lying;
}

// Notes where all parts of the standing figure are, so that StandUp can put them back.
void DeathAnimatorMono::NotePlaces() {
  for (const auto& body : Rigidbodies) _standing.push_back(body->Owner().Local());
  for (const auto& limb : Limbs) _standing.push_back(limb->Local());
}

// Shows the fall, frame by frame. The physics let the rigid bodies fly and fall to the ground. This function tips them
// over, and lets the limbs swing. `lying` says how each body lies in the end.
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

// Called in each frame of the fall. Lets each limb swing in the direction of its push. `seconds` is the time since the
// fall has begun.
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
    const std::size_t place = Rigidbodies.size() + i;  // in _standing, the limbs come after the rigid bodies
    Limbs[i]->SetLocalRotation(swung * _standing[place].Rotation);
  }
}

// Ends the fall. The figure stays as it lies, because the physics don't move its bodies any more.
void DeathAnimatorMono::ResetRigidbody() {
  _fall.Stop();
  for (const auto& body : Rigidbodies) {
    body->IsKinematic = true;
    body->UsesGravity = false;
  }
}

// Ends the fall, and puts all parts of the figure back to where they were before.
void DeathAnimatorMono::StandUp() {
  ResetRigidbody();
  // _standing holds the places of the rigid bodies, followed by the places of the limbs.
  for (std::size_t i = 0; i < _standing.size(); ++i) {
    const bool isBody = i < Rigidbodies.size();
    Engine::Object& part = isBody ? Rigidbodies[i]->Owner() : *Limbs[i - Rigidbodies.size()];
    part.SetLocal(_standing[i]);
  }
  _standing.clear();
  ShowShadow(true);
}

// Shows or hides the figure's shadow. While the figure lies, the shadow is hidden, because it would stay where the
// figure stood.
void DeathAnimatorMono::ShowShadow(bool isShown) const {
  if (auto* const shadow = Owner().Find<Engine::Shapes::Shadow>()) shadow->SetEnabled(isShown);
}

}  // namespace Zendrik::Game
