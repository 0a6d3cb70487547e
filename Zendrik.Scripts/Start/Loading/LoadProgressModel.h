#pragma once

#include <map>
#include <string>
#include <string_view>

#include "AssetManagement/Progress.h"

namespace Zendrik::Game {

// A scene is named by the class that loads it, such as "PathSceneProvider".
class LoadProgressModel {
 public:
  // The scenes that are always loaded before the player can play.
  static constexpr std::string_view MainScenes[] = {"GlobalMapSceneProvider", "PathSceneProvider",
                                                    "BuilderSceneProvider", "EquipSceneProvider"};

  LoadProgressModel() { Reset(); }

  // Forgets all scenes except for MainScenes.
  void Reset();
  bool TryAddSceneProgress(std::string_view scene) { return _progresses.emplace(scene, 0).second; }
  bool TryRemoveSceneProgress(std::string_view scene) { return _progresses.erase(std::string(scene)) > 0; }
  // Returns a function that the loader of this scene calls to report how much of the scene is loaded.
  AssetManagement::Progress<AssetManagement::LoadStatus> ReporterOf(std::string_view scene);
  // Without any scene, this is 1.
  float Mean() const;

 private:
  std::map<std::string, float, std::less<>> _progresses;
};

}  // namespace Zendrik::Game
