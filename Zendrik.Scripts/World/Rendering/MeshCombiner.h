#pragma once

#include <span>

#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game::MeshCombiner {

// Replaces many meshes by a single one, which is drawn faster. `meshRoot` gets this mesh, which looks the same if it is
// drawn at `rootTransform`. The objects of all filters in the list are switched off.
void Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
             const Engine::Object& rootTransform);

}  // namespace Zendrik::Game::MeshCombiner
