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

namespace {

// `outwards` is 0 in the middle of the patch, and 1 at its edge. `angle` is the direction from the middle, in degrees.
GrassContainer PlaceInPatch(const Vector3& patch, float outwards, float angle) {
  const auto& [x, z, width] = patch;
  const auto rotation = Engine::Rotation::FromEuler({0, angle, 0});
  const Vector3 fromMiddle = rotation * Vector3{0, 0, outwards * width / 2};
  const float size = 1.3f - 0.6f * outwards;  // the tufts at the edge are smaller
  return {Vector3{x, 0, z} + fromMiddle, rotation, Vector3{1, 1, 1} * size};
}

}  // namespace

// Some tufts are listed one by one (GrassContainers), and the others fill round patches.
std::vector<GrassContainer> GrassContainerMono::Places() const {
  std::vector<GrassContainer> places = GrassContainers;
  for (const Vector3& patch : Patches) {  // holds the X and Z of the middle, and the width
    for (int i = 0; i < TuftsOfPatch; ++i) {
      // The tufts fill the patch evenly, like the seeds of a sunflower: each is 137.5 degrees further round than the
      // one before, and a little further from the middle.
      const float angle = 137.5f * static_cast<float>(places.size());
      const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(TuftsOfPatch);
      const float outwards = std::sqrt(share);  // with `share` itself, most tufts would be near the middle
      places.push_back(PlaceInPatch(patch, outwards, angle));
    }
  }
  return places;
}

void GrassContainerMono::Build(const Engine::Mesh& tuft, float share) {
  std::vector<GrassContainer> places = Places();
  const int placeCount = static_cast<int>(places.size());
  const int tuftCount = std::min(placeCount, static_cast<int>(std::ceil(static_cast<float>(placeCount) * share)));
  _mesh.Vertices.clear();
  _mesh.Triangles.clear();
  _mesh.Colors.clear();
  for (int i = 0; i < tuftCount; ++i) {
    // Choose a random place among those that are still free, and move it to the front.
    std::swap(places[i], places[Engine::Random::Range(i, placeCount)]);
    AddTuft(tuft, places[i]);
  }

  // All normals point upwards, so that the grass is lit like the ground on which it grows.
  _mesh.Normals.assign(_mesh.Vertices.size(), {0, 1, 0});
  _mesh.MarkChanged();
}

void GrassContainerMono::AddTuft(const Engine::Mesh& tuft, const GrassContainer& place) {
  const Engine::Matrix toArea(Engine::Placement{place.Position, place.Rotation, place.Scale});
  const float shade = Engine::Random::Range(0.88f, 1.08f);
  const int firstVertex = static_cast<int>(_mesh.Vertices.size());
  for (const int vertex : tuft.Triangles) _mesh.Triangles.push_back(firstVertex + vertex);
  for (std::size_t i = 0; i < tuft.Vertices.size(); ++i) {
    const Engine::Color color = i < tuft.Colors.size() ? tuft.Colors[i] : Engine::Color{};
    _mesh.Vertices.push_back(toArea.Point(tuft.Vertices[i]));
    _mesh.Colors.push_back({color.R * shade, color.G * shade, color.B * shade, 1});
  }
}

void GrassRenderingSystemMono::Init() {
  const bool isInitialized = _profileChanged.IsSubscribed();
  if (isInitialized) return;

  const GameManager* const game = GameManager::Instance();
  const bool isQualityKnown = game && game->QualitySettingModel;
  if (!isQualityKnown) return;  // this happens only in tests, which need no grass
  const auto& profile = game->QualitySettingModel->Profile();
  _profileChanged = profile.Changed.Listen(Framework::On<&GrassRenderingSystemMono::OnProfileChanged>(this));
  OnProfileChanged(nullptr, profile.Value());  // makes the grass
}

void GrassRenderingSystemMono::SetTint(const Color& tint) {
  for (const auto& area : GrassContainers) area->Color = tint;
}

// Makes the grass as the quality setting (`profile`) says.
void GrassRenderingSystemMono::OnProfileChanged(const Profile&, const Profile& profile) {
  if (static_cast<std::size_t>(profile->QualityMeshGrass) >= MeshGrass.size()) throw Framework::IndexError();
  for (const auto& area : GrassContainers) {
    area->SharedMaterial = MaterialGrass;
    area->Build(*MeshGrass[profile->QualityMeshGrass], profile->QualityDetailGrass);
  }
}

}  // namespace Zendrik::Game
