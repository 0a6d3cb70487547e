#pragma once

#include <memory>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

// Scenarios as content describes them, such as the camera's jolt at a shot. Each Create makes a fresh one.
//
//   "ScenarioFields": [{ "FOVScenarioWrapper": { "Curve": [[0, 0], [1, 1]], "Duration": 0.4,
//                                                "StartFov": 50, "EndFov": 45 } },
//                      { "MovePositionScenarioWrapper": { "Curves": { "Y": [[0, 0], [1, -0.5]] }, "Duration": 0.4 } }]
//
// ScenarioWrappers.cpp has every kind with its fields. Those that move or turn something get their changer from the
// provider that was injected, or else from one on their "Target".
namespace Zendrik::Game {

class IPositionChangerProvider {
 public:
  virtual ~IPositionChangerProvider() = default;
  virtual std::shared_ptr<IValueChanger<Engine::Vector3>> PositionChanger() = 0;
};
class IRotationChangerProvider {
 public:
  virtual ~IRotationChangerProvider() = default;
  virtual std::shared_ptr<IValueChanger<Engine::Rotation>> RotationChanger() = 0;
};

// Either may be null.
struct ChangerProviders {
  IPositionChangerProvider* Position = nullptr;
  IRotationChangerProvider* Rotation = nullptr;
};

struct VectorAnimationCurve {
  Engine::Curve X, Y, Z;

  Engine::Vector3 Evaluate(float time) const { return {X.At(time), Y.At(time), Z.At(time)}; }
  static void DeclareFields(Framework::Fields<VectorAnimationCurve> fields);
};

struct ScenarioWrapper {
  bool NeedWait = false;

  virtual ~ScenarioWrapper() = default;
  virtual ScenarioPtr Create(const ChangerProviders& injected = {}) const = 0;

  static void DeclareFields(Framework::Fields<ScenarioWrapper> fields);
  static void DeclareVariants(Framework::Variants<std::unique_ptr<ScenarioWrapper>> variants);
};

// These two are waited for as their children are.
struct SequenceScenarioWrapper : ScenarioWrapper {
  std::vector<std::unique_ptr<ScenarioWrapper>> ScenarioFields;

  ScenarioPtr Create(const ChangerProviders& injected = {}) const override;
  static void DeclareFields(Framework::Fields<SequenceScenarioWrapper> fields);
};
struct ParallelScenarioWrapper : ScenarioWrapper {
  std::vector<std::unique_ptr<ScenarioWrapper>> ScenarioFields;

  ScenarioPtr Create(const ChangerProviders& injected = {}) const override;
  static void DeclareFields(Framework::Fields<ParallelScenarioWrapper> fields);
};

}  // namespace Zendrik::Game
