#pragma once

#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/DataAsset.h"

namespace AssetManagement {

// A list of templates, the objects that the game copies into its scenes. They are loaded in advance, so that copies
// needn't wait for them. The list names single templates and also labels. A label stands for all templates that carry
// it. The game doesn't use this yet.
class PreloadAssetsContainer : public Engine::DataAsset {
 public:
  // Raise calls the receiver with 0 at its beginning, with 0.5 when it has started all loads, and with 1 at its end.
  void TrackProgress(Progress<LoadStatus> receiver) { _trackers.push_back(std::move(receiver)); }

  // Begins to load all templates of the list, and waits until the first one is loaded. The others go on loading in the
  // background.
  Framework::Awaiter<> Raise();
  // Releases all templates, and forgets the functions that TrackProgress has added.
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
