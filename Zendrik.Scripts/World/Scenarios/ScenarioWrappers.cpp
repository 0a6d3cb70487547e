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

struct AngleCurves : IEvaluate<Rotation> {
  explicit AngleCurves(VectorAnimationCurve curves) : Curves(std::move(curves)) {}
  Rotation Evaluate(float progress) override { return Rotation::FromEuler(Curves.Evaluate(progress)); }
  VectorAnimationCurve Curves;
};

struct TargetedScenarioWrapper : ScenarioWrapper {
  Engine::Ref<Engine::Object> Target;
  float Duration = 0;

  template <class Provider, class Changer>
  Changer ChangerOf(Provider* injected, Changer (Provider::*get)()) const {
    if (Changer changer = injected ? (injected->*get)() : nullptr) return changer;
    if (Provider* const own = Target ? Target->Find<Provider>() : nullptr) return (own->*get)();
    throw Framework::ArgumentError(fmt::format("{} doesn't have {} component", Target ? Engine::ToText(*Target) : "",
                                               Framework::TypeName(typeid(Provider))));
  }

  using Self = TargetedScenarioWrapper;
  static constexpr MembersAfter<ScenarioWrapper, &Self::Target, &Self::Duration> DeclareFields;
};

struct EmptyScenarioWrapper : ScenarioWrapper {
  ScenarioPtr Create(const ChangerProviders&) const override { return std::make_shared<ActionScenario>(); }
};

struct MovePositionScenarioWrapper : TargetedScenarioWrapper {
  VectorAnimationCurve Curves;

  ScenarioPtr Create(const ChangerProviders& injected) const override {
    return std::make_shared<ChangeBetweenScenario<Vector3>>(
        ChangerOf(injected.Position, &IPositionChangerProvider::PositionChanger), Duration,
        std::make_shared<PositionCurves>(Curves), NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &MovePositionScenarioWrapper::Curves> DeclareFields;
};

struct RotateScenarioWrapper : TargetedScenarioWrapper {
  VectorAnimationCurve Curves;  // in degrees

  ScenarioPtr Create(const ChangerProviders& injected) const override {
    return std::make_shared<ChangeBetweenScenario<Rotation>>(
        ChangerOf(injected.Rotation, &IRotationChangerProvider::RotationChanger), Duration,
        std::make_shared<AngleCurves>(Curves), NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &RotateScenarioWrapper::Curves> DeclareFields;
};

struct LookAtScenarioWrapper : TargetedScenarioWrapper {
  Vector3 LookAt;

  ScenarioPtr Create(const ChangerProviders& injected) const override {
    const auto changer = ChangerOf(injected.Rotation, &IRotationChangerProvider::RotationChanger);
    const Vector3 from = ChangerOf(injected.Position, &IPositionChangerProvider::PositionChanger)->Value();
    return std::make_shared<ChangeBetweenScenario<Rotation>>(
        changer, Duration, std::make_shared<QuaternionLerp>(changer->Value(), Rotation::Looking(LookAt - from)),
        NeedWait);
  }
  static constexpr MembersAfter<TargetedScenarioWrapper, &LookAtScenarioWrapper::LookAt> DeclareFields;
};

struct ShakeScenarioWrapper : ScenarioWrapper {
  float ShakeDuration = 0.1f;
  Engine::Curve ShakeCurve;
  Engine::Vector2 ShakeAmount;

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

ScenarioPtr SequenceScenarioWrapper::Create(const ChangerProviders& injected) const {
  const auto sequence = std::make_shared<SequenceScenario>();
  for (const auto& child : ScenarioFields) sequence->Enqueue(child ? child->Create(injected) : nullptr);
  return sequence;
}

ScenarioPtr ParallelScenarioWrapper::Create(const ChangerProviders& injected) const {
  const auto parallel = std::make_shared<ParallelScenario>();
  for (const auto& child : ScenarioFields) parallel->Add(child ? child->Create(injected) : nullptr);
  return parallel;
}

}  // namespace Zendrik::Game
