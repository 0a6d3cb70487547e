#include "AssetManagement/SceneLoader.h"

namespace AssetManagement::SceneLoader {

Framework::Awaiter<Engine::Scene*> LoadAsync(std::string_view key, Engine::Assets::Activation activation,
                                             Progress<LoadStatus> progress) {
  const Engine::LoadHandle<Engine::Scene> handle = Engine::Assets::Current().OpenScene(key, activation);
  co_await Follow(handle, progress);
  if (progress) progress({1});
  co_return co_await handle;  // throws an error if the scene can't be loaded
}

Framework::Awaiter<> ReleaseAsync(Engine::Scene& scene, Progress<LoadStatus> progress) {
  co_await Engine::Assets::Current().Close(scene);
  if (progress) progress({1});
}

}  // namespace AssetManagement::SceneLoader
