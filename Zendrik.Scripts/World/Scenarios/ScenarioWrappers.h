#pragma once

#include <memory>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

// Scenarios that are described in JSON files, such as how the camera jolts at a shot. Each call of Create makes a new
// scenario from the description.
//
//   "ScenarioFields": [{ "FOVScenarioWrapper": { "Curve": [[0, 0], [1, 1]], "Duration": 0.4,
//                                                "StartFov": 50, "EndFov": 45 } },
//                      { "MovePositionScenarioWrapper": { "Curves": { "Y": [[0, 0], [1, -0.5]] }, "Duration": 0.4 } }]
//
// ScenarioWrappers.cpp lists all kinds, with their fields. Some scenarios move or turn something. Pass this to Create,
// or name an object as the "Target" in the JSON file.
namespace Zendrik::Game {

// Something, such as a camera, that scenarios from JSON files can move.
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

// What a scenario from a JSON file moves and turns. Both may be null.
struct ChangerProviders {
  IPositionChangerProvider* Position = nullptr;
  IRotationChangerProvider* Rotation = nullptr;
};

// For a position, or for the angles of a rotation.
struct VectorAnimationCurve {
  Engine::Curve X, Y, Z;

  Engine::Vector3 Evaluate(float time) const { return {X.At(time), Y.At(time), Z.At(time)}; }
  static void DeclareFields(Framework::Fields<VectorAnimationCurve> fields);
};

// A scenario as a JSON file describes it.
struct ScenarioWrapper {
  bool NeedWait = false;  // true if the game has to wait until the scenario has finished

  virtual ~ScenarioWrapper() = default;
  virtual ScenarioPtr Create(const ChangerProviders& injected = {}) const = 0;

  static void DeclareFields(Framework::Fields<ScenarioWrapper> fields);
  static void DeclareVariants(Framework::Variants<std::unique_ptr<ScenarioWrapper>> variants);
};

// For these two, NeedWait has no effect. The game waits if one of the ScenarioFields needs that.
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
