#pragma once

#include <vector>

#include "Engine/Rendering/Renderer.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// The grass of a scene. It grows in areas, and each area is drawn as one mesh, which holds many copies of the same
// tuft. The lower the device's quality setting is, the fewer tufts there are.
//
//   "GrassRenderingSystemMono": { "GrassContainers": ["#Meadow"], "MeshGrass": ["GrassTuft"], "MaterialGrass": "Grass" }
//   "Meadow": { "GrassContainerMono": { "Patches": [[-4, 3, 2.5], [5, 11, 3]] } }
namespace Zendrik::Game {

struct DeviceQualityProfile;

// Where one tuft grows.
struct GrassContainer {
  Vector3 Position;
  Engine::Rotation Rotation;
  Vector3 Scale{1, 1, 1};

  static constexpr Members<&GrassContainer::Position, &GrassContainer::Rotation, &GrassContainer::Scale> DeclareFields;
};

// An area of grass.
class GrassContainerMono : public Engine::MeshRenderer {
 public:
  std::vector<GrassContainer> GrassContainers;  // tufts with a place of their own
  std::vector<Vector3> Patches;                 // round patches, each with TuftsOfPatch more tufts: X, Z and width
  int TuftsOfPatch = 10;

  // A share of 0.5 leaves out a random half of the tufts.
  void Build(const Engine::Mesh& tuft, float share);
  const Engine::Mesh* ShownMesh() const override { return &_mesh; }

  static void DeclareFields(Framework::Fields<GrassContainerMono> fields);

 private:
  std::vector<GrassContainer> Places() const;
  void AddTuft(const Engine::Mesh& tuft, const GrassContainer& place);

  Engine::Mesh _mesh;
};

class GrassRenderingSystemMono : public Engine::Component {
 public:
  std::vector<Ref<GrassContainerMono>> GrassContainers;
  std::vector<Ref<Engine::Mesh>> MeshGrass;  // the tufts; the quality setting's QualityMeshGrass is the index of one
  Ref<Engine::Material> MaterialGrass;

  // The grass is made again whenever the quality setting changes.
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
