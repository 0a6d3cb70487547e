#pragma once

#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/DataAsset.h"

namespace AssetManagement {

// A list of templates that the game loads before it needs them. The list is written in a content file, which names some
// templates directly, and others by a label that they have.
class PreloadAssetsContainer : public Engine::DataAsset {
 public:
  // Calls the receiver when the loads begin, when all have been started, and when Raise is over.
  void TrackProgress(Progress<LoadStatus> receiver) { _trackers.push_back(std::move(receiver)); }

  // Begins to load all templates, and waits until the first one is loaded. The others are loaded in the background.
  Framework::Awaiter<> Raise();
  // Releases all templates, and forgets the receivers.
  void Flush();

  static void DeclareFields(Framework::Fields<PreloadAssetsContainer> fields);

 private:
  void Report(float percent) const;

  std::vector<Engine::AssetReference<Engine::Object>> _references;
  std::vector<std::string> _labels;

  std::vector<Progress<LoadStatus>> _trackers;
  std::vector<Framework::Awaiter<>> _preloads;
  AssetLoader<Engine::Object> _loader;
};

}  // namespace AssetManagement
