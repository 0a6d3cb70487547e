#include "Engine/Figures/Figure.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Pose.h"
#include "Engine/Content/Palette.h"
#include "Engine/Log/Log.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine {
namespace {

const Register<FigureMesh, FigureRenderer> classes;

constexpr int MaxDepth = 8;  // ends meshes that are drawn with each other

// Squeezes a piece into what the cut leaves of its height. False where that is nothing.
bool CutAt(float level, bool keepsLower, Matrix& piece) {
  const float half = (std::abs(piece.X.Y) + std::abs(piece.Y.Y) + std::abs(piece.Z.Y)) / 2;
  float low = piece.Origin.Y - half, high = piece.Origin.Y + half;
  keepsLower ? high = std::min(high, level) : low = std::max(low, level);
  if (low >= high) return false;
  for (Vector3* axis : {&piece.X, &piece.Y, &piece.Z}) axis->Y *= (high - low) / (2 * half);
  piece.Origin.Y = (low + high) / 2;
  return true;
}

void Glow(Surface& surface, const Color& glow) {
  Color& color = surface.Color;
  color = {std::lerp(color.R, glow.R, glow.A), std::lerp(color.G, glow.G, glow.A), std::lerp(color.B, glow.B, glow.A),
           color.A};
}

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
  static const ShaderProperty Fresnel = "_FresnelColor", ClipLevel = "_ClipLevel", Side = "_Side";
  const bool glows = PropertyBlock.Has(Fresnel), isCut = PropertyBlock.Has(ClipLevel);
  const Object* lastBone = nullptr;
  Matrix boneToWorld;
  for (const auto& [piece, bone] : _pieces) {
    if (!bone || (bone->Scene() && !bone->IsActiveInScene())) continue;
    if (std::exchange(lastBone, bone.Get()) != bone.Get()) boneToWorld = bone->ToWorld();
    const auto [r, g, b, a] =
        piece->ColorProperty && SharedMaterial ? SharedMaterial->GetColor(*piece->ColorProperty) : piece->Color;
    Surface surface = look;
    surface.Color = {look.Color.R * r, look.Color.G * g, look.Color.B * b, look.Color.A * a};
    if (glows) Glow(surface, PropertyBlock.GetColor(Fresnel));
    Matrix toWorld = boneToWorld * piece->ToBone;
    if (isCut && !CutAt(PropertyBlock.GetFloat(ClipLevel), PropertyBlock.GetFloat(Side) > 0, toWorld)) continue;
    queue.Add(piece->Mesh ? *piece->Mesh : Mesh::Of(piece->Shape), toWorld, surface);
  }
}

}  // namespace Engine
