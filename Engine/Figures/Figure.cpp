#include "Engine/Figures/Figure.h"

#include <fmt/format.h>

#include "Engine/Animation/Pose.h"
#include "Engine/Content/Palette.h"
#include "Engine/Log/Log.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine {
namespace {

const Register<FigureMesh, FigureRenderer> classes;

constexpr int MaxDepth = 8;  // ends meshes that are drawn with each other

}  // namespace

void FigureMesh::Piece::DeclareFields(Framework::Fields<Piece> fields) {
  Framework::Members<&Piece::Bone, &Piece::Paint, &Piece::Size, &Piece::At, &Piece::Shape, &Piece::Turn,
                     &Piece::Mesh>()(fields);
}

void FigureMesh::DeclareFields(Framework::Fields<FigureMesh> fields) {
  Framework::Members<&FigureMesh::Pieces, &FigureMesh::With>()(fields);
}

void FigureMesh::OnLoaded() {
  for (Piece& piece : Pieces) {
    piece.ToBone = Matrix(Placement{piece.At, piece.Turn, piece.Size});
    if (piece.Paint.starts_with('_')) {
      piece.ColorProperty = ShaderPropertyId(piece.Paint);
    } else if (const std::optional<Color> color = ParseColor(piece.Paint)) {
      piece.Color = *color;
    } else {
      Log::Error(fmt::format("A piece of {} is painted \"{}\", which is no colour.", Name(), piece.Paint));
    }
  }
}

void FigureRenderer::DeclareFields(Framework::Fields<FigureRenderer> fields) {
  Framework::Members<&FigureRenderer::SharedMesh, &FigureRenderer::Skeleton>()(fields);
  Renderer::DeclareFields(fields);
}

void FigureRenderer::Bind(const FigureMesh& mesh, int depth) const {
  for (const FigureMesh::Piece& piece : mesh.Pieces) {
    if (Object* bone = FindAnimated(Skeleton ? *Skeleton : Owner(), piece.Bone)) _pieces.push_back({&piece, bone});
  }
  for (const Ref<FigureMesh>& other : mesh.With) {
    if (other && depth < MaxDepth) Bind(*other, depth + 1);
  }
}

void FigureRenderer::Draw(RenderQueue& queue, const Matrix&) const {
  if (!SharedMesh) return;
  if (std::exchange(_boundMesh, SharedMesh.InstanceId()) != SharedMesh.InstanceId()) {
    _pieces.clear();
    Bind(*SharedMesh, 0);
  }
  const Surface look = Look();
  const Object* lastBone = nullptr;
  Matrix boneToWorld;
  for (const auto& [piece, bone] : _pieces) {
    if (!bone || !bone->IsActiveInScene()) continue;
    if (std::exchange(lastBone, bone.Get()) != bone.Get()) boneToWorld = bone->ToWorld();
    const auto [r, g, b, a] =
        piece->ColorProperty && SharedMaterial ? SharedMaterial->GetColor(*piece->ColorProperty) : piece->Color;
    Surface surface = look;
    surface.Color = {look.Color.R * r, look.Color.G * g, look.Color.B * b, look.Color.A * a};
    queue.Add(piece->Mesh ? *piece->Mesh : Mesh::Of(piece->Shape), boneToWorld * piece->ToBone, surface);
  }
}

}  // namespace Engine
