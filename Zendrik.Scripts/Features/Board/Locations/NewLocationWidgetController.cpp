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
  const bool isLocation = path.Description.Id().find("stage") != std::string::npos;  // such as "stage_2"
  return path.IsNew.Value() && isLocation;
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

// Returns the farthest location to which the player may travel, but where they haven't been yet.
const Shared::PathDescription* NewLocationWidgetController::FindNewLocation() const {
  const bool isMapOpen = _user.GetCounter("map_open").Amount() != 0;
  if (!isMapOpen) return nullptr;

  // Only locations that are shown on the map count.
  const int locationCount = std::min(_user.Paths().Count(), _map.LandingPinCount());
  for (int index = locationCount - 1; index >= 0; --index) {
    const auto [path, data] = _user.Paths().Entry(index);
    if (!IsUnvisitedLocation(data)) continue;
    const bool mayTravelThere = _user.Metadata().Actions.Get(path.StartAction).Requirement->IsMet(_user);
    if (mayTravelThere) return &path;
  }
  return nullptr;
}

// Returns whether there is a new location to offer. If so, stores it in NewLocationModel, for the button and the popup.
Awaiter<bool> NewLocationWidgetController::TryUpdateNewLocationIndex() {
  const Shared::PathDescription* const path = FindNewLocation();
  const bool isPlayerThere = path && path == &_user.CurrentPath().Path();
  if (!path || isPlayerThere) co_return false;

  // An earlier call may have stored this location already. The icon is stored last, and is missing if that call was
  // stopped in between.
  const bool isSameLocation = _location.NewLocationIndex.Value() == path->Index();
  const bool isComplete = isSameLocation && _location.LocationIcon.Value();
  if (isComplete) co_return true;
  _location.NewLocationIndex.SetValue(path->Index());
  _location.LocationIcon.SetValue({});

  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BiomeViewDescription>(path->Biome);
  const std::string icon = look->Icon.Key;  // a copy, because `look` is released before the icon has been loaded
  _location.LocationName.SetValue(look->NameTerm);
  ViewDescriptionManager::Release(look);
  _location.LocationIcon.SetValue(co_await _location.Sprites.LoadAssetAsync(icon));
  co_return true;
}

// Called at the end of a lesson of the tutorial that has kept the button away.
void NewLocationWidgetController::EnableAutoOpen() {
  _isAlwaysHide = false;
  if (!_viewModel.IsShown().Value()) _searches.Start(ShowWidget());
}

void NewLocationWidgetController::DisableAutoOpen() {
  _isAlwaysHide = true;
  Withdraw();
}

// `_isAlwaysHide` is true while a lesson of the tutorial keeps the button away.
Awaiter<> NewLocationWidgetController::StateActivateAsync(CancellationToken) {
  if (!_isAlwaysHide && _tutorial.CanShowNewLocationWidget()) _searches.Start(QueueWidget());
  co_return;
}

// WidgetsManager shows the button as soon as no other panel is shown.
Awaiter<> NewLocationWidgetController::QueueWidget() {
  const bool hasNewLocation = co_await TryUpdateNewLocationIndex();
  if (hasNewLocation) _widgets.AddWidget(_executor);
}

Awaiter<> NewLocationWidgetController::ShowWidget() {
  const bool hasNewLocation = co_await TryUpdateNewLocationIndex();
  if (hasNewLocation) _viewModel.Open();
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
