#pragma once

#include <map>
#include <memory>
#include <string>

#include "Engine/Content/LoadHandle.h"
#include "Engine/Rendering/Material.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Common/Application/ComponentSingleton.h"

namespace Zendrik::Game {

// Makes materials from shaders, each of which is loaded once and stays for the run.
class MaterialProvider : public ComponentSingleton<MaterialProvider> {
 public:
  // A new material, which belongs to the caller; null when there is no such shader, or when it was cancelled meanwhile.
  Framework::Awaiter<std::unique_ptr<Engine::Material>> GetMaterialAsync(std::string shaderAddress,
                                                                         Framework::CancellationToken token = {});
  // Null when there is none. The next call tries again.
  Framework::Awaiter<Engine::Shader*> LoadShaderAsync(std::string shaderAddress);
  // Forgets them all and gives up those that are still loading: later calls begin anew.
  void Destroy();

 private:
  std::map<std::string, Engine::LoadHandle<Engine::Shader>> _shaders;
};

}  // namespace Zendrik::Game
