// The flat ground of a chunk: the land, with a road and patches on it. The area's look gives each of these a texture
// and a colour, which are stored in the ground's material. An example from a JSON file:
//
//   "ChunkGround": { "From": 0, "To": 18,                                    // the land, along Z
//                    "Roads": [[[0, 0], [1, 9], [0, 18]]],                   // each goes through its points in a curve
//                    "LightPatches": [[-5, 4, 6]], "DarkPatches": [[6, 12, 4]] }   // X, Z and width

#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {
namespace {

class ChunkGround : public Engine::Renderer {
 public:
  float From = 0, To = 18;
  float Beyond = 0;  // how far the land and a straight road go on behind To, until the next chunk covers them
  std::vector<std::vector<Vector2>> Roads;
  float RoadWidth = 3.1f, VergeWidth = 0.28f;
  std::vector<Vector3> Squares;  // round places on the road: X, Z and width
  std::vector<Vector3> LightPatches, DarkPatches;

  // Draws the ground of a piece of the board: the land, and on it the road and some patches. Each of these is a layer.
  void Draw(Engine::RenderQueue& queue, const Engine::Matrix& toWorld) const override {
    const bool isBuilt = !_layers[Land].Vertices.empty();
    if (!isBuilt) Build();
    for (int layer = 0; layer < LayerCount; ++layer) {
      const Engine::Mesh& mesh = _layers[layer];
      if (!mesh.Vertices.empty()) queue.Add(mesh, toWorld, SurfaceOf(layer));
    }
  }

  using Self = ChunkGround;
  static constexpr Members<&Self::From, &Self::To, &Self::Beyond, &Self::Roads, &Self::RoadWidth, &Self::VergeWidth,
                           &Self::Squares, &Self::LightPatches, &Self::DarkPatches>
      DeclareFields;

 private:
  // The layers of the ground, from the top to the bottom. Each lies a little below the one before. None is higher than
  // 0, because shadows are drawn at height 0, and have to lie on the ground.
  enum Layer { Road, Verge, Light, Dark, Land, LayerCount };
  static float HeightOf(Layer layer) { return -0.012f * static_cast<float>(layer); }
  static constexpr float LandWidth = 160;
  static constexpr float RoadPieceLength = 0.75f;

  // Returns the colour and the texture of a layer. The ground's material has three properties for each.
  Engine::Surface SurfaceOf(int layer) const {
    static const struct {
      Engine::ShaderProperty Texture, Tiling, Tint;
    } properties[] = {{"_R_Channel", "_R_Tiling", "_RTint"},                     // Road
                      {"_G_Channel", "_G_Tiling", "_GTint"},                     // Verge, the edge of the road
                      {"_B_Channel", "_B_Tiling", "_BTint"},                     // Light, the bright patches
                      {"_A_Channel", "_A_Tiling", "_ATint"},                     // Dark, the dark patches
                      {"_Default_Texture", "_Default_Tiling", "_DefaultTint"}};  // Land

    Engine::Surface surface;
    if (!SharedMaterial) return surface;
    const auto& [texture, tiling, tint] = properties[layer];
    const Engine::Vector4 repeats = SharedMaterial->GetVector(tiling);
    surface.Color = SharedMaterial->GetColor(tint);
    surface.Window = {0, 0, repeats.X, repeats.Y};  // how often the texture repeats within a length of 1
    const Engine::Texture* const picture = SharedMaterial->GetTexture(texture);
    if (picture) Show(surface, *picture);
    return surface;
  }

  // A colour is faster to draw than a texture with only one pixel.
  static void Show(Engine::Surface& surface, const Engine::Texture& picture) {
    const std::vector<std::uint8_t>& pixels = picture.Pixels;
    const bool isSinglePixel = pixels.size() == 4;
    if (isSinglePixel) {
      const auto channel = [&](int index) { return static_cast<float>(pixels[index]) / 255; };
      auto& [red, green, blue, alpha] = surface.Color;
      surface.Color = {red * channel(0), green * channel(1), blue * channel(2), alpha * channel(3)};
    } else if (!pixels.empty()) {
      surface.Picture = &picture;
    }
  }

  // Gives each layer of the ground a mesh.
  void Build() const {
    AddFlat(Land, Engine::Shape::Plane, {0, (From + To) / 2}, {LandWidth, To - From});
    for (const std::vector<Vector2>& road : Roads) {
      AddBand(Road, road, RoadWidth);
      AddBand(Verge, road, RoadWidth + 2 * VergeWidth);
    }

    if (Beyond > 0) AddGroundBeyond();  // lets the ground go on after the end of this chunk
    AddDiscs(Road, Squares);            // round places on the road
    AddDiscs(Verge, Squares, /*margin=*/VergeWidth);
    AddDiscs(Light, LightPatches);
    AddDiscs(Dark, DarkPatches);

    for (Engine::Mesh& mesh : _layers) {
      mesh.Normals.assign(mesh.Vertices.size(), {0, 1, 0});  // everything is flat, so all normals point up
      // The texture coordinates are the position on the ground, so with a tiling of 1, a texture repeats in each unit.
      for (const Vector3& vertex : mesh.Vertices) mesh.Uvs.push_back({vertex.X, vertex.Z});
    }
  }

  // Lets the land and the road go on after the end of this piece of the board (a chunk). Otherwise, the board would
  // seem to end there as long as the next chunk isn't shown.
  void AddGroundBeyond() const {
    const Vector2 middle{0, To + Beyond / 2};
    // The layers lie at heights from 0 (Road) down to -0.048 (Land). `lift` puts these three another 0.06 lower, so
    // that the next chunk will cover them.
    const float lift = HeightOf(LayerCount);  // -0.06
    AddFlat(Road, Engine::Shape::Plane, middle, {RoadWidth, Beyond}, lift);
    AddFlat(Verge, Engine::Shape::Plane, middle, {RoadWidth + 2 * VergeWidth, Beyond}, lift);
    AddFlat(Land, Engine::Shape::Plane, middle, {LandWidth, Beyond}, lift);
  }

  void AddDiscs(Layer layer, const std::vector<Vector3>& discs, float margin = 0) const {
    for (const auto& [x, z, width] : discs) {
      AddFlat(layer, Engine::Shape::Disc, {x, z}, {width + 2 * margin, width + 2 * margin});
    }
  }

  void AddFlat(Layer layer, Engine::Shape shape, Vector2 middle, Vector2 size, float lift = 0) const {
    const Engine::Placement place{{middle.X, HeightOf(layer) + lift, middle.Y}, {}, {size.X, 1, size.Y}};
    Engine::Mesh& mesh = _layers[layer];
    mesh.Append(Engine::Mesh::Of(shape), Engine::Matrix(place));
    mesh.Uvs.clear();     // Build sets them for the whole layer
    mesh.Colors.clear();  // the whole layer has the colour of its material
  }

  void AddBand(Layer layer, const std::vector<Vector2>& points, float width) const {
    Engine::Spline way;
    for (const Vector2& point : points) way.Add({point.X, HeightOf(layer), point.Y});
    way.Smooth();

    // The band consists of short pieces. Where one piece ends and the next begins, there is a vertex on the left and
    // one on the right.
    const int pieces = static_cast<int>(way.Length() / RoadPieceLength) + 1;
    Engine::Mesh& mesh = _layers[layer];
    for (int i = 0; i <= pieces; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(pieces);  // of the whole way
      const Vector3 middle = way.Position(share);
      const Vector3 toRight = RightOf(way, share) * (width / 2);
      mesh.Vertices.insert(mesh.Vertices.end(), {middle - toRight, middle + toRight});
      if (i > 0) FillLastPiece(mesh);
    }
    mesh.MarkChanged();
  }

  static Vector3 RightOf(const Engine::Spline& way, float share) {
    // At both ends, the way leads exactly in the direction +Z, so that it fits to the roads of the neighbouring chunks.
    const bool isEnd = share <= 0 || share >= 1;
    const Vector3 ahead = isEnd ? Vector3{0, 0, 1} : way.Tangent(share);
    return {ahead.Z, 0, -ahead.X};
  }

  // The last four vertices are the left and the right end of the piece at its beginning, and then at its end.
  static void FillLastPiece(Engine::Mesh& mesh) {
    const int leftBegin = static_cast<int>(mesh.Vertices.size()) - 4;
    const int rightBegin = leftBegin + 1;
    const int leftEnd = leftBegin + 2;
    const int rightEnd = leftBegin + 3;
    mesh.Triangles.insert(mesh.Triangles.end(), {leftBegin, leftEnd, rightEnd, leftBegin, rightEnd, rightBegin});
  }

  mutable Engine::Mesh _layers[LayerCount];  // made when it is first seen
};

const Engine::Register<ChunkGround> classes;

}  // namespace
}  // namespace Zendrik::Game
