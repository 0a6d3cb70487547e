#pragma once

#include <string>
#include <vector>

#include "Engine/Rendering/Renderer.h"

// A figure is rigid pieces on named bones. Its skeleton is a tree of objects, which clips move, and what it is made of
// is an asset, so that one skeleton wears many looks:
//
//   { "FigureMesh": { "Pieces": [
//       ["Head", "_SkinColor", [0.6, 0.5, 0.5], [0, 0.25, 0]],             // bone, paint, size, and its middle
//       ["Head", "#F0544F", [0.5, 0.3, 0.5], [0, 0.6, 0], "Cone", [0, 0, 10]] ] } }   // another shape, turned
//
//   { "FigureRenderer": "Gnome", "children": { "Head": { "position": [0, 1, 0] } } }
//
// A paint is a colour, or with "_" in front the name of one that the renderer's material holds.
namespace Engine {

struct FigureMesh : DataAsset {
  struct Piece {
    std::string Bone;
    std::string Paint;
    Vector3 Size{1, 1, 1}, At;
    Engine::Shape Shape = Engine::Shape::Box;
    Rotation Turn;
    Ref<Engine::Mesh> Mesh;  // in place of the shape

    // As loaded.
    Matrix ToBone;
    Engine::Color Color;
    std::optional<int> ColorProperty;

    static void DeclareFields(Framework::Fields<Piece> fields);
  };

  std::vector<Piece> Pieces;
  std::vector<Ref<FigureMesh>> With;  // drawn along, such as a face that many share

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<FigureMesh> fields);
};

// Pieces whose bone the skeleton lacks are left out. Two effects go by values in its block: "_FresnelColor" makes it
// glow in that colour, as strongly as that is opaque; "_ClipLevel" cuts it at that height of the world, and leaves what
// is below where "_Side" is 1, else what is above.
class FigureRenderer : public Renderer {
 public:
  Ref<FigureMesh> SharedMesh;
  Ref<Object> Skeleton;  // above the bones; the own object without one

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<FigureRenderer> fields);

 private:
  struct Bound {
    const FigureMesh::Piece* Piece;
    Ref<Object> Bone;
  };

  void Bind(const FigureMesh& mesh, int depth) const;

  mutable std::uint64_t _boundMesh = 0;
  mutable std::vector<Bound> _pieces;
};

}  // namespace Engine
