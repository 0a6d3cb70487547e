#include "Zendrik.Scripts/World/Rendering/MaterialProvider.h"

#include "Engine/Content/Assets.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<MaterialProvider> classes;

}  // namespace

Framework::Awaiter<Engine::Shader*> MaterialProvider::LoadShaderAsync(std::string shaderAddress) {
  Engine::LoadHandle<Engine::Shader>& shader = _shaders[shaderAddress];
  const bool mustLoad = !shader.IsValid() || shader.Status() == Engine::LoadStatus::Failed;
  if (mustLoad) shader = Engine::Assets::Current().Load<Engine::Shader>(shaderAddress);

  const Engine::LoadHandle<Engine::Shader> handle = shader;  // a copy, as Destroy may empty _shaders in the meantime
  co_await handle.Done();
  co_return handle.Result();
}

void MaterialProvider::Destroy() {
  // Shaders that have been loaded stay in memory, because materials may still use them. Only shaders that are still
  // being loaded are released.
  for (const auto& [address, handle] : std::exchange(_shaders, {})) {
    if (!handle.IsDone()) handle.ReleaseWhenDone();
  }
}

Framework::Awaiter<std::unique_ptr<Engine::Material>> MaterialProvider::GetMaterialAsync(
    std::string shaderAddress, Framework::CancellationToken token) {
  Engine::Shader* const shader = co_await LoadShaderAsync(shaderAddress);
  if (token.IsCancelled()) co_return nullptr;
  if (!shader) {
    Engine::Logger::LogError("[MaterialProvider] Shader was not found by key: " + shaderAddress);
    co_return nullptr;
  }
  auto material = std::make_unique<Engine::Material>();
  material->Shader = shader;
  co_return material;
}

}  // namespace Zendrik::Game
