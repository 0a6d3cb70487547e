#pragma once

#include <map>
#include <string>
#include <string_view>

#include "AssetManagement/Progress.h"

namespace Zendrik::Game {

// How far the scenes are that a session waits for, each by the name of its provider. It outlasts reloads.
class LoadProgressModel {
 public:
  static constexpr std::string_view MainScenes[] = {"GlobalMapSceneProvider", "PathSceneProvider",
                                                    "BuilderSceneProvider", "EquipSceneProvider"};

  LoadProgressModel() { Reset(); }

  // The main scenes, none of them begun.
  void Reset();
  bool TryAddSceneProgress(std::string_view scene) { return _progresses.emplace(scene, 0).second; }
  bool TryRemoveSceneProgress(std::string_view scene) { return _progresses.erase(std::string(scene)) > 0; }
  AssetManagement::Progress<AssetManagement::LoadStatus> ReporterOf(std::string_view scene);
  // From 0 to 1, which it also is without a scene.
  float Mean() const;

 private:
  std::map<std::string, float, std::less<>> _progresses;
};

}  // namespace Zendrik::Game
