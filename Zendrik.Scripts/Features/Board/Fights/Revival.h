#pragma once

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

class LandingCombatScreenUIPresenter;
class PathEnvironmentController;
class ZombiePowerWidgetController;
struct PathSceneProvider;
class PathViewManager;
class ScreenFaderUIPresenter;

// Revives the player's character after a lost fight. While the screen is dark, the enemies are removed, and the
// character stands up.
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

  // Revives the character, and completes when the player sees the board again. With `keepsEffects`, only the enemies
  // are removed from the tile, and its visual effects stay. If the revival is cancelled, the screen doesn't stay dark.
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
