#include "Zendrik.Scripts/Start/Loading/LoadProgressModel.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {

const Engine::Services<LoadProgressModel> services;

void LoadProgressModel::Reset() {
  _progresses.clear();
  for (const std::string_view scene : MainScenes) TryAddSceneProgress(scene);
}

// Returns a function that the loader of this scene calls to report how much of the scene is loaded.
AssetManagement::Progress<AssetManagement::LoadStatus> LoadProgressModel::ReporterOf(std::string_view scene) {
  return [this, scene = std::string(scene)](const AssetManagement::LoadStatus& status) {
    // A scene may consist of several things that are loaded one after the other, and each begins at 0 again. The
    // progress bar must not go back then.
    const auto found = _progresses.find(scene);
    if (found != _progresses.end()) found->second = std::max(found->second, status.PercentProgress);
  };
}

float LoadProgressModel::Mean() const {
  float sum = 0;
  for (const auto& [scene, progress] : _progresses) sum += progress;
  return _progresses.empty() ? 1 : std::min(sum / static_cast<float>(_progresses.size()), 1.0f);
}

}  // namespace Zendrik::Game
