#pragma once

#include <span>

#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game::MeshCombiner {

// A single mesh is drawn faster than many. `meshRoot` gets the new mesh, which looks like the old ones if it is drawn
// at `rootTransform`. The objects that have shown the old meshes are switched off.
void Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
             const Engine::Object& rootTransform);

}  // namespace Zendrik::Game::MeshCombiner
