#include "Zendrik.Scripts/World/Rendering/MeshCombiner.h"

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

void MeshCombiner::Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
                           const Engine::Object& rootTransform) {
  Engine::Mesh& combined = meshRoot.MakeMesh();
  const Engine::Matrix worldToRoot = rootTransform.ToWorld().Inverse();
  for (Engine::MeshFilter* filter : meshFilters) {
    // `meshRoot` may be in the list too, and must not be copied into itself. The caller then has to switch its object
    // on again.
    const bool hasOwnMesh = filter->SharedMesh && filter != &meshRoot;
    if (hasOwnMesh) combined.Append(*filter->SharedMesh, worldToRoot * filter->Owner().ToWorld());
    filter->Owner().SetActive(false);  // the new mesh shows the same, and is drawn faster than many
  }
}

}  // namespace Zendrik::Game
