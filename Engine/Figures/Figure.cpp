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

// A FigureMesh can name other meshes that are drawn with it, and one of those could name the first mesh again. Drawing
// would then never end, so only this many levels are drawn.
constexpr int MaxDepth = 8;

// Cuts off what lies above this height in the world or, if `keepsLower` is false, what lies below it. The piece isn't
// really cut, but squeezed until it fits into the rest.
bool CutAt(float level, bool keepsLower, Matrix& piece) {
  // Half of the height that the piece takes up in the world. If the piece is turned, each of its three axes adds to
  // this height.
  const float halfHeight = (std::abs(piece.X.Y) + std::abs(piece.Y.Y) + std::abs(piece.Z.Y)) / 2;
  float bottom = piece.Origin.Y - halfHeight;
  float top = piece.Origin.Y + halfHeight;
  if (keepsLower) {
    top = std::min(top, level);
  } else {
    bottom = std::max(bottom, level);
  }
  if (bottom >= top) return false;

  // Squeezes the piece in the vertical direction of the world, even if the piece itself is turned.
  for (Vector3* axis : {&piece.X, &piece.Y, &piece.Z}) axis->Y *= (top - bottom) / (2 * halfHeight);
  piece.Origin.Y = (bottom + top) / 2;
  return true;
}

// The more opaque the glow is, the less is left of the surface's own colour.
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

// If the paint is a name such as "_SkinColor", the colour comes from the material later, so only this name is looked
// up.
void FigureMesh::OnLoaded() {
  for (Piece& piece : Pieces) {
    piece.ToBone = Matrix(Placement{.Position = piece.At, .Rotation = piece.Turn, .Scale = piece.Size});
    if (piece.Paint.starts_with('_')) {
      piece.ColorProperty = ShaderPropertyId(piece.Paint);
    } else if (const std::optional<Color> color = ParseColor(piece.Paint)) {
      piece.Color = *color;
    } else {
      Log::Error(fmt::format("A piece of {} is painted \"{}\", which is not a colour.", Name(), piece.Paint));
    }
  }
}

void FigureRenderer::DeclareFields(Framework::Fields<FigureRenderer> fields) {
  Framework::Members<&FigureRenderer::SharedMesh, &FigureRenderer::Skeleton>()(fields);
  Renderer::DeclareFields(fields);
}

// Finds the bone with which each piece of the mesh moves. The meshes in With are drawn together with this one.
void FigureRenderer::Bind(const FigureMesh& mesh, int depth) const {
  Object& skeleton = Skeleton ? *Skeleton : Owner();
  for (const FigureMesh::Piece& piece : mesh.Pieces) {
    if (Object* const bone = FindAnimated(skeleton, piece.Bone)) _pieces.push_back({&piece, bone});
  }
  for (const Ref<FigureMesh>& other : mesh.With) {
    if (other && depth < MaxDepth) Bind(*other, depth + 1);  // the limit is for meshes that name each other
  }
}

void FigureRenderer::Draw(RenderQueue& queue, const Matrix&) const {
  if (!SharedMesh) return;

  // The bones are looked up again only if SharedMesh has changed. In every frame, this would be too slow.
  const bool isNewMesh = SharedMesh.InstanceId() != _boundMesh;
  if (isNewMesh) {
    _boundMesh = SharedMesh.InstanceId();
    _pieces.clear();
    Bind(*SharedMesh, /*depth=*/0);
  }

  static const ShaderProperty fresnelColor = "_FresnelColor", clipLevel = "_ClipLevel", side = "_Side";
  const bool glows = PropertyBlock.Has(fresnelColor), isCut = PropertyBlock.Has(clipLevel);
  const Surface look = Look();
  const Object* lastBone = nullptr;  // pieces of the same bone often follow each other, so its matrix is kept
  Matrix boneToWorld;
  for (const auto& [piece, bone] : _pieces) {
    if (!bone) continue;

    // A template is in no scene, and its bones are never active. But the figure of a template is drawn too, to make a
    // picture of it.
    const bool isInTemplate = !bone->Scene();
    if (!isInTemplate && !bone->IsActiveInScene()) continue;

    if (bone.Get() != lastBone) {
      lastBone = bone.Get();
      boneToWorld = bone->ToWorld();
    }
    Matrix toWorld = boneToWorld * piece->ToBone;
    if (isCut) {
      const bool keepsLower = PropertyBlock.GetFloat(side) > 0;
      if (!CutAt(PropertyBlock.GetFloat(clipLevel), keepsLower, toWorld)) continue;
    }

    const bool isColoredByMaterial = piece->ColorProperty && SharedMaterial;
    const auto [r, g, b, a] = isColoredByMaterial ? SharedMaterial->GetColor(*piece->ColorProperty) : piece->Color;
    Surface surface = look;
    surface.Color = {look.Color.R * r, look.Color.G * g, look.Color.B * b, look.Color.A * a};
    if (glows) Glow(surface, PropertyBlock.GetColor(fresnelColor));
    queue.Add(piece->Mesh ? *piece->Mesh : Mesh::Of(piece->Shape), toWorld, surface);
  }
}

}  // namespace Engine
