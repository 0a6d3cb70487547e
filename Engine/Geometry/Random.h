#pragma once

#include <cstdint>

#include "Engine/Geometry/Vectors.h"

// Random numbers for what is only seen or heard, such as sparks. The rules of the game never use them: client and
// server must draw the same numbers, so the rules have a source of their own. Every run of the game draws the same
// numbers here until Seed is called.
namespace Engine::Random {

void Seed(std::uint64_t seed);
float Value();                      // from 0 to 1
float Range(float min, float max);  // including both
// Returns at most `max - 1`. If `max` isn't greater than `min`, returns `min`.
int Range(int min, int max);
Vector3 InsideUnitSphere();  // at most 1 away from (0, 0, 0)
// Returns a number from 0 to 1 for a point. It is always the same for the same point, and nearly the same for points
// that are much closer than 1. So a moving point gives a random but smooth movement, such as that of a shaking camera.
float Noise(float x, float y);

}  // namespace Engine::Random
