#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// Settings of the health bars, panels and windows that are shown over the board. All times are in seconds.
namespace Zendrik::Game {

struct PvpHealthBarViewDescription : ViewDescription {
  Vector3 Offset;  // from the fighter's position
  float DamageAnimationSpeed = 0;

  using Self = PvpHealthBarViewDescription;
  static constexpr Members<&Self::Offset, &Self::DamageAnimationSpeed> DeclareFields;
};

struct PlayerHealthBarViewDescription : ViewDescription {
  Vector3 Offset;  // from the character's position
  float DamageAnimationSpeed = 0;
  float RestoreAnimationSpeed = 0;
  float WaitBeforeRestoreSeconds = 0;
  float AutoCloseAfterRestoreSeconds = 0;

  using Self = PlayerHealthBarViewDescription;
  static constexpr Members<&Self::Offset, &Self::DamageAnimationSpeed, &Self::RestoreAnimationSpeed,
                           &Self::WaitBeforeRestoreSeconds, &Self::AutoCloseAfterRestoreSeconds>
      DeclareFields;
};

struct WidgetViewDescription : ViewDescription {
  float AutoCloseSeconds = 1.3f;

  static constexpr Members<&WidgetViewDescription::AutoCloseSeconds> DeclareFields;
};

struct NewLocationPopupViewDescription : ViewDescription {
  // A stage is the way from one boss to the next. The popup that offers a journey to a new location opens only in the
  // first part of a stage: with a value of 0.5, in the first half.
  float ProgressPercent = 0.5f;

  static constexpr Members<&NewLocationPopupViewDescription::ProgressPercent> DeclareFields;
};

enum class WindowType { PathComplete, Death };

struct EndDungeonWindowViewDescription : ViewDescription {
  Game::WindowType WindowType = WindowType::PathComplete;
  int AdditionLevelsShowCount = 0;
  std::string HeaderLocale;
  std::string CompletedPanelShowAnimName = "EndDangeon_comppanel_show";
  std::string CompletedPanelHideAnimName = "EndDangeon_comppanel_hide";
  std::string ShowRewardAnimName = "EndDangeon_showreward";
  std::string UpMenu = "EndDangeon_upmenu";
  std::string ChooseStageShowAnimName = "EndDangeon_chosesatagepanel_show";
  std::string ChooseStageHideAnimName = "EndDangeon_chosesatagepanel_hide";

  using Self = EndDungeonWindowViewDescription;
  static constexpr Members<&Self::WindowType, &Self::AdditionLevelsShowCount, &Self::HeaderLocale,
                           &Self::CompletedPanelShowAnimName, &Self::CompletedPanelHideAnimName,
                           &Self::ShowRewardAnimName, &Self::UpMenu, &Self::ChooseStageShowAnimName,
                           &Self::ChooseStageHideAnimName>
      DeclareFields;
};

}  // namespace Zendrik::Game
