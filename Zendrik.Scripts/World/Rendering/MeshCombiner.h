#pragma once

#include <span>

#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game::MeshCombiner {

// Replaces many meshes by a single one, which is drawn faster. `meshRoot` gets the new mesh. Drawn at `rootTransform`,
// it looks the same as the many meshes did. The objects of all filters in the list are switched off.
void Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
             const Engine::Object& rootTransform);

}  // namespace Zendrik::Game::MeshCombiner
