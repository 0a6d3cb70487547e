#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidgetController.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

const Services<NewLocationWidgetController> services;

bool IsUnvisitedLocation(const Shared::PathData& path) {
  return path.IsNew.Value() && path.Description.Id().find("stage") != std::string::npos;
}

}  // namespace

NewLocationWidgetController::NewLocationWidgetController(NewLocationWidgetViewFactory& factory,
                                                         NewLocationWidgetViewModel& viewModel,
                                                         NewLocationModel& location, FeatureTutorialChecker& tutorial,
                                                         WidgetsManager& widgets, IUIFeedbackContext& feedback,
                                                         ScenariosService& scenarios, const PopupManager& popups,
                                                         Shared::IUser& user)
    : _viewModel(viewModel),
      _location(location),
      _tutorial(tutorial),
      _widgets(widgets),
      _scenarios(scenarios),
      _popups(popups),
      _user(user),
      _facade(factory, viewModel),
      _executor(feedback, viewModel) {
  for (const auto& [path, data] : user.Paths()) {
    if (!IsUnvisitedLocation(data)) continue;
    _startActions.emplace_back(user.Metadata().Actions.Get(path.StartAction), user, [this] { _isSearchDue = true; });
  }
}

const Shared::PathDescription* NewLocationWidgetController::FindNewLocation() const {
  for (int index = _user.Paths().Count() - 1; index >= 0; --index) {
    const auto [path, data] = _user.Paths().Entry(index);
    if (IsUnvisitedLocation(data) && _user.Metadata().Actions.Get(path.StartAction).Requirement->IsMet(_user)) {
      return &path;
    }
  }
  return nullptr;
}

Awaiter<bool> NewLocationWidgetController::TryUpdateNewLocationIndex() {
  const Shared::PathDescription* const path = FindNewLocation();
  if (!path || path == &_user.CurrentPath().Path()) co_return false;
  _location.NewLocationIndex.SetValue(path->Index());
  // The model outlasts the board, and the icon does not.
  if (_shownIndex == path->Index()) co_return true;

  const auto look = co_await ViewDescriptionManager::RequireViewDescription<BiomeViewDescription>(path->Biome);
  const std::string icon = look->Icon.Key;
  _location.LocationName.SetValue(look->NameTerm);
  ViewDescriptionManager::Release(look);
  _location.LocationIcon.SetValue(co_await _sprites.LoadAssetAsync(icon));
  _shownIndex = path->Index();
  co_return true;
}

void NewLocationWidgetController::EnableAutoOpen() {
  _isAlwaysHide = false;
  _offers.Start(Offer());
}

void NewLocationWidgetController::DisableAutoOpen() {
  _isAlwaysHide = true;
  Withdraw();
}

Awaiter<> NewLocationWidgetController::StateActivateAsync(CancellationToken) {
  _isSearchDue = true;
  co_return;
}

void NewLocationWidgetController::StateTick() {
  // The state is ahead of what is shown. What waits to come up may be the window of the same location.
  if (!_isSearchDue || _scenarios.NeedWait()) return;
  if (_popups.IsExecutingPopups() || _popups.HasAwaitingPopups({PopupTriggerEvent::PathIdle})) return;
  _isSearchDue = false;
  if (!_isAlwaysHide && _tutorial.CanShowNewLocationWidget()) _offers.Start(Offer());
}

Awaiter<> NewLocationWidgetController::Offer() {
  const bool isFound = co_await TryUpdateNewLocationIndex();
  if (isFound && !std::exchange(_isQueued, true)) _widgets.AddWidget(_executor);
}

void NewLocationWidgetController::Withdraw() {
  _offers.Stop();
  _isQueued = false;
  _viewModel.Close();
  _widgets.RemoveAllWidgetsByType(_executor);
}

void NewLocationWidgetController::Dispose() {
  _startActions.clear();
  Withdraw();
  _facade.RemovePopUp();
}

}  // namespace Zendrik::Game
