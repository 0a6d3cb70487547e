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

// In the code, a location is a "path", and a base is a "builder".
Framework::Awaiter<> GlobalMapAnimationSettings::UpdatePathsCounts() {
  PathsCountByBuilders.clear();
  for (const std::string_view id : Shared::Consts::Builders::BUILDERS) {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<BuilderViewDescription>(id);
    PathsCountByBuilders.push_back(look->GlobalMapPathsCount);
    ViewDescriptionManager::Release(look);
  }
}

// Returns where a location lies on the way to the next base. `pathIndex` is the number of the location, counted from 1.
// If it is 0, returns the beginning of the way to the first base.
//
// For example, 3 locations lead to the first base, and 4 to the second one. Then location 5 is the second of these 4.
// It begins after 1/4 of the way to the second base, and ends after 2/4.
GlobalMapAnimationSettings::PathsInfo GlobalMapAnimationSettings::GetPathsInfo(int pathIndex) const {
  // `number` becomes the number of the location on the way to its base.
  int number = pathIndex;
  std::size_t base = 0;
  while (base < PathsCountByBuilders.size() && number > PathsCountByBuilders[base]) {
    number -= PathsCountByBuilders[base];
    ++base;
  }
  if (base == PathsCountByBuilders.size()) {
    throw Framework::ArgumentRangeError(fmt::format("Invalid path index: {0}", number));
  }

  const auto shareOfWay = [total = PathsCountByBuilders[base]](int locations) {
    const int passed = std::max(locations, 0);  // `locations` is -1 if `pathIndex` is 0
    return static_cast<float>(passed) / static_cast<float>(total);
  };
  return {.CompletedBuilders = static_cast<int>(base),
          .ValueStart = shareOfWay(number - 1),
          .ValueEnd = shareOfWay(number)};
}

void GlobalMapReferencesHolderMono::DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields) {
  using Self = GlobalMapReferencesHolderMono;
  Members<&Self::Settings, &Self::InertiaDump, &Self::CameraXOffset, &Self::CameraTransform, &Self::FocusPointTransform,
          &Self::Pins, &Self::LandingPinsHolderMono>()(fields);
}

}  // namespace Zendrik::Game
