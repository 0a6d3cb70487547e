#include "Engine/Geometry/Random.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine::Random {
namespace {

std::uint64_t state = 0;

// Mixes the bits of a number, so that 1, 2, 3... give numbers that look random. The factors are those of a well-known
// generator, SplitMix64.
std::uint64_t Scramble(std::uint64_t bits) {
  bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
  return bits ^ bits >> 31;
}

std::uint64_t Next() {
  state += 0x9E3779B97F4A7C15;
  return Scramble(state);
}

// Makes a number from 0 to 1 of the upper 24 bits, because a float can't hold more exactly.
float ShareOf(std::uint64_t bits) {
  constexpr float largest = 0xFFFFFF;
  return static_cast<float>(bits >> 40) / largest;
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
  if (max <= min) return min;
  const std::int64_t count = std::int64_t{max} - min;  // of the numbers to choose from; it may not fit into an int
  return static_cast<int>(min + Next() % count);
}

// Chooses random points in a cube, until one of them is also inside the ball that fits into this cube.
Vector3 InsideUnitSphere() {
  for (;;) {
    const Vector3 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (Dot(point, point) <= 1) return point;
  }
}

// The result is always the same for the same point, and changes smoothly between points.
float Noise(float x, float y) {
  // The plane is divided into squares of size 1, and each of their corners has a random value, which is calculated from
  // its column and row.
  const float left = std::floor(x), bottom = std::floor(y);
  const auto corner = [&](float right, float up) {
    const auto column = Framework::ToInteger<std::int64_t>(left + right);
    const auto row = Framework::ToInteger<std::int64_t>(bottom + up);
    return ShareOf(Scramble(Scramble(column + 1) + row));
  };

  // Between the corners, the value changes gradually. It does so slowly near a corner, so that no edges are noticed.
  const auto smooth = [](float share) { return share * share * (3 - 2 * share); };
  const float across = smooth(x - left);
  const float lower = std::lerp(corner(0, 0), corner(1, 0), across);
  const float upper = std::lerp(corner(0, 1), corner(1, 1), across);
  return std::lerp(lower, upper, smooth(y - bottom));
}

}  // namespace Engine::Random
