#pragma once

#include <optional>

#include "Engine.Devices/Drawing/Textures.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Objects/Layers.h"

namespace Engine::Gl {

// Draws the interface's batches into the bound target.
class InterfacePainter {
 public:
  explicit InterfacePainter(Textures& textures);

  // The canvases that stand in the world, behind whatever is nearer.
  void PaintInWorld(const Matrix4& worldToClip, LayerMask layers);
  void PaintOnScreen(IntVector2 size);

 private:
  const InterfaceBatches& Begin();
  void Paint(const Batch& batch);

  Textures& _textures;
  Program _program;
  VertexArray _layout;
  Buffer _vertices, _indices;
  std::optional<std::uint64_t> _version;
};

}  // namespace Engine::Gl
