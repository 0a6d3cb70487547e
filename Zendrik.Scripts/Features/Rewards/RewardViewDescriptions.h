#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/EventBanner.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {

// The box that the player gets for a week of daily gifts. This description has the same id as the action that claims
// the box.
struct WeekViewDescription : ViewDescription, IIconViewDescription {
  SpriteReference Icon;
  SpriteReference BigIcon;
  SpriteReference SmallIcon;

  using Self = WeekViewDescription;
  static constexpr Members<&Self::Icon, &Self::BigIcon, &Self::SmallIcon, &Self::Icons> DeclareFields;
};

struct GiftRewardViewDescription : ViewDescription, IEventBanner {
  std::string TitleKey = "universal_title_success";
  using IEventBanner::Name;

  using Self = GiftRewardViewDescription;
  static constexpr Members<&Self::TitleKey, &Self::Name, &Self::Banner> DeclareFields;
};

struct ActionViewDescription : ViewDescription {
  std::string ActionLocaleId;
  std::string ActionRequirementTrueLocale;
  std::string ActionRequirementFalseLocale;

  using Self = ActionViewDescription;
  static constexpr Members<&Self::ActionLocaleId, &Self::ActionRequirementTrueLocale,
                           &Self::ActionRequirementFalseLocale>
      DeclareFields;
};

}  // namespace Zendrik::Game
