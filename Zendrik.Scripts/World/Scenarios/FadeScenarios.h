#pragma once

#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The fader as steps of a sequence: init, wait, what is done in the dark, invert, wait, hide.
namespace Zendrik::Game::FadeScenarios {

inline ScenarioPtr CreateFadeInitScenario(ScreenFaderUIPresenter& fader, ScreenFaderUI::FadeType type) {
  return std::make_shared<ActionScenario>([&fader, type] {
    fader.ShowView(false);
    fader.Fade(type);
  });
}

inline ScenarioPtr CreateFadeWaitScenario(ScreenFaderUIPresenter& fader) {
  return std::make_shared<CustomScenario>([&fader] { return fader.FadeIsComplete(); }, true);
}

inline ScenarioPtr CreateFadeInvertScenario(ScreenFaderUIPresenter& fader, ScreenFaderUI::FadeType type) {
  return std::make_shared<ActionScenario>([&fader, type] { fader.Fade(type); });
}

inline ScenarioPtr CreateFadeHideScenario(ScreenFaderUIPresenter& fader) {
  return std::make_shared<ActionScenario>([&fader] { fader.HideView(false); });
}

}  // namespace Zendrik::Game::FadeScenarios
