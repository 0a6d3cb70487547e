#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class FeatureTutorialChecker;
class WidgetsManager;

// Looks for a new location when the player enters the board. If there is one, its blinking button is shown.
class NewLocationWidgetController : public IStartable, public IStateActivatable<PathState>, public IDisposable {
 public:
  NewLocationWidgetController(NewLocationWidgetViewFactory& factory, NewLocationWidgetViewModel& viewModel,
                              NewLocationModel& location, FeatureTutorialChecker& tutorial, WidgetsManager& widgets,
                              IUIFeedbackContext& feedback, const IWayOverGlobalMap& map, Shared::IUser& user);

  // Lessons of the tutorial use these to keep the button away for a while.
  void EnableAutoOpen();
  void DisableAutoOpen();

  void Start() override;
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override { Withdraw(); }
  void Dispose() override;

 private:
  const Shared::PathDescription* FindNewLocation() const;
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
  bool _isAlwaysHide = false;  // set by DisableAutoOpen
  Framework::Tasks _searches;
};

}  // namespace Zendrik::Game
