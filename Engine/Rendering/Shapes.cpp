#include "Engine/Rendering/Shapes.h"

#include "Engine/Rendering/RenderQueue.h"

namespace Engine {

void ShapeRenderer::DeclareFields(Framework::Fields<ShapeRenderer> fields) {
  fields("Color", &Renderer::Color);
  Framework::Members<&ShapeRenderer::Size, &ShapeRenderer::At, &ShapeRenderer::Turn, &ShapeRenderer::Glows>()(fields);
  fields("Material", &Renderer::SharedMaterial);
  fields("SortingOrder", &Renderer::SortingOrder);
}

namespace Shapes {
namespace {

const Register<Box, Cylinder, Cone, Sphere, Pyramid, Roof, Cup, Tire, Arch, Plane, Disc, Ring, Spot, Quad, Solids,
               Shadow>
    classes;

// How far the shadow lies above the ground. At the same height, the ground would partly hide it.
constexpr float ShadowLift = 0.02f;

}  // namespace

void Solids::DeclareFields(Framework::Fields<Solids> fields) {
  Framework::Members<&Solids::All>()(fields);
  Renderer::DeclareFields(fields);
}

void Solids::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  for (const Solid& solid : All) {
    Surface surface = Look();
    const Engine::Color &own = solid.Color, &all = surface.Color;
    surface.Color = {own.R * all.R, own.G * all.G, own.B * all.B, own.A * all.A};
    const Matrix solidToObject(Placement{solid.At, solid.Turn, solid.Size});
    queue.Add(Mesh::Of(solid.Shape), toWorld * solidToObject, surface);
  }
}

Shadow::Shadow() {
  Color = {0.05f, 0.08f, 0.16f, 0.3f};
  SortingOrder = -100;  // below all other transparent things
}

void Shadow::DeclareFields(Framework::Fields<Shadow> fields) {
  Framework::Members<&Shadow::Width, &Shadow::At>()(fields);
  Renderer::DeclareFields(fields);
}

// The dark spot always lies flat on the ground, even if its object is turned.
void Shadow::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  const float width = Width * Length(toWorld.X);
  const Matrix flat({width, 0, 0}, {0, 1, 0}, {0, 0, width}, toWorld.Point(At) + Vector3{0, ShadowLift, 0});
  queue.Add(Mesh::Of(Shape::Spot), flat, Look({.IsLit = false, .IsTransparent = true}));
}

}  // namespace Shapes
}  // namespace Engine
