#include "Zendrik.Scripts/World/Environment/Grass.h"

#include <algorithm>
#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"

namespace Zendrik::Game {

const Engine::Register<GrassContainerMono, GrassRenderingSystemMono> classes;

void GrassContainerMono::DeclareFields(Framework::Fields<GrassContainerMono> fields) {
  Members<&GrassContainerMono::GrassContainers, &GrassContainerMono::Patches, &GrassContainerMono::TuftsOfPatch>()(
      fields);
}

std::vector<GrassContainer> GrassContainerMono::Places() const {
  // As the seeds of a sunflower, which fill a circle evenly.
  constexpr float GoldenAngle = 137.5f;
  std::vector<GrassContainer> places = GrassContainers;
  for (const auto& [x, z, width] : Patches) {
    for (int i = 0; i < TuftsOfPatch; ++i) {
      const auto turn = Engine::Rotation::FromEuler({0, GoldenAngle * static_cast<float>(places.size()), 0});
      const float outwards = std::sqrt((static_cast<float>(i) + 0.5f) / static_cast<float>(TuftsOfPatch));
      places.push_back({Vector3{x, 0, z} + turn * Vector3{0, 0, outwards * width / 2}, turn,
                        Vector3{1, 1, 1} * (1.3f - 0.6f * outwards)});
    }
  }
  return places;
}

void GrassContainerMono::Build(const Engine::Mesh& tuft, float share) {
  std::vector<GrassContainer> places = Places();
  const int all = static_cast<int>(places.size());
  const int count = std::min(all, static_cast<int>(std::ceil(static_cast<float>(all) * share)));
  _mesh.Vertices.clear();
  _mesh.Triangles.clear();
  _mesh.Colors.clear();
  for (int i = 0; i < count; ++i) {
    std::swap(places[i], places[Engine::Random::Range(i, all)]);
    const Engine::Matrix toArea(Engine::Placement{places[i].Position, places[i].Rotation, places[i].Scale});
    const float shade = Engine::Random::Range(0.88f, 1.08f);
    for (const int corner : tuft.Triangles) _mesh.Triangles.push_back(corner + static_cast<int>(_mesh.Vertices.size()));
    for (std::size_t v = 0; v < tuft.Vertices.size(); ++v) {
      const Engine::Color color = v < tuft.Colors.size() ? tuft.Colors[v] : Engine::Color{};
      _mesh.Vertices.push_back(toArea.Point(tuft.Vertices[v]));
      _mesh.Colors.push_back({color.R * shade, color.G * shade, color.B * shade, 1});
    }
  }
  // Lit as the ground that it grows on, from whichever side it is seen.
  _mesh.Normals.assign(_mesh.Vertices.size(), {0, 1, 0});
  _mesh.MarkChanged();
}

void GrassRenderingSystemMono::Init() {
  const GameManager* const game = GameManager::Instance();
  if (_profileChanged.IsSubscribed() || !game || !game->QualitySettingModel) return;
  const auto& profile = game->QualitySettingModel->Profile();
  _profileChanged = profile.Changed.Listen(Framework::On<&GrassRenderingSystemMono::OnProfileChanged>(this));
  OnProfileChanged(nullptr, profile.Value());
}

void GrassRenderingSystemMono::SetTint(const Color& tint) {
  for (const auto& area : GrassContainers) area->Color = tint;
}

void GrassRenderingSystemMono::OnProfileChanged(const Profile&, const Profile& profile) {
  if (static_cast<std::size_t>(profile->QualityMeshGrass) >= MeshGrass.size()) throw Framework::IndexError();
  for (const auto& area : GrassContainers) {
    area->SharedMaterial = MaterialGrass;
    area->Build(*MeshGrass[profile->QualityMeshGrass], profile->QualityDetailGrass);
  }
}

}  // namespace Zendrik::Game
