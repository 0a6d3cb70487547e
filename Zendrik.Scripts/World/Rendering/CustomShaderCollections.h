#pragma once

#include <vector>

#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game {

// What the start of the client draws once, so that no shader has to be made ready in the middle of the game.
struct CustomShaderCollections : Engine::DataAsset {
  Engine::Ref<Engine::ShaderVariantCollection> ShadersCollection;
  std::vector<Engine::Ref<Engine::Shader>> ShadersToWarmUp;
  Engine::Ref<Engine::Mesh> PropsMesh;  // drawn with them

  static void DeclareFields(Framework::Fields<CustomShaderCollections> fields);
};

}  // namespace Zendrik::Game
