#include "Zendrik.Scripts/World/Rendering/MeshCombiner.h"

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// Copies all meshes in the list into a single one, which `meshRoot` gets. Switches off all objects in the list, because
// the new mesh shows the same as theirs.
void MeshCombiner::Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
                           const Engine::Object& rootTransform) {
  Engine::Mesh& combined = meshRoot.MakeMesh();
  const Engine::Matrix worldToRoot = rootTransform.ToWorld().Inverse();
  for (Engine::MeshFilter* filter : meshFilters) {
    // `meshRoot` may be in the list too. It must not be copied into itself, but its object is switched off like the
    // others. To show the new mesh, the caller then has to switch it on again.
    const bool hasOwnMesh = filter->SharedMesh && filter != &meshRoot;
    if (hasOwnMesh) combined.Append(*filter->SharedMesh, worldToRoot * filter->Owner().ToWorld());
    filter->Owner().SetActive(false);
  }
}

}  // namespace Zendrik::Game
