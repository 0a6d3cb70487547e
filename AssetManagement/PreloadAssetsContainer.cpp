#include "AssetManagement/PreloadAssetsContainer.h"

#include "Engine/Classes/FieldTypes.h"
#include "Orvane.Framework/Promises/Together.h"

namespace AssetManagement {
namespace {

const Engine::Register<PreloadAssetsContainer> classes;

}  // namespace

void PreloadAssetsContainer::DeclareFields(Framework::Fields<PreloadAssetsContainer> fields) {
  fields("references", &PreloadAssetsContainer::_references);
  fields("labels", &PreloadAssetsContainer::_labels);
}

// Begins to load all assets of this list before the game needs them. Waits only for the first one, and then reports
// that the game can go on: whoever needs an asset that isn't there yet waits for it then.
Framework::Awaiter<> PreloadAssetsContainer::Raise() {
  constexpr float allStarted = 0.5f;  // the progress to report when all loads have begun
  Report(0);
  for (const auto& reference : _references) _preloads.push_back(_loader.PreloadAssetAsync(reference));
  for (const std::string& label : _labels) {
    for (const std::string& key : Engine::Assets::Current().Labelled(label)) {
      _preloads.push_back(_loader.PreloadAssetAsync(key));
    }
  }
  Report(allStarted);
  if (!_preloads.empty()) co_await Framework::FirstOf(_preloads);  // the others go on loading
  Report(1);
}

void PreloadAssetsContainer::Flush() {
  _preloads.clear();
  _trackers.clear();
  _loader.ReleaseAll();
}

void PreloadAssetsContainer::Report(float percent) const {
  for (const auto& tracker : std::vector(_trackers)) tracker({percent});  // a copy, for a receiver may call Flush
}

}  // namespace AssetManagement
