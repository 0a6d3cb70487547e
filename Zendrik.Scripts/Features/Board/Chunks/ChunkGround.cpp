// The flat ground of a chunk: the land, with a road and patches on it. The area's look gives each of these a texture
// and a colour, which are stored in the ground's material. An example from the content:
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

  void Draw(Engine::RenderQueue& queue, const Engine::Matrix& toWorld) const override {
    static const struct {
      Engine::ShaderProperty Texture, Tiling, Tint;
    } channels[] = {{"_R_Channel", "_R_Tiling", "_RTint"},
                    {"_G_Channel", "_G_Tiling", "_GTint"},
                    {"_B_Channel", "_B_Tiling", "_BTint"},
                    {"_A_Channel", "_A_Tiling", "_ATint"},
                    {"_Default_Texture", "_Default_Tiling", "_DefaultTint"}};
    if (_layers[Land].Vertices.empty()) Build();
    for (int layer = 0; layer < LayerCount; ++layer) {
      if (_layers[layer].Vertices.empty()) continue;
      Engine::Surface surface;
      if (SharedMaterial) {
        const auto& [texture, tiling, tint] = channels[layer];
        const Engine::Vector4 repeats = SharedMaterial->GetVector(tiling);
        surface.Color = SharedMaterial->GetColor(tint);
        surface.Window = {0, 0, repeats.X, repeats.Y};
        if (const Engine::Texture* const picture = SharedMaterial->GetTexture(texture)) Show(surface, *picture);
      }
      queue.Add(_layers[layer], toWorld, surface);
    }
  }

  using Self = ChunkGround;
  static constexpr Members<&Self::From, &Self::To, &Self::Beyond, &Self::Roads, &Self::RoadWidth, &Self::VergeWidth,
                           &Self::Squares, &Self::LightPatches, &Self::DarkPatches>
      DeclareFields;

 private:
  // From the top down, all just below zero, where shadows lie on them.
  enum Layer { Road, Verge, Light, Dark, Land, LayerCount };
  static float HeightOf(Layer layer) { return -0.012f * static_cast<float>(layer); }
  static constexpr float LandWidth = 160;
  static constexpr float RoadPieceLength = 0.75f;

  // A single pixel is a tint too, and spares the land its look-ups.
  static void Show(Engine::Surface& surface, const Engine::Texture& picture) {
    const std::vector<std::uint8_t>& pixels = picture.Pixels;
    if (pixels.size() == 4) {
      const auto share = [&](int channel) { return static_cast<float>(pixels[channel]) / 255; };
      auto& [red, green, blue, alpha] = surface.Color;
      surface.Color = {red * share(0), green * share(1), blue * share(2), alpha * share(3)};
    } else if (!pixels.empty()) {
      surface.Picture = &picture;
    }
  }

  void Build() const {
    AddFlat(Land, Engine::Shape::Plane, {0, (From + To) / 2}, {LandWidth, To - From});
    for (const std::vector<Vector2>& road : Roads) {
      AddBand(Road, road, RoadWidth);
      AddBand(Verge, road, RoadWidth + 2 * VergeWidth);
    }
    const auto addDiscs = [&](Layer layer, const std::vector<Vector3>& discs, float margin = 0) {
      for (const auto& [x, z, width] : discs) {
        AddFlat(layer, Engine::Shape::Disc, {x, z}, {width + 2 * margin, width + 2 * margin});
      }
    };
    for (const auto& [layer, width] :
         {std::pair(Road, RoadWidth), {Verge, RoadWidth + 2 * VergeWidth}, {Land, LandWidth}}) {
      if (Beyond > 0) AddFlat(layer, Engine::Shape::Plane, {0, To + Beyond / 2}, {width, Beyond}, HeightOf(LayerCount));
    }
    addDiscs(Road, Squares);
    addDiscs(Verge, Squares, VergeWidth);
    addDiscs(Light, LightPatches);
    addDiscs(Dark, DarkPatches);
    for (Engine::Mesh& mesh : _layers) {
      mesh.Normals.assign(mesh.Vertices.size(), {0, 1, 0});
      // So the tiling is how often a texture repeats in a unit.
      for (const Vector3& vertex : mesh.Vertices) mesh.Uvs.push_back({vertex.X, vertex.Z});
    }
  }

  void AddFlat(Layer layer, Engine::Shape shape, Vector2 middle, Vector2 size, float lift = 0) const {
    const Engine::Placement place{{middle.X, HeightOf(layer) + lift, middle.Y}, {}, {size.X, 1, size.Y}};
    Engine::Mesh& mesh = _layers[layer];
    mesh.Append(Engine::Mesh::Of(shape), Engine::Matrix(place));
    mesh.Uvs.clear();
    mesh.Colors.clear();
  }

  void AddBand(Layer layer, const std::vector<Vector2>& points, float width) const {
    Engine::Spline way;
    for (const Vector2& point : points) way.Add({point.X, HeightOf(layer), point.Y});
    way.Smooth();
    const int pieces = static_cast<int>(way.Length() / RoadPieceLength) + 1;
    Engine::Mesh& mesh = _layers[layer];
    for (int i = 0; i <= pieces; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(pieces);
      // Its ends are cut straight across, to meet those of the neighbours.
      const Vector3 ahead = i == 0 || i == pieces ? Vector3{0, 0, 1} : way.Tangent(share);
      const Vector3 right = Vector3{ahead.Z, 0, -ahead.X} * (width / 2);
      const int left = static_cast<int>(mesh.Vertices.size());
      mesh.Vertices.insert(mesh.Vertices.end(), {way.Position(share) - right, way.Position(share) + right});
      if (i > 0) mesh.Triangles.insert(mesh.Triangles.end(), {left - 2, left, left + 1, left - 2, left + 1, left - 1});
    }
    mesh.MarkChanged();
  }

  mutable Engine::Mesh _layers[LayerCount];  // made when it is first seen
};

const Engine::Register<ChunkGround> classes;

}  // namespace
}  // namespace Zendrik::Game
