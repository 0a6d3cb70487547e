#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {
class Graphic;
class Object;
}  // namespace Engine

namespace DataBinding {

// These functions include all objects below this one. A camera shows only the objects in certain layers.
void SetLayerRecursive(Engine::Object& object, int layer);
bool IsLayerRecursive(const Engine::Object& object, int layer);

// These functions change a colour so little that nobody sees it: red, green and blue, which are numbers from 0 to 255,
// become odd. For example, 100 becomes 101, and 101 stays.
//
// GetPreparedColor can make one of the three even instead: red if `colorChannel` is 0, green if it is 1, and blue if it
// is 2. In place of this number, pure red, green or blue can be passed as `spriteItemColor`.
//
// The game doesn't use these functions yet.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel);
Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor);
void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color);
// Multiplies the whole part of `colorChannel` by `startAccuracy`, and leaves out the zeros at the end. For 12.7 and
// 100, the product is 1200, so this returns 12. `accuracy` becomes 1 here, because it is 100 divided by 10 for each
// zero. The game doesn't use this yet.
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
// Returns the point on the ground that lies straight below or above the given one.
inline Engine::Vector3 AsFlatV3(const Engine::Vector3& vector) {
  return {vector.X, 0, vector.Z};
}

}  // namespace DataBinding
