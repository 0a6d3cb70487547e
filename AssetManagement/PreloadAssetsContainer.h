#pragma once

#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/DataAsset.h"

namespace AssetManagement {

// Authored: the templates that are loaded in advance, named one by one or by their labels.
class PreloadAssetsContainer : public Engine::DataAsset {
 public:
  void TrackProgress(Progress<LoadStatus> receiver) { _trackers.push_back(std::move(receiver)); }

  // Begins to load everything and ends with the first that is there; the others go on.
  Framework::Awaiter<> Raise();
  // Lets everything go and forgets the receivers.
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
