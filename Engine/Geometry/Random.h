#pragma once

#include <cstdint>

#include "Engine/Geometry/Vectors.h"

// Chance for looks only; the rules have streams of their own. Each application begins with the same seed, until it is
// given another.
namespace Engine::Random {

void Seed(std::uint64_t seed);
// From 0 to 1.
float Value();
// With the upper end.
float Range(float min, float max);
// Without the upper end; the lower one where there is nothing between them.
int Range(int min, int max);
Vector3 InsideUnitSphere();
// From 0 to 1, changing smoothly over a distance of about 1, and the same at the same place.
float Noise(float x, float y);

}  // namespace Engine::Random
