#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Rendering/Shapes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DeathAnimationSettings, DeathAnimatorMono> classes;

// Between these frames of a fall, bodies are pulled down by so much more speed in each.
constexpr int FirstPulledFrame = 31, LastPulledFrame = 179;
constexpr float ExtraPull = 0.1f;
constexpr float TippingSeconds = 0.45f;
constexpr float DegreesPerPush = 30;

}  // namespace

DeathAnimationSettings* DeathAnimationSettings::AnyOf(const std::vector<Ref<DeathAnimationSettings>>& variants) {
  return variants.empty() ? nullptr : variants[Engine::Random::Range(0, static_cast<int>(variants.size()))].Get();
}

void DeathAnimatorMono::KillCharacter(const DeathAnimationSettings* settings) {
  if (!Owner().IsActiveInScene()) return;
  const Engine::Object& ground = PlaceHolderTransform ? *PlaceHolderTransform : Owner();
  const bool wasStanding = _standing.empty();
  std::vector<Engine::Rotation> lying;
  for (std::size_t i = 0; i < Rigidbodies.size(); ++i) {
    Engine::RigidBody& body = *Rigidbodies[i];
    if (wasStanding) _standing.push_back(body.Owner().Local());
    const Vector3 push = settings && i < settings->DirectionVector.size() ? settings->DirectionVector[i] : Vector3();
    body.IsKinematic = false;
    body.UsesGravity = true;
    body.Floor = ground.Position().Y;
    body.Velocity = {};
    body.AddImpulse(ground.Rotation() * push * body.Mass);

    const Vector3 way = push.X == 0 && push.Z == 0 ? Vector3{0, 0, -1} : Normalized(Vector3{push.X, 0, push.Z});
    lying.push_back(ground.Rotation() * Engine::Rotation::AboutAxis(Cross({0, 1, 0}, way), 90));
  }
  std::vector<Vector3> flings;
  for (std::size_t i = Rigidbodies.size(); const Ref<Engine::Object>& limb : Limbs) {
    if (wasStanding) _standing.push_back(limb->Local());
    flings.push_back(settings && i < settings->DirectionVector.size() ? settings->DirectionVector[i++] : Vector3());
  }
  ShowShadow(false);
  _fall.Stop();
  _fall = StartRoutine(Fall(std::move(lying), std::move(flings)));
}

Framework::Awaiter<> DeathAnimatorMono::Fall(std::vector<Engine::Rotation> lying, std::vector<Vector3> flings) {
  std::vector<Engine::Rotation> upright;
  for (const auto& body : Rigidbodies) upright.push_back(body->Owner().Rotation());
  float seconds = 0;
  for (int frame = 1; frame <= LastPulledFrame; ++frame) {
    co_await Engine::EndOfFrame();
    seconds += Engine::Time::Delta();
    for (std::size_t i = 0; i < Rigidbodies.size(); ++i) {
      const float tipped = std::min(seconds / TippingSeconds, 1.0f);
      Rigidbodies[i]->Owner().SetRotation(Engine::Rotation::Slerp(upright[i], lying[i], tipped));
      if (frame >= FirstPulledFrame) Rigidbodies[i]->Velocity.Y -= ExtraPull;
    }
    // A limb swings past where it comes to lie, and back.
    const float swing = DegreesPerPush * (1 - std::exp(-4 * seconds) * std::cos(11 * seconds));
    for (std::size_t i = 0; i < Limbs.size(); ++i) {
      const Engine::Rotation flung = Engine::Rotation::FromEuler({-flings[i].Z * swing, 0, flings[i].X * swing});
      Limbs[i]->SetLocalRotation(flung * _standing[Rigidbodies.size() + i].Rotation);
    }
  }
}

void DeathAnimatorMono::ResetRigidbody() {
  _fall.Stop();
  for (const auto& body : Rigidbodies) {
    body->IsKinematic = true;
    body->UsesGravity = false;
  }
}

void DeathAnimatorMono::StandUp() {
  ResetRigidbody();
  for (std::size_t i = 0; i < _standing.size(); ++i) {
    (i < Rigidbodies.size() ? Rigidbodies[i]->Owner() : *Limbs[i - Rigidbodies.size()]).SetLocal(_standing[i]);
  }
  _standing.clear();
  ShowShadow(true);
}

// It would stay behind where the figure stood.
void DeathAnimatorMono::ShowShadow(bool isShown) const {
  if (auto* const shadow = Owner().Find<Engine::Shapes::Shadow>()) shadow->SetEnabled(isShown);
}

}  // namespace Zendrik::Game
