#pragma once

#include <vector>

#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game {

// Shaders to be used once at the start, so that the game doesn't stop for a moment when it first draws with one of
// them. Nothing loads such a list: the renderer compiles its few shaders when it is created.
struct CustomShaderCollections : Engine::DataAsset {
  Engine::Ref<Engine::ShaderVariantCollection> ShadersCollection;
  std::vector<Engine::Ref<Engine::Shader>> ShadersToWarmUp;
  Engine::Ref<Engine::Mesh> PropsMesh;  // a mesh to draw with the shaders

  static void DeclareFields(Framework::Fields<CustomShaderCollections> fields);
};

}  // namespace Zendrik::Game
