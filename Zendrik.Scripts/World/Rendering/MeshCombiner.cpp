#include "Zendrik.Scripts/World/Rendering/MeshCombiner.h"

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

void MeshCombiner::Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
                           const Engine::Object& rootTransform) {
  Engine::Mesh& combined = meshRoot.MakeMesh();
  const Engine::Matrix toRoot = rootTransform.ToWorld().Inverse();
  for (Engine::MeshFilter* filter : meshFilters) {
    if (filter->SharedMesh && filter != &meshRoot) {
      combined.Append(*filter->SharedMesh, toRoot * filter->Owner().ToWorld());
    }
    filter->Owner().SetActive(false);
  }
}

}  // namespace Zendrik::Game
