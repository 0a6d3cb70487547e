#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// A statistic of the player's profile.
struct StatViewDescription : ViewDescription {
  std::string Name;
  SpriteReference Icon;

  using Self = StatViewDescription;
  static constexpr Members<&Self::Name, &Self::Icon> DeclareFields;
};

// A mail about something that has happened to the player.
struct TimelineItemViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string LocalizationKeyDescription;

  using Self = TimelineItemViewDescription;
  static constexpr Members<&Self::Icon, &Self::LocalizationKeyDescription> DeclareFields;
};

}  // namespace Zendrik::Game
