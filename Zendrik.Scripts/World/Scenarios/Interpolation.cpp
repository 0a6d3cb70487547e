#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

#include <cmath>

#include "Engine/Animation/Animator.h"

namespace Zendrik::Game {

Engine::Rotation QuaternionLerp::Evaluate(float progress) {
  const Engine::Vector4 from{_from.X, _from.Y, _from.Z, _from.W};
  Engine::Vector4 to{_to.X, _to.Y, _to.Z, _to.W};

  // Two quaternions stand for the same rotation: `to` and its negative. Take the one that is nearer to `from`, so that
  // the object turns by the shorter way.
  const float product = _from.X * _to.X + _from.Y * _to.Y + _from.Z * _to.Z + _from.W * _to.W;
  if (product < 0) to = to * -1.0f;

  const auto [x, y, z, w] = Engine::Lerp(from, to, std::clamp(progress, 0.0f, 1.0f));
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  return {x / length, y / length, z / length, w / length};  // a rotation has the length 1
}

float AnimatorFloatChanger::Value() const {
  return _animator->GetFloat(_parameter);
}

void AnimatorFloatChanger::SetValue(const float& value) {
  _animator->SetFloat(_parameter, value);
}

}  // namespace Zendrik::Game
