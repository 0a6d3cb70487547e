#include "Engine/Geometry/Random.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine::Random {
namespace {

std::uint64_t state = 0;

std::uint64_t Scramble(std::uint64_t bits) {
  bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
  return bits ^ bits >> 31;
}

std::uint64_t Next() {
  return Scramble(state += 0x9E3779B97F4A7C15);
}

float ShareOf(std::uint64_t bits) {
  return static_cast<float>(bits >> 40) / 0xFFFFFF;
}

}  // namespace

void Seed(std::uint64_t seed) {
  state = seed;
}

float Value() {
  return ShareOf(Next());
}

float Range(float min, float max) {
  return std::lerp(min, max, Value());
}

int Range(int min, int max) {
  return max > min ? static_cast<int>(min + Next() % (std::int64_t{max} - min)) : min;
}

Vector3 InsideUnitSphere() {
  for (;;) {
    const Vector3 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (Dot(point, point) <= 1) return point;
  }
}

float Noise(float x, float y) {
  const float left = std::floor(x), bottom = std::floor(y);
  const auto corner = [&](float right, float up) {
    const auto column = Framework::ToInteger<std::int64_t>(left + right);
    return ShareOf(Scramble(Scramble(column + 1) + Framework::ToInteger<std::int64_t>(bottom + up)));
  };
  const auto smooth = [](float share) { return share * share * (3 - 2 * share); };
  const float across = smooth(x - left);
  return std::lerp(std::lerp(corner(0, 0), corner(1, 0), across), std::lerp(corner(0, 1), corner(1, 1), across),
                   smooth(y - bottom));
}

}  // namespace Engine::Random
