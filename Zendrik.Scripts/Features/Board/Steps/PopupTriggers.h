#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class AvailableForPopupViewObserver;
class ILoadingScreen;
struct IUIFeedbackContext;
struct PathSceneProvider;
class PopupManager;
class ScenariosService;

// Runs the popups that wait for a moment in which nothing happens on the board.
class PathIdleTriggerController : public IStateTickable<PathState> {
 public:
  PathIdleTriggerController(AvailableForPopupViewObserver& screens, PathSceneProvider& scene, PopupManager& popups,
                            ScenariosService& scenarios, IUIFeedbackContext& feedback, ILoadingScreen& loading)
      : _screens(screens),
        _scene(scene),
        _popups(popups),
        _scenarios(scenarios),
        _feedback(feedback),
        _loading(loading) {}

  // Holds the counters of the HUD until such popups have shown what they add to them.
  void TryAddBlocker();
  void StateTick() override;

 private:
  Awaiter<> ExecutePopups();

  AvailableForPopupViewObserver& _screens;
  PathSceneProvider& _scene;
  PopupManager& _popups;
  ScenariosService& _scenarios;
  IUIFeedbackContext& _feedback;
  ILoadingScreen& _loading;
  Shared::ConstFlag _countersFlag{true};
};

}  // namespace Zendrik::Game
