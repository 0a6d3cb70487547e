#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {
class Graphic;
class Object;
}  // namespace Engine

namespace DataBinding {

// SetLayerRecursive puts an object and all objects below it into this layer. IsLayerRecursive returns whether the
// object and all objects below it are in this layer.
void SetLayerRecursive(Engine::Object& object, int layer);
bool IsLayerRecursive(const Engine::Object& object, int layer);

// The following functions mark a colour without a visible change: its red, green and blue, each from 0 to 255, become
// odd numbers. The first two functions can make one of the three even instead. The caller names it by its number (0 is
// red, 1 green and 2 blue), or passes pure red, green or blue as `spriteItemColor`. Any other number or colour leaves
// all three odd.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel);
Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor);
void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color);
// Multiplies the whole part of `colorChannel` by `startAccuracy`, and removes the zeros at the end of the result. For
// each of these zeros, `accuracy` is divided by 10, too. For example, 12.7 with a start accuracy of 100 gives 1200. So
// this returns 12, and sets `accuracy` to 1.
int GetClearColorChannel(float colorChannel, int startAccuracy, int& accuracy);

inline Engine::Vector3 ToVector3(const Engine::Color& color) {
  return {color.R, color.G, color.B};
}
inline Engine::Color ToColor(const Engine::Vector3& vector, float alpha = 1) {
  return {vector.X, vector.Y, vector.Z, alpha};
}
inline Engine::Vector3 AddY(const Engine::Vector3& vector, float y) {
  return {vector.X, vector.Y + y, vector.Z};
}
// Returns the point below or above this one that lies on the ground.
inline Engine::Vector3 AsFlatV3(const Engine::Vector3& vector) {
  return {vector.X, 0, vector.Z};
}

}  // namespace DataBinding
