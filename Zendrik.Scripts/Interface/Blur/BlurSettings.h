#pragma once

#include <string_view>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// The blurred picture in the background is first shown in the colour From. Before it is removed, its colour slowly
// changes to To.
struct BlurTweenData {
  Engine::Curve Curve = Engine::Curve::Ease();
  float Duration = 0.5f;
  float Delay = 0;
  Color From{0.4f, 0.4f, 0.4f, 1};
  Color To{0.75f, 0.75f, 0.75f, 1};

  using Self = BlurTweenData;
  static constexpr Members<&Self::Curve, &Self::Duration, &Self::Delay, &Self::From, &Self::To> DeclareFields;
};

struct BlurSettingsViewDescription : ViewDescription {
  float BlurIntensity = 1.25f;
  Engine::LayerMask CullingMask;  // the layers that the camera still draws while the background is shown
  Game::BlurTweenData BlurTweenData;
  Game::BlurTweenData ClearTweenData;  // is used instead if the background isn't blurred

  using Self = BlurSettingsViewDescription;
  static constexpr Members<&Self::BlurIntensity, &Self::CullingMask, &Self::BlurTweenData, &Self::ClearTweenData>
      DeclareFields;
};

struct BlurSettingsIds {
  static constexpr std::string_view DEFAULT_BLUR_SETTINGS_ID = "blur_default_settings";
  static constexpr std::string_view CHANCE_CARD_BLUR_SETTINGS_ID = "blur_chance_card_settings";
};

// JSON files can put this component on a view, but no code reads it.
struct BlurUIComponent : Engine::Component {
  float BlurIntensity = 1.25f;
  Engine::LayerMask CullingMask;
  Game::BlurTweenData BlurTweenData;

  using Self = BlurUIComponent;
  static constexpr Members<&Self::BlurIntensity, &Self::CullingMask, &Self::BlurTweenData> DeclareFields;
};

}  // namespace Zendrik::Game
