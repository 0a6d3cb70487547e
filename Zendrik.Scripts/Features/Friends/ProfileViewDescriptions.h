#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// How a statistic of a player is shown, such as the power.
struct StatViewDescription : ViewDescription {
  std::string Name;
  SpriteReference Icon;

  using Self = StatViewDescription;
  static constexpr Members<&Self::Name, &Self::Icon> DeclareFields;
};

// How the friends screen shows a mail about what another player has done, such as a raid.
struct TimelineItemViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string LocalizationKeyDescription;

  using Self = TimelineItemViewDescription;
  static constexpr Members<&Self::Icon, &Self::LocalizationKeyDescription> DeclareFields;
};

}  // namespace Zendrik::Game
