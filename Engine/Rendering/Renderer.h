#pragma once

#include <memory>
#include <vector>

#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"

// The components that show something in the world. Simple shapes are in Shapes.h, pictures and texts in
// SpriteRenderer.h.
namespace Engine {

class RenderQueue;
struct Surface;

class Renderer : public Component {
 public:
  Engine::Color Color;  // is multiplied by the colour of the material
  Ref<Engine::Material> SharedMaterial;
  int SortingOrder = 0;  // of transparent things, one with a higher order is drawn on top
  // Properties of this renderer alone. If its material has other values for them, those don't count.
  MaterialProperties PropertyBlock;

  // Returns a material that belongs to this renderer alone, so that you can change it without changing other things.
  // The first call copies the shared material, and from then on the renderer uses the copy.
  Engine::Material& OwnMaterial();

  // `toWorld` is the place of the renderer's object in the world.
  virtual void Draw(RenderQueue& queue, const Matrix& toWorld) const = 0;
  static void DrawAll(RenderQueue& queue, LayerMask layers);

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Renderer> fields);

 protected:
  // `shading` is only used if the material has no shader.
  Surface Look(const Shading& shading = {}) const;

 private:
  std::unique_ptr<Engine::Material> _ownMaterial;
  std::size_t _place = 0;  // its position in the list of active renderers
};

// Shows the mesh of the MeshFilter on the same object.
class MeshRenderer : public Renderer {
 public:
  // Returns an upright box in the world that contains the whole mesh.
  Engine::Bounds Bounds() const;
  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;

  virtual const Mesh* ShownMesh() const;
  virtual Matrix MeshToObject() const { return {}; }

 protected:
  virtual Shading DefaultShading() const { return {}; }
};

// The line is a flat band that always faces the camera.
class LineRenderer : public Renderer {
 public:
  std::vector<Vector3> Points;
  float Width = 0.1f;
  bool UsesWorldSpace = true;  // if false, the points move with the object

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<LineRenderer> fields);
};

}  // namespace Engine
