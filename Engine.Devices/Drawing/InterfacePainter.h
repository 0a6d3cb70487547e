#pragma once

#include <optional>

#include "Engine.Devices/Drawing/Textures.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Objects/Layers.h"

namespace Engine::Gl {

// Draws the interface into the target that is bound.
class InterfacePainter {
 public:
  explicit InterfacePainter(Textures& textures);

  // Draws those canvases, the parts of the interface, that stand in the world and are on one of these layers. Things
  // that are nearer to the camera hide them.
  void PaintInWorld(const Matrix4& worldToClip, LayerMask layers);
  void PaintOnScreen(IntVector2 size);

 private:
  const InterfaceBatches& PrepareBatches();
  void Paint(const Batch& batch);

  Textures& _textures;
  Program _program;
  VertexArray _layout;
  Buffer _vertices, _indices;
  std::optional<std::uint64_t> _version;  // of the vertices that the graphics device has
};

}  // namespace Engine::Gl
