#include "Zendrik.Scripts/Start/Loading/LoadProgressModel.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {

const Engine::Services<LoadProgressModel> services;

void LoadProgressModel::Reset() {
  _progresses.clear();
  for (const std::string_view scene : MainScenes) TryAddSceneProgress(scene);
}

AssetManagement::Progress<AssetManagement::LoadStatus> LoadProgressModel::ReporterOf(std::string_view scene) {
  return [this, scene = std::string(scene)](const AssetManagement::LoadStatus& status) {
    const auto found = _progresses.find(scene);
    const bool counts = found != _progresses.end();  // false if the scene was removed from the progress bar meanwhile
    if (!counts) return;

    // A scene may consist of several things, and each begins at 0 again. The progress bar must not go back then.
    float& progress = found->second;
    progress = std::max(progress, status.PercentProgress);
  };
}

float LoadProgressModel::Mean() const {
  float sum = 0;
  for (const auto& [scene, progress] : _progresses) sum += progress;
  return _progresses.empty() ? 1 : std::min(sum / static_cast<float>(_progresses.size()), 1.0f);
}

}  // namespace Zendrik::Game
