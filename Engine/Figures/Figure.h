#pragma once

#include <string>
#include <vector>

#include "Engine/Rendering/Renderer.h"

// A figure is a character or thing made of simple shapes: boxes, balls and the like. It has two parts:
//
// - a skeleton: a tree of objects, the bones, which animations move
// - a FigureMesh: a list of pieces, each of which moves with a bone
//
// So many characters can have the same skeleton and animations, but different looks:
//
//   { "FigureMesh": { "Pieces": [
//       ["Head", "_SkinColor", [0.6, 0.5, 0.5], [0, 0.25, 0]],             // bone, paint, size, and its middle
//       ["Head", "#F0544F", [0.5, 0.3, 0.5], [0, 0.6, 0], "Cone", [0, 0, 10]] ] } }   // another shape, turned
//
//   { "FigureRenderer": "Gnome", "children": { "Head": { "position": [0, 1, 0] } } }
//
// The paint is a colour, or begins with "_": it then names a colour of the renderer's material, and can be changed
// while the game runs.
namespace Engine {

struct FigureMesh : DataAsset {
  struct Piece {
    std::string Bone;
    std::string Paint;  // a colour, or the name of one in the renderer's material, such as "_SkinColor"
    Vector3 Size{1, 1, 1}, At;
    Engine::Shape Shape = Engine::Shape::Box;
    Rotation Turn;
    Ref<Engine::Mesh> Mesh;  // drawn instead of the shape, if there is one

    // OnLoaded calculates the following members from the fields above.
    Matrix ToBone;  // where the piece is as seen from its bone
    Engine::Color Color;
    std::optional<int> ColorProperty;  // the colour in the material that the paint names

    static void DeclareFields(Framework::Fields<Piece> fields);
  };

  std::vector<Piece> Pieces;
  std::vector<Ref<FigureMesh>> With;  // these are drawn too, such as a face that many characters share

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<FigureMesh> fields);
};

// Draws a FigureMesh on the bones of a skeleton. A piece isn't drawn if the skeleton doesn't have its bone.
//
// The renderer's PropertyBlock can hold values for two effects:
//
// - "_FresnelColor" makes the figure glow in this colour. The more opaque the colour is, the more it covers the
//   figure's own colours.
// - "_ClipLevel" cuts the figure at this height in the world. Only the part below it is drawn if "_Side" is 1, and only
//   the part above it otherwise.
class FigureRenderer : public Renderer {
 public:
  Ref<FigureMesh> SharedMesh;
  Ref<Object> Skeleton;  // the object that contains the bones; by default, the renderer's own

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<FigureRenderer> fields);

 private:
  struct Bound {
    const FigureMesh::Piece* Piece;
    Ref<Object> Bone;
  };

  void Bind(const FigureMesh& mesh, int depth) const;

  mutable std::uint64_t _boundMesh = 0;  // the instance id of the mesh for which _pieces were found
  mutable std::vector<Bound> _pieces;
};

}  // namespace Engine
