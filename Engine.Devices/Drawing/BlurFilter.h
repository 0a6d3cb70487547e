#pragma once

#include "Engine.Devices/Drawing/GlObjects.h"

namespace Engine::Gl {

// The dual filter: a picture is halved a few times and doubled again, each step taking a few samples around a pixel.
class BlurFilter {
 public:
  BlurFilter();

  // The intensity is how far the samples reach, in pixels of each step.
  void Apply(const Target& picture, float intensity) const;

 private:
  Program _halve, _double;
  VertexArray _noVertices;
};

}  // namespace Engine::Gl
