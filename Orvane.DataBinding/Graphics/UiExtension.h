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

// These functions mark a colour by a change that nobody sees. Red, green and blue, which go from 0 to 255, become odd
// numbers: 100 becomes 101.
//
// GetPreparedColor can make one of the three even instead. To choose red, pass the number 0, or pure red as
// `spriteItemColor`. Green has the number 1, and blue 2.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel);
Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor);
void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color);
// Multiplies the whole part of `colorChannel` by `startAccuracy`, and removes the zeros at the end of the result: 12.7
// and 100 give 1200, so the function returns 12. `accuracy` begins as `startAccuracy`, and is divided by 10 for each
// zero that was removed. Here it becomes 1.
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
