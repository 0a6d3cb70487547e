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

bool FOVScenario::EvaluateTick() {
  _time += Engine::Time::Delta();
  if (_camera) _camera->FieldOfView = FloatLerp(_startFov, _endFov).Evaluate(_curve.At(ProgressOf(_time, _duration)));
  return _breakTime <= _time;
}

ShakeScenario::ShakeScenario(Engine::Ref<Engine::Object> camera, Engine::Curve curve, float duration,
                             Engine::Vector2 amount, bool needWait)
    : Scenario(needWait), _camera(camera), _curve(std::move(curve)), _duration(duration) {
  using Engine::Random::Range;
  _swing = {Range(0, 2) ? 1.0f : -1.0f, Range(0, 2) ? 1.0f : -1.0f, 0};
  _swing = _swing * Engine::Vector3{Range(0.9f, 1.0f), Range(0.9f, 1.0f), 0};
  _swing = _swing * Range(amount.X, amount.Y);
}

void ShakeScenario::Start() {
  if (_camera) _original = _camera->Local().Rotation;
}

bool ShakeScenario::EvaluateTick() {
  if (!_camera || !_original || _elapsed >= _duration) {
    ForceDestroy();
    return true;
  }
  _elapsed += Engine::Time::Delta();
  _camera->SetLocalRotation(*_original * Engine::Rotation::FromEuler(_swing * _curve.At(_elapsed / _duration)));
  return false;
}

void ShakeScenario::ForceDestroy() {
  if (_camera && _original) _camera->SetLocalRotation(*_original);
}

}  // namespace Zendrik::Game
