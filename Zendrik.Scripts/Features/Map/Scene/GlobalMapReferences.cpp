#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapReferences.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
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
  PathsCountByBuilders.clear();
  for (const std::string_view id : Shared::Consts::Builders::BUILDERS) {
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<BuilderViewDescription>(std::string(id));
    PathsCountByBuilders.push_back(look->GlobalMapPathsCount);
    ViewDescriptionManager::Release(look);
  }
}

GlobalMapAnimationSettings::PathsInfo GlobalMapAnimationSettings::GetPathsInfo(int pathIndex) const {
  int left = pathIndex, completed = 0;
  for (const int count : PathsCountByBuilders) {
    const auto share = [=](int paths) { return static_cast<float>(std::max(paths, 0)) / static_cast<float>(count); };
    if (count >= left) return {completed, share(left - 1), share(left)};
    left -= count;
    ++completed;
  }
  throw Framework::ArgumentRangeError(fmt::format("Invalid path index: {0}", left));
}

void GlobalMapReferencesHolderMono::DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields) {
  using Self = GlobalMapReferencesHolderMono;
  Members<&Self::Settings, &Self::InertiaDump, &Self::CameraXOffset, &Self::CameraTransform, &Self::FocusPointTransform,
          &Self::Pins, &Self::LandingPinsHolderMono>()(fields);
}

}  // namespace Zendrik::Game
