#pragma once

#include "Engine/Rendering/Renderer.h"

// The things in the world are built out of simple shapes. Each shape is a component with a name from Mesh.h, such as
// Box, and an object can have many. This is a tree with an apple:
//
//   { "Cylinder": { "Color": "#8B5A2B", "Size": [0.3, 1, 0.3], "At": [0, 0.5, 0] },
//     "Cone": [ { "Color": "#2E9E57", "Size": [1.6, 1.5, 1.6], "At": [0, 1.5, 0] },
//               { "Color": "#3DB868", "Size": [1.1, 1.2, 1.1], "At": [0, 2.3, 0] } ],
//     "Shadow": 1.8,
//     "children": { "Apple": { "Sphere": "#F0544F", "position": [0.5, 1, 0], "scale": [0.2, 0.2, 0.2] } } }
namespace Engine {

// The base of the components Box, Cylinder and so on, which show one shape each.
class ShapeRenderer : public MeshRenderer {
 public:
  Vector3 Size{1, 1, 1};
  Vector3 At;  // where its middle is, in the space of its object
  Engine::Rotation Turn;
  bool Glows = false;  // light and shade don't change its colour

  const Mesh* ShownMesh() const override { return &Mesh::Of(_shape); }
  Matrix MeshToObject() const override { return Matrix(Placement{At, Turn, Size}); }
  static void DeclareFields(Framework::Fields<ShapeRenderer> fields);

 protected:
  explicit ShapeRenderer(Shape shape) : _shape(shape) {}
  Shading DefaultShading() const override { return {.IsLit = !Glows, .IsTransparent = _shape == Shape::Spot}; }

 private:
  Shape _shape;
};

namespace Shapes {

template <Shape Which>
struct Of : ShapeRenderer {
  Of() : ShapeRenderer(Which) {}
};
struct Box : Of<Shape::Box> {};
struct Cylinder : Of<Shape::Cylinder> {};
struct Cone : Of<Shape::Cone> {};
struct Sphere : Of<Shape::Sphere> {};
struct Pyramid : Of<Shape::Pyramid> {};
struct Roof : Of<Shape::Roof> {};
struct Cup : Of<Shape::Cup> {};
struct Tire : Of<Shape::Tire> {};
struct Arch : Of<Shape::Arch> {};
struct Plane : Of<Shape::Plane> {};
struct Disc : Of<Shape::Disc> {};
struct Ring : Of<Shape::Ring> {};
struct Spot : Of<Shape::Spot> {};
struct Quad : Of<Shape::Quad> {};

// Shows many shapes by one component. Each is a short list: shape, colour, size, middle, and how it is turned.
//
//   { "Solids": [["Cylinder", "#8B5A2B", [0.3, 1, 0.3], [0, 0.5, 0]], ["Box", "Gold", [1, 1, 1], [0, 2, 0], [0, 45, 0]]] }
class Solids : public Renderer {
 public:
  struct Solid {
    Engine::Shape Shape = Engine::Shape::Box;
    Engine::Color Color;
    Vector3 Size{1, 1, 1}, At;
    Rotation Turn;

    static constexpr Framework::Members<&Solid::Shape, &Solid::Color, &Solid::Size, &Solid::At, &Solid::Turn>
        DeclareFields{};
  };
  std::vector<Solid> All;

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<Solids> fields);
};

// A dark spot on the ground under a thing, in place of a real shadow.
class Shadow : public Renderer {
 public:
  float Width = 1;
  Vector3 At;

  Shadow();
  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<Shadow> fields);
};

}  // namespace Shapes
}  // namespace Engine
