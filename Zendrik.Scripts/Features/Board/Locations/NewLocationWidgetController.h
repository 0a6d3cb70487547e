#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class FeatureTutorialChecker;
class WidgetsManager;

// Finds the new location when the board is built, and whenever it is entered, which queues its widget. A service of the
// board's scope.
class NewLocationWidgetController : public IStartable, public IStateActivatable<PathState>, public IDisposable {
 public:
  NewLocationWidgetController(NewLocationWidgetViewFactory& factory, NewLocationWidgetViewModel& viewModel,
                              NewLocationModel& location, FeatureTutorialChecker& tutorial, WidgetsManager& widgets,
                              IUIFeedbackContext& feedback, const IWayOverGlobalMap& map, Shared::IUser& user);

  // For story lines, which keep the widget away for a while.
  void EnableAutoOpen();
  void DisableAutoOpen();

  void Start() override;
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override { Withdraw(); }
  void Dispose() override;

 private:
  const Shared::PathDescription* FindNewLocation() const;
  // Writes the last of the open locations that the player has not been to into the model. False without one.
  Awaiter<bool> TryUpdateNewLocationIndex();
  Awaiter<> QueueWidget();
  Awaiter<> ShowWidget();
  void Withdraw();

  NewLocationWidgetViewModel& _viewModel;
  NewLocationModel& _location;
  FeatureTutorialChecker& _tutorial;
  WidgetsManager& _widgets;
  const IWayOverGlobalMap& _map;
  Shared::IUser& _user;
  SingletonPopUpNViewModelLifeCycleFacade<NewLocationWidgetViewFactory> _facade;
  NewLocationWidgetExecutor _executor;
  bool _isAlwaysHide = false;
  Framework::Tasks _searches;
};

}  // namespace Zendrik::Game
