#pragma once

#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/Renderer.h"
#include "Zendrik.Scripts/Features/Board/Areas/Props.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"

// The component at the top of a chunk's template. A chunk is entered at its origin and left along +Z; it is moved into
// its place, never turned.
namespace Zendrik::Game {

struct PathAreaViewDescription;

class ChunkContainer : public Engine::Component {
 public:
  Ref<Engine::Renderer> GroundMeshRender;
  std::vector<Placeholder> PlaceholdersProps;
  Ref<GrassRenderingSystemMono> Grass;  // may be absent

  using Self = ChunkContainer;
  static constexpr Members<&Self::GroundMeshRender, &Self::PlaceholdersProps, &Self::Grass> DeclareFields;
};

class LandingChunkContainer : public ChunkContainer {
 public:
  Ref<Engine::MeshFilter> NavMesh;                      // what can be walked on
  std::vector<Ref<Engine::Object>> EndPointChunk;       // for each exit, from left to right
  std::vector<Ref<Engine::Object>> TilePointTransform;  // for each tile, branch after branch

  void Init(const PathAreaViewDescription& area, LandingZoneDayCycleType dayCycleType, const Vector3& position);

  using Self = LandingChunkContainer;
  static constexpr MembersAfter<ChunkContainer, &Self::NavMesh, &Self::EndPointChunk, &Self::TilePointTransform>
      DeclareFields{};

 private:
  Ref<CustomizationChunkData> _appliedLook;
};

namespace ChunkMaterialSystem {
// Writes the look's channels into the material of the chunk's ground, and tints its grass.
void ApplyCustomizationToChunk(const ChunkContainer& chunk, const CustomizationChunkData& look);
}  // namespace ChunkMaterialSystem

}  // namespace Zendrik::Game
