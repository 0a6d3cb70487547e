#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {
class Graphic;
class Object;
}  // namespace Engine

namespace DataBinding {

void SetLayerRecursive(Engine::Object& object, int layer);
bool IsLayerRecursive(const Engine::Object& object, int layer);

// Colours that carry a mark in the lowest bits of their 8-bit channels: red, green and blue are odd, save the channel
// (0, 1 or 2) that is named, or of which the item's colour consists alone.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel);
Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor);
void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color);
// The channel's whole part times the accuracy, without the zeros that both end in.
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
inline Engine::Vector3 AsFlatV3(const Engine::Vector3& vector) {
  return {vector.X, 0, vector.Z};
}

}  // namespace DataBinding
