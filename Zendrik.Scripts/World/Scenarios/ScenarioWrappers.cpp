#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

#include <fmt/format.h>

#include "Engine/Rendering/Camera.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/CameraScenarios.h"

namespace Zendrik::Game {
namespace {

using Engine::Rotation;
using Engine::Vector3;
using Framework::MembersAfter;

struct PositionCurves : IEvaluate<Vector3> {
  explicit PositionCurves(VectorAnimationCurve curves) : Curves(std::move(curves)) {}
  Vector3 Evaluate(float progress) override { return Curves.Evaluate(progress); }
  VectorAnimationCurve Curves;
};

// The curves give angles in degrees.
struct AngleCurves : IEvaluate<Rotation> {
  explicit AngleCurves(VectorAnimationCurve curves) : Curves(std::move(curves)) {}
  Rotation Evaluate(float progress) override { return Rotation::FromEuler(Curves.Evaluate(progress)); }
  VectorAnimationCurve Curves;
};

// For scenarios that move or turn something.
struct TargetedScenarioWrapper : ScenarioWrapper {
  Engine::Ref<Engine::Object> Target;
  float Duration = 0;  // in seconds

  // A changer moves or turns an object, such as a camera. `get` is the function by which the provider returns it, for
  // example &IPositionChangerProvider::PositionChanger.
  template <class Provider, class Changer>
  Changer ChangerOf(Provider* injected, Changer (Provider::*get)()) const {
    // The code that creates the scenario can say what has to be moved (`injected`).
    Changer injectedChanger = injected ? (injected->*get)() : nullptr;
    if (injectedChanger) return injectedChanger;

    // Otherwise, the scenario moves the object that its JSON file names as the `Target`.
    Provider* const component = Target ? Target->Find<Provider>() : nullptr;
    if (component) return (component->*get)();
    const std::string target = Target ? Engine::ToText(*Target) : "";
    throw Framework::ArgumentError(
        fmt::format("{} doesn't have {} component", target, Framework::TypeName(typeid(Provider))));
  }

  using Self = TargetedScenarioWrapper;
  static constexpr MembersAfter<ScenarioWrapper, &Self::Target, &Self::Duration> DeclareFields;
};

// A JSON file can use this where it has to name a scenario.
struct EmptyScenarioWrapper : ScenarioWrapper {
  ScenarioPtr Create(const ChangerProviders&) const override { return std::make_shared<ActionScenario>(); }
};

struct MovePositionScenarioWrapper : TargetedScenarioWrapper {
  VectorAnimationCurve Curves;  // the position after which part of the duration

  ScenarioPtr Create(const ChangerProviders& injected) const override {
    return std::make_shared<ChangeBetweenScenario<Vector3>>(
        ChangerOf(injected.Position, &IPositionChangerProvider::PositionChanger), Duration,
        std::make_shared<PositionCurves>(Curves), NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &MovePositionScenarioWrapper::Curves> DeclareFields;
};

struct RotateScenarioWrapper : TargetedScenarioWrapper {
  VectorAnimationCurve Curves;  // the angles in degrees after which part of the duration

  ScenarioPtr Create(const ChangerProviders& injected) const override {
    return std::make_shared<ChangeBetweenScenario<Rotation>>(
        ChangerOf(injected.Rotation, &IRotationChangerProvider::RotationChanger), Duration,
        std::make_shared<AngleCurves>(Curves), NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &RotateScenarioWrapper::Curves> DeclareFields;
};

struct LookAtScenarioWrapper : TargetedScenarioWrapper {
  Vector3 LookAt;

  // The caller can pass the object that is turned (`injected`). Otherwise, ChangerOf takes the one that the JSON file
  // names.
  ScenarioPtr Create(const ChangerProviders& injected) const override {
    // Through these two, the object's rotation and position can be read and changed.
    const auto rotation = ChangerOf(injected.Rotation, &IRotationChangerProvider::RotationChanger);
    const auto position = ChangerOf(injected.Position, &IPositionChangerProvider::PositionChanger);
    const Rotation towardsPoint = Rotation::Looking(LookAt - position->Value());
    const auto turning = std::make_shared<QuaternionLerp>(rotation->Value(), towardsPoint);
    return std::make_shared<ChangeBetweenScenario<Rotation>>(rotation, Duration, turning, NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &LookAtScenarioWrapper::LookAt> DeclareFields;
};

struct ShakeScenarioWrapper : ScenarioWrapper {
  float ShakeDuration = 0.1f;
  Engine::Curve ShakeCurve;
  Engine::Vector2 ShakeAmount;  // the smallest and the largest angle in degrees

  ScenarioPtr Create(const ChangerProviders&) const override {
    Engine::Camera* const camera = Engine::Camera::Main();
    return std::make_shared<ShakeScenario>(camera ? &camera->Owner() : nullptr, ShakeCurve, ShakeDuration, ShakeAmount,
                                           NeedWait);
  }
  using Self = ShakeScenarioWrapper;
  static constexpr MembersAfter<ScenarioWrapper, &Self::ShakeDuration, &Self::ShakeCurve, &Self::ShakeAmount>
      DeclareFields;
};

struct FOVScenarioWrapper : ScenarioWrapper {
  Engine::Curve Curve;
  float Duration = 0, StartFov = 0, EndFov = 0;

  ScenarioPtr Create(const ChangerProviders&) const override {
    return std::make_shared<FOVScenario>(Engine::Camera::Main(), Curve, Duration, StartFov, EndFov, NeedWait);
  }
  using Self = FOVScenarioWrapper;
  static constexpr MembersAfter<ScenarioWrapper, &Self::Curve, &Self::Duration, &Self::StartFov, &Self::EndFov>
      DeclareFields;
};

struct WaitTimeScenarioWrapper : ScenarioWrapper {
  float WaitDuration = 0.1f;

  ScenarioPtr Create(const ChangerProviders&) const override {
    return std::make_shared<WaitTimeScenario>(WaitDuration, NeedWait);
  }
  static constexpr MembersAfter<ScenarioWrapper, &WaitTimeScenarioWrapper::WaitDuration> DeclareFields;
};

const Engine::Register<EmptyScenarioWrapper, MovePositionScenarioWrapper, RotateScenarioWrapper, LookAtScenarioWrapper,
                       ShakeScenarioWrapper, FOVScenarioWrapper, WaitTimeScenarioWrapper, SequenceScenarioWrapper,
                       ParallelScenarioWrapper>
    classes;

}  // namespace

void VectorAnimationCurve::DeclareFields(Framework::Fields<VectorAnimationCurve> fields) {
  Framework::Members<&VectorAnimationCurve::X, &VectorAnimationCurve::Y, &VectorAnimationCurve::Z>()(fields);
}

void ScenarioWrapper::DeclareFields(Framework::Fields<ScenarioWrapper> fields) {
  fields("NeedWait", &ScenarioWrapper::NeedWait);
}

void ScenarioWrapper::DeclareVariants(Framework::Variants<std::unique_ptr<ScenarioWrapper>> variants) {
  Engine::AddRegistered(variants);
}

void SequenceScenarioWrapper::DeclareFields(Framework::Fields<SequenceScenarioWrapper> fields) {
  fields("ScenarioFields", &SequenceScenarioWrapper::ScenarioFields);
}

void ParallelScenarioWrapper::DeclareFields(Framework::Fields<ParallelScenarioWrapper> fields) {
  fields("ScenarioFields", &ParallelScenarioWrapper::ScenarioFields);
}

// A scenario is something that is played over some frames, such as a jolt of the camera. This one plays others one
// after the other. `injected` can say what they move or turn.
ScenarioPtr SequenceScenarioWrapper::Create(const ChangerProviders& injected) const {
  const auto sequence = std::make_shared<SequenceScenario>();
  for (const auto& child : ScenarioFields) {  // as the JSON file lists them
    if (child) sequence->Enqueue(child->Create(injected));
  }
  return sequence;
}

// The caller can say in `injected` what the scenarios move or turn, such as a camera.
ScenarioPtr ParallelScenarioWrapper::Create(const ChangerProviders& injected) const {
  const auto parallel = std::make_shared<ParallelScenario>();
  for (const auto& child : ScenarioFields) {  // as the JSON file lists them
    if (child) parallel->Add(child->Create(injected));
  }
  return parallel;
}

}  // namespace Zendrik::Game
