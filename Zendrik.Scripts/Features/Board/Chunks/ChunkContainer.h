#pragma once

#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/Renderer.h"
#include "Zendrik.Scripts/Features/Board/Areas/Props.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"

// The component at the top of a chunk's template. The road begins at the chunk's origin, and leaves the chunk in the
// direction of +Z. So the next chunk only has to be moved to the exit, and is never rotated.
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

// One piece of the board (a chunk) in the scene.
class LandingChunkContainer : public ChunkContainer {
 public:
  Ref<Engine::MeshFilter> NavMesh;  // the ground on which characters can walk
  // The points at which the road leaves the chunk. A fork has two: first the left one, then the right one.
  std::vector<Ref<Engine::Object>> EndPointChunk;
  std::vector<Ref<Engine::Object>> TilePointTransform;  // where the tiles lie, in the order of Chunk::TileIndices

  void Init(const PathAreaViewDescription& area, LandingZoneDayCycleType dayCycleType, const Vector3& position);

  using Self = LandingChunkContainer;
  static constexpr MembersAfter<ChunkContainer, &Self::NavMesh, &Self::EndPointChunk, &Self::TilePointTransform>
      DeclareFields{};

 private:
  Ref<CustomizationChunkData> _appliedLook;
};

namespace ChunkMaterialSystem {
void ApplyCustomizationToChunk(const ChunkContainer& chunk, const CustomizationChunkData& look);
}  // namespace ChunkMaterialSystem

}  // namespace Zendrik::Game
