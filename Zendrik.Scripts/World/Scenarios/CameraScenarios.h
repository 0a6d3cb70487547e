#pragma once

#include <optional>

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

// The angles are in degrees. The curve says how far the change has got, from 0 to 1, after which part of the duration.
// The scenario finishes after the duration or, if `breakTime` is above 0, after that many seconds.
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

// Turns the camera in a random direction and back, as the curve says. `amount` holds the smallest and the largest angle
// in degrees.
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
  Engine::Vector3 _swing;                     // the angles in degrees by which the camera is turned at most
  std::optional<Engine::Rotation> _original;  // how the camera was turned before
};

}  // namespace Zendrik::Game
