#pragma once

#include <list>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class FeatureTutorialChecker;
class PopupManager;
class WidgetsManager;

// Finds the new location, and queues its widget. It looks when the board is entered, and again when the board has come
// to rest after something that may have opened one. A service of the board's scope.
class NewLocationWidgetController : public IStartable,
                                    public IStateActivatable<PathState>,
                                    public IStateTickable<PathState>,
                                    public IDisposable {
 public:
  NewLocationWidgetController(NewLocationWidgetViewFactory& factory, NewLocationWidgetViewModel& viewModel,
                              NewLocationModel& location, FeatureTutorialChecker& tutorial, WidgetsManager& widgets,
                              IUIFeedbackContext& feedback, ScenariosService& scenarios, const PopupManager& popups,
                              Shared::IUser& user);

  // Writes the last of the open locations that the player has not been to into the model. False without one.
  Awaiter<bool> TryUpdateNewLocationIndex();

  // For story lines, which keep the widget away for a while.
  void EnableAutoOpen();
  void DisableAutoOpen();

  void Start() override { Forget(_facade.CreatePopUp()); }
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateTick() override;
  void StateDeactivate() override { Withdraw(); }
  void Dispose() override;

 private:
  const Shared::PathDescription* FindNewLocation() const;
  Awaiter<> Offer();
  void Withdraw();

  NewLocationWidgetViewModel& _viewModel;
  NewLocationModel& _location;
  FeatureTutorialChecker& _tutorial;
  WidgetsManager& _widgets;
  ScenariosService& _scenarios;
  const PopupManager& _popups;
  Shared::IUser& _user;
  SingletonPopUpNViewModelLifeCycleFacade<NewLocationWidgetViewFactory> _facade;
  NewLocationWidgetExecutor _executor;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::list<Shared::SharedDataObserver> _startActions;
  int _shownIndex = -1;  // of the location whose icon is held
  bool _isSearchDue = false, _isQueued = false, _isAlwaysHide = false;
  Framework::Tasks _offers;
};

}  // namespace Zendrik::Game
