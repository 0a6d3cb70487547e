#pragma once

#include <memory>
#include <vector>

#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"

// Components that show something in the world. Solids are in Shapes.h, pictures and words in SpriteRenderer.h.
namespace Engine {

class RenderQueue;
struct Surface;

class Renderer : public Component {
 public:
  Engine::Color Color;  // multiplies the material's
  Ref<Engine::Material> SharedMaterial;
  int SortingOrder = 0;
  // Values of this renderer alone, which stand over its material's.
  MaterialProperties PropertyBlock;

  // A copy of the shared material that takes its place, made at the first call; it goes with the renderer.
  Engine::Material& OwnMaterial();

  // Adds what it shows, given the matrix of its object.
  virtual void Draw(RenderQueue& queue, const Matrix& toWorld) const = 0;
  // Every active one that is on one of the layers.
  static void DrawAll(RenderQueue& queue, LayerMask layers);

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Renderer> fields);

 protected:
  // Its colour, order and material, over the shading that it has without a shader.
  Surface Look(const Shading& shading = {}) const;

 private:
  std::unique_ptr<Engine::Material> _ownMaterial;
  std::size_t _place = 0;  // among the active ones
};

// Shows the mesh of its object's MeshFilter.
class MeshRenderer : public Renderer {
 public:
  // Around what it shows, in the world.
  Engine::Bounds Bounds() const;
  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;

  // Null without one.
  virtual const Mesh* ShownMesh() const;
  virtual Matrix MeshToObject() const { return {}; }

 protected:
  virtual Shading DefaultShading() const { return {}; }
};

// A band through points, which faces the camera.
class LineRenderer : public Renderer {
 public:
  std::vector<Vector3> Points;
  float Width = 0.1f;
  bool UsesWorldSpace = true;

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<LineRenderer> fields);
};

}  // namespace Engine
