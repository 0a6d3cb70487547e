#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidgetController.h"

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Locations/IWayOverGlobalMap.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"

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
                                                         const IWayOverGlobalMap& map, Shared::IUser& user)
    : _viewModel(viewModel),
      _location(location),
      _tutorial(tutorial),
      _widgets(widgets),
      _map(map),
      _user(user),
      _facade(factory, viewModel),
      _executor(feedback, viewModel) {}

void NewLocationWidgetController::Start() {
  Forget(_facade.CreatePopUp());
  Forget(TryUpdateNewLocationIndex());
}

const Shared::PathDescription* NewLocationWidgetController::FindNewLocation() const {
  if (_user.GetCounter("map_open").Amount() == 0) return nullptr;
  for (int index = std::min(_user.Paths().Count(), _map.LandingPinCount()) - 1; index >= 0; --index) {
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
  // A search that was cut short has left no icon.
  if (_location.NewLocationIndex.Value() == path->Index() && _location.LocationIcon.Value()) co_return true;
  _location.NewLocationIndex.SetValue(path->Index());
  _location.LocationIcon.SetValue({});

  const auto look = co_await ViewDescriptionManager::RequireViewDescription<BiomeViewDescription>(path->Biome);
  const std::string icon = look->Icon.Key;
  _location.LocationName.SetValue(look->NameTerm);
  ViewDescriptionManager::Release(look);
  _location.LocationIcon.SetValue(co_await _location.Sprites.LoadAssetAsync(icon));
  co_return true;
}

void NewLocationWidgetController::EnableAutoOpen() {
  _isAlwaysHide = false;
  if (!_viewModel.IsShown().Value()) _searches.Start(ShowWidget());
}

void NewLocationWidgetController::DisableAutoOpen() {
  _isAlwaysHide = true;
  Withdraw();
}

Awaiter<> NewLocationWidgetController::StateActivateAsync(CancellationToken) {
  if (!_isAlwaysHide && _tutorial.CanShowNewLocationWidget()) _searches.Start(QueueWidget());
  co_return;
}

Awaiter<> NewLocationWidgetController::QueueWidget() {
  if (co_await TryUpdateNewLocationIndex()) _widgets.AddWidget(_executor);
}

Awaiter<> NewLocationWidgetController::ShowWidget() {
  if (co_await TryUpdateNewLocationIndex()) _viewModel.Open();
}

void NewLocationWidgetController::Withdraw() {
  _searches.Stop();
  _viewModel.Close();
  _widgets.RemoveAllWidgetsByType(_executor);
}

void NewLocationWidgetController::Dispose() {
  Withdraw();
  _facade.RemovePopUp();
}

}  // namespace Zendrik::Game
