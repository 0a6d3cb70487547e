#pragma once

#include <map>
#include <memory>
#include <string>

#include "Engine/Content/LoadHandle.h"
#include "Engine/Rendering/Material.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Common/Application/ComponentSingleton.h"

namespace Zendrik::Game {

// Each shader is loaded once, and stays until the client ends.
class MaterialProvider : public ComponentSingleton<MaterialProvider> {
 public:
  // Returns null if there is no such shader, or if the call was cancelled.
  Framework::Awaiter<std::unique_ptr<Engine::Material>> GetMaterialAsync(std::string shaderAddress,
                                                                         Framework::CancellationToken token = {});
  // Returns null if the shader can't be loaded. The next call then tries again.
  Framework::Awaiter<Engine::Shader*> LoadShaderAsync(std::string shaderAddress);
  // Forgets all shaders, so that later calls load them again.
  void Destroy();

 private:
  std::map<std::string, Engine::LoadHandle<Engine::Shader>> _shaders;
};

}  // namespace Zendrik::Game
