#pragma once

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

class LandingCombatScreenUIPresenter;
class PathEnvironmentController;
class ZombiePowerWidgetController;
struct PathSceneProvider;
class PathViewManager;
class ScreenFaderUIPresenter;

// After a lost fight: the screen goes dark, the enemies go, and the character stands again. A service of the board's
// scope.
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

  // A boss's tile keeps its effects. However it ends, it leaves the screen uncovered.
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
