#include "Zendrik.Scripts/World/Scenarios/CameraScenarios.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

namespace Zendrik::Game {

FOVScenario::FOVScenario(Engine::Ref<Engine::Camera> camera, Engine::Curve curve, float duration, float startFov,
                         float endFov, bool needWait, float breakTime)
    : Scenario(needWait),
      _camera(camera),
      _curve(std::move(curve)),
      _duration(duration),
      _startFov(startFov),
      _endFov(endFov),
      _breakTime(breakTime > 0 ? breakTime : duration) {}

// Usually, `_breakTime` is the `_duration`. If it is shorter, the scenario finishes in the middle of the change.
bool FOVScenario::EvaluateTick() {
  _time += Engine::Time::Delta();
  if (_camera) {
    const float share = _curve.At(ProgressOf(_time, _duration));
    _camera->FieldOfView = FloatLerp(_startFov, _endFov).Evaluate(share);
  }
  return _time >= _breakTime;
}

ShakeScenario::ShakeScenario(Engine::Ref<Engine::Object> camera, Engine::Curve curve, float duration,
                             Engine::Vector2 amount, bool needWait)
    : Scenario(needWait), _camera(camera), _curve(std::move(curve)), _duration(duration) {
  using Engine::Random::Range;
  // Turn it up or down, and to the left or right. Range(0, 2) returns 0 or 1.
  const float signX = Range(0, 2) ? 1.0f : -1.0f;
  const float signY = Range(0, 2) ? 1.0f : -1.0f;
  // The angle up or down differs a little from the angle to the left or right.
  const float shareX = Range(0.9f, 1.0f);
  const float shareY = Range(0.9f, 1.0f);
  const float degrees = Range(amount.X, amount.Y);  // `amount` holds the smallest and the largest angle
  _swing = Engine::Vector3{signX * shareX, signY * shareY, 0} * degrees;
}

void ShakeScenario::Start() {
  if (_camera) _original = _camera->Local().Rotation;
}

bool ShakeScenario::EvaluateTick() {
  const bool hasNoCamera = !_camera || !_original;
  const bool isOver = _elapsed >= _duration;
  if (hasNoCamera || isOver) {
    ForceDestroy();  // turns the camera back
    return true;
  }
  _elapsed += Engine::Time::Delta();
  const Engine::Vector3 angles = _swing * _curve.At(_elapsed / _duration);
  _camera->SetLocalRotation(*_original * Engine::Rotation::FromEuler(angles));
  return false;
}

void ShakeScenario::ForceDestroy() {
  if (_camera && _original) _camera->SetLocalRotation(*_original);
}

}  // namespace Zendrik::Game
