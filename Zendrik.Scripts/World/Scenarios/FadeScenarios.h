#pragma once

#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// Scenarios that make the screen dark, and later bright again, so that the player doesn't see how the scene changes. A
// sequence uses them in this order: init, wait, the change of the scene, invert, wait, hide.
namespace Zendrik::Game::FadeScenarios {

// Starts to make the screen dark.
inline ScenarioPtr CreateFadeInitScenario(ScreenFaderUIPresenter& fader, ScreenFaderUI::FadeType type) {
  return std::make_shared<ActionScenario>([&fader, type] {
    fader.ShowView(/*useAnimation=*/false);
    fader.Fade(type);
  });
}

inline ScenarioPtr CreateFadeWaitScenario(ScreenFaderUIPresenter& fader) {
  return std::make_shared<CustomScenario>([&fader] { return fader.FadeIsComplete(); }, true);
}

// Starts to make the screen bright again.
inline ScenarioPtr CreateFadeInvertScenario(ScreenFaderUIPresenter& fader, ScreenFaderUI::FadeType type) {
  return std::make_shared<ActionScenario>([&fader, type] { fader.Fade(type); });
}

inline ScenarioPtr CreateFadeHideScenario(ScreenFaderUIPresenter& fader) {
  return std::make_shared<ActionScenario>([&fader] { fader.HideView(/*useAnimation=*/false); });
}

}  // namespace Zendrik::Game::FadeScenarios
