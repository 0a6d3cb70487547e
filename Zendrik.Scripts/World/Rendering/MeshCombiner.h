#pragma once

#include <span>

#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game::MeshCombiner {

// Replaces many meshes by one: the root gets a mesh that shows, below the given object, all of the others where they
// are, and the objects of those are switched off.
void Combine(std::span<Engine::MeshFilter* const> meshFilters, Engine::MeshFilter& meshRoot,
             const Engine::Object& rootTransform);

}  // namespace Zendrik::Game::MeshCombiner
