#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

#include <cmath>

#include "Engine/Animation/Animator.h"

namespace Zendrik::Game {

Engine::Rotation QuaternionLerp::Evaluate(float progress) {
  const float agreement = _from.X * _to.X + _from.Y * _to.Y + _from.Z * _to.Z + _from.W * _to.W;
  const auto [x, y, z, w] = Engine::Lerp(Engine::Vector4{_from.X, _from.Y, _from.Z, _from.W},
                                         Engine::Vector4{_to.X, _to.Y, _to.Z, _to.W} * (agreement < 0 ? -1.0f : 1.0f),
                                         std::clamp(progress, 0.0f, 1.0f));
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  return {x / length, y / length, z / length, w / length};
}

float AnimatorFloatChanger::Value() const {
  return _animator->GetFloat(_parameter);
}

void AnimatorFloatChanger::SetValue(const float& value) {
  _animator->SetFloat(_parameter, value);
}

}  // namespace Zendrik::Game
