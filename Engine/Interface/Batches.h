#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Rect.h"

// Turns the interface into triangles for the graphics device. Letters and sprites are drawn only when
// BuildInterfaceBatches is called. A game without graphics, such as that of a bot, never calls it, and so saves this
// time.
namespace Engine {

class Canvas;
class Material;
class Texture;

// A colour in four bytes.
struct Color32 {
  std::uint8_t R = 255, G = 255, B = 255, A = 255;

  static Color32 Of(const Color& color);
  Color ToColor() const { return {R / 255.f, G / 255.f, B / 255.f, A / 255.f}; }
  friend bool operator==(Color32, Color32) = default;
};

// A corner of a triangle. The pixels of the texture are multiplied by `Color`.
struct InterfaceVertex {
  Vector2 Position;
  Vector2 Uv;  // where in the texture: (0, 0) is its upper left corner, and (1, 1) its lower right one
  Color32 Color;
};

// Triangles that the graphics device draws with one call, because they have the same texture and the same material.
struct Batch {
  const Engine::Texture* Texture = nullptr;  // never null
  const Engine::Material* Material = nullptr;
  std::uint32_t FirstIndex = 0, IndexCount = 0;  // the part of InterfaceBatches::Indices that belongs to it
  // Null if the batch is on the screen. Its vertices are then pixels of the screen, and nothing is drawn outside of
  // `Clip`. Otherwise, this is the canvas in the world to which the batch belongs. The vertices are then relative to
  // this canvas, and `Clip` isn't used.
  Canvas* WorldCanvas = nullptr;
  Rect Clip;
};

struct InterfaceBatches {
  std::vector<InterfaceVertex> Vertices;
  std::vector<std::uint32_t>
      Indices;  // three for each triangle, which may face either way; there may be more than the batches use
  std::vector<Batch> Batches;  // in the order of drawing: first those in the world, then those on the screen
  // Grows by 1 when vertices have changed. The graphics device copies the vertices only then.
  std::uint64_t Version = 0;
};

// What hasn't changed since the last call isn't built again. The result is valid until the next call.
const InterfaceBatches& BuildInterfaceBatches();

}  // namespace Engine
