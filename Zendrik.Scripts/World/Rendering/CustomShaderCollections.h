#pragma once

#include <vector>

#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game {

// The shaders that are used once while the client starts. Otherwise the game would stop for a moment when it first
// draws with one of them.
struct CustomShaderCollections : Engine::DataAsset {
  Engine::Ref<Engine::ShaderVariantCollection> ShadersCollection;
  std::vector<Engine::Ref<Engine::Shader>> ShadersToWarmUp;
  Engine::Ref<Engine::Mesh> PropsMesh;  // a mesh to draw with the shaders

  static void DeclareFields(Framework::Fields<CustomShaderCollections> fields);
};

}  // namespace Zendrik::Game
