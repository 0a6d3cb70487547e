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
    // A scene may report one load after another.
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
