#pragma once

#include <optional>

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

// Changes the field of view along a curve, and finishes at the break time; one of 0 or less is the duration.
class FOVScenario : public Scenario {
 public:
  FOVScenario(Engine::Ref<Engine::Camera> camera, Engine::Curve curve, float duration, float startFov, float endFov,
              bool needWait, float breakTime = -1);

  void Start() override { _time = 0; }
  bool EvaluateTick() override;
  void SpeedUp() override { _time = _breakTime; }

 private:
  Engine::Ref<Engine::Camera> _camera;
  Engine::Curve _curve;
  float _duration, _startFov, _endFov, _breakTime;
  float _time = 0;
};

// Turns the camera to and fro in a direction of its own, by an amount of degrees from a range, and then back.
class ShakeScenario : public Scenario {
 public:
  ShakeScenario(Engine::Ref<Engine::Object> camera, Engine::Curve curve, float duration, Engine::Vector2 amount,
                bool needWait);

  void Start() override;
  bool EvaluateTick() override;
  void ForceDestroy() override;
  void SpeedUp() override { _elapsed = _duration; }

 private:
  Engine::Ref<Engine::Object> _camera;
  Engine::Curve _curve;
  float _duration;
  float _elapsed = 0;
  Engine::Vector3 _swing;
  std::optional<Engine::Rotation> _original;
};

}  // namespace Zendrik::Game
