#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {
class Graphic;
class Object;
}  // namespace Engine

namespace DataBinding {

// SetLayerRecursive puts an object and all objects below it into a layer. A camera shows only the objects in certain
// layers. IsLayerRecursive returns whether the object and all objects below it are in this layer.
void SetLayerRecursive(Engine::Object& object, int layer);
bool IsLayerRecursive(const Engine::Object& object, int layer);

// These functions mark a colour for other code, by a change so small that nobody sees it. Red, green and blue are
// numbers from 0 to 255, and each of them becomes odd: 100 becomes 101, and 101 stays.
//
// GetPreparedColor can make one of the three even instead. For red, pass 0 as `colorChannel`, or pure red as
// `spriteItemColor`. For green, pass 1 or pure green, and for blue, 2 or pure blue.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel);
Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor);
void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color);
// Multiplies the whole part of `colorChannel` by `startAccuracy`, and returns the product without the zeros at its end.
// For 12.7 and 100, the product is 1200, so the function returns 12. Sets `accuracy` to `startAccuracy`, divided by 10
// for each zero that was removed. Here, this is 1.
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
