#pragma once

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

class LandingCombatScreenUIPresenter;
class PathEnvironmentController;
class ZombiePowerWidgetController;
struct PathSceneProvider;
class PathViewManager;
class ScreenFaderUIPresenter;

// Revives the player's character after a lost fight, while the screen is dark.
class Revival : public Engine::Service {
 public:
  Revival(PathSceneProvider& scene, PathViewManager& views, ScreenFaderUIPresenter& fader,
          LandingCombatScreenUIPresenter& combatScreen, ZombiePowerWidgetController& powerWidget,
          PathEnvironmentController& environment)
      : _scene(scene),
        _views(views),
        _fader(fader),
        _combatScreen(combatScreen),
        _powerWidget(powerWidget),
        _environment(environment) {}

  // Completes when the player sees the board again. With `keepsEffects`, the visual effects of the tile stay.
  Framework::Awaiter<> Revive(bool keepsEffects, Framework::CancellationToken token);

 private:
  PathSceneProvider& _scene;
  PathViewManager& _views;
  ScreenFaderUIPresenter& _fader;
  LandingCombatScreenUIPresenter& _combatScreen;
  ZombiePowerWidgetController& _powerWidget;
  PathEnvironmentController& _environment;
};

}  // namespace Zendrik::Game
