#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Rect.h"

// The interface as triangles. Only this shapes pictures out of letters and sprites: a run that draws nothing pays for
// none of it.
namespace Engine {

class Canvas;
class Material;
class Texture;

struct Color32 {
  std::uint8_t R = 255, G = 255, B = 255, A = 255;

  static Color32 Of(const Color& color);
  Color ToColor() const { return {R / 255.f, G / 255.f, B / 255.f, A / 255.f}; }
  friend bool operator==(Color32, Color32) = default;
};

// The texture is multiplied by the colour, and blended by its alpha, which is not multiplied in.
struct InterfaceVertex {
  Vector2 Position;
  Vector2 Uv;  // V is 0 at the texture's first row
  Color32 Color;
};

struct Batch {
  const Engine::Texture* Texture = nullptr;  // never null
  const Engine::Material* Material = nullptr;
  std::uint32_t FirstIndex = 0, IndexCount = 0;
  // Of the screen: positions and clip are pixels from the lower left corner. In the world: they are in the space of
  // this canvas's object, and triangles have not been cut at the clip either.
  Canvas* WorldCanvas = nullptr;
  Rect Clip;
};

struct InterfaceBatches {
  std::vector<InterfaceVertex> Vertices;
  std::vector<std::uint32_t> Indices;  // may go on beyond the last batch; triangles face either way
  std::vector<Batch> Batches;          // those in the world first, then the screen's from back to front
  // Rises when the vertices are not those of the call before.
  std::uint64_t Version = 0;
};

// What is shown now; good until the next call. What hasn't changed is not built again.
const InterfaceBatches& BuildInterfaceBatches();

}  // namespace Engine
