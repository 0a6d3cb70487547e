#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapReferences.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GlobalMapAnimationSettings, GlobalMapReferencesHolderMono> classes;

}  // namespace

Framework::Awaiter<> GlobalMapAnimationSettings::UpdatePathsCounts() {
  const Ref<GlobalMapAnimationSettings> self = *this;
  std::vector<int> counts;
  for (const std::string_view id : Shared::Consts::Builders::BUILDERS) {
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<BuilderViewDescription>(std::string(id));
    counts.push_back(look->GlobalMapPathsCount);
    ViewDescriptionManager::Release(look);
  }
  if (self) PathsCountByBuilders = std::move(counts);
}

GlobalMapAnimationSettings::PathsInfo GlobalMapAnimationSettings::GetPathsInfo(int pathIndex) const {
  for (int passed = 0; const int count : PathsCountByBuilders) {
    const auto share = [=](int paths) { return static_cast<float>(paths) / static_cast<float>(std::max(count, 1)); };
    if (count >= pathIndex) return {passed, share(std::max(pathIndex - 1, 0)), share(pathIndex)};
    pathIndex -= count;
    ++passed;
  }
  throw Framework::ArgumentRangeError(fmt::format("Invalid path index: {0}", pathIndex));
}

void GlobalMapReferencesHolderMono::DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields) {
  using Self = GlobalMapReferencesHolderMono;
  Members<&Self::Settings, &Self::InertiaDump, &Self::CameraXOffset, &Self::CameraTransform, &Self::FocusPointTransform,
          &Self::Pins, &Self::LandingPinsHolderMono>()(fields);
}

}  // namespace Zendrik::Game
