#pragma once

#include <vector>

#include "Engine/Rendering/Renderer.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// Grass is one mesh for each area of it: a tuft, copied onto as many of the area's places as the quality allows.
//
//   "GrassRenderingSystemMono": { "GrassContainers": ["#Meadow"], "MeshGrass": ["GrassTuft"], "MaterialGrass": "Grass" }
//   "Meadow": { "GrassContainerMono": { "Patches": [[-4, 3, 2.5], [5, 11, 3]] } }
namespace Zendrik::Game {

struct DeviceQualityProfile;

// The place of one tuft.
struct GrassContainer {
  Vector3 Position;
  Engine::Rotation Rotation;
  Vector3 Scale{1, 1, 1};

  static constexpr Members<&GrassContainer::Position, &GrassContainer::Rotation, &GrassContainer::Scale> DeclareFields;
};

// One area, which shows its own mesh.
class GrassContainerMono : public Engine::MeshRenderer {
 public:
  std::vector<GrassContainer> GrassContainers;
  std::vector<Vector3> Patches;  // round ones that are sown with more: X, Z and width
  int TuftsOfPatch = 10;

  // Shows that share of its tufts, rounded up and drawn by lot.
  void Build(const Engine::Mesh& tuft, float share);
  const Engine::Mesh* ShownMesh() const override { return &_mesh; }

  static void DeclareFields(Framework::Fields<GrassContainerMono> fields);

 private:
  std::vector<GrassContainer> Places() const;

  Engine::Mesh _mesh;
};

class GrassRenderingSystemMono : public Engine::Component {
 public:
  std::vector<Ref<GrassContainerMono>> GrassContainers;
  std::vector<Ref<Engine::Mesh>> MeshGrass;  // by the profile's QualityMeshGrass
  Ref<Engine::Material> MaterialGrass;

  // Builds for the present quality, and follows it from then on. Later calls do nothing.
  void Init();
  void SetTint(const Color& tint);

  using Self = GrassRenderingSystemMono;
  static constexpr Members<&Self::GrassContainers, &Self::MeshGrass, &Self::MaterialGrass> DeclareFields;

 private:
  using Profile = const DeviceQualityProfile*;
  void OnProfileChanged(const Profile& before, const Profile& profile);

  Framework::Subscription _profileChanged;
};

}  // namespace Zendrik::Game
