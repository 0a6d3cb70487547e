#pragma once

#include "Engine.Devices/Drawing/GlObjects.h"

namespace Engine::Gl {

// Draws a picture several times, each time with half the size, and then back to the full size in as many steps. Each
// new pixel mixes a few old ones. This is much faster than mixing very many pixels at once.
class BlurFilter {
 public:
  BlurFilter();

  // The greater `intensity` is, the farther apart the mixed pixels are, and the stronger the blur.
  void Apply(const Target& picture, float intensity) const;

 private:
  Program _halve, _double;
  VertexArray _noVertices;
};

}  // namespace Engine::Gl
