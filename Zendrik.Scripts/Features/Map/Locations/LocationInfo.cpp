/*
 * Fills a window about one location and, when its button is clicked, runs the action that starts
 * this location. UpdateData loads the name and the picture and writes the properties of the view
 * model, and Activate then shows the window. The view follows these properties and passes clicks
 * back to the view model. GoToLocation uses the location that UpdateData has stored last.
 */
#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Register<GlobalMapLocationInfoUIComponent> classes;
// GlobalMapLandingPinsViewModel takes both of these in its constructor and opens the window with
// them.
const Services<GlobalMapLocationInfoViewModel, GlobalMapLocationInfoViewFactory> services;

// In the order of GlobalMapLandingViewState.
constexpr std::array LocationTips{"easy_location_tip", "selected_location_tip", "easy_location_tip",
                                  "last_location_tip", "locked_location_tip"};

}  // namespace

GlobalMapLocationInfoViewModel::GlobalMapLocationInfoViewModel(IUIFeedbackContext& feedback, Shared::IUser& user,
                                                               GameStateMachineModel& game,
                                                               PathDifficultySettings& difficulties,
                                                               AnalyticsModel& analytics, NewLocationModel& newLocation)
    : BackButtonViewModel(feedback),
      _user(user),
      _difficulties(difficulties),
      _analytics(analytics),
      _newLocation(newLocation) {
  // The arguments are ignored, so the window closes whichever state comes next. GoToLocation
  // doesn't call Close itself: if its action changes the state, the window closes here.
  Listen(game.OnBeforeEnterState, [this](auto&&...) { Close(); });
}

// `path` is a location.
Awaiter<> GlobalMapLocationInfoViewModel::UpdateData(const Shared::PathDescription& path,
                                                     GlobalMapLandingViewState state) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BiomeViewDescription>(path.Biome);
  // The key is copied because the description is released before the picture is loaded.
  const std::string icon = look->Icon.Key;
  TitleTerm.SetValue(look->NameTerm);
  ViewDescriptionManager::Release(look);
  const Ref<Engine::Sprite> picture = co_await _sprites.LoadAssetAsync(icon);

  // Nothing is awaited from here on, so the path and the state below change without a pause
  // between them. If loading the picture throws, the previous path stays. Only the address is
  // kept, so the description has to live as long as the window may use it.
  _path = &path;
  LocationImage.SetValue(picture);
  PowerScore.SetValue(Shared::AmountToShow(*path.RecommendedPowerScore, _user));
  DescriptionState.SetValue(state);
  // `at` throws std::out_of_range for a state without a tip, so a new state needs an entry in
  // LocationTips too.
  DescriptionTerm.SetValue(LocationTips.at(static_cast<std::size_t>(state)));

  // This reads PowerScore, so it has to come after the line that sets it. With a power of 120 and
  // a PowerScore of 100, DifficultyAt gets 20.
  Difficulty.SetValue(_difficulties.DifficultyAt(_user.GetStat("power").GetAmount() - PowerScore.Value()));
}

Awaiter<> GlobalMapLocationInfoViewModel::Activate() {
  _analytics.SendScreenSwitch("global_map_location_info_popup");
  return BackButtonViewModel::Activate();
}

// While ShowCloseBtn is false, the back button leaves the window open.
void GlobalMapLocationInfoViewModel::HandleBackButtonInternal() {
  if (ShowCloseBtn.Value()) Close();
}

void GlobalMapLocationInfoViewModel::GoToLocation() {
  // When the game offered this new location on the board, the player may have refused to go there.
  const bool isNewLocation = DescriptionState.Value() == GlobalMapLandingViewState::AvailableNew;
  if (isNewLocation) _newLocation.LocationSwitchRejected.SetValueWithCallChanged(false);

  // `_path` is null until UpdateData has run to its end once, and then a click does nothing. The
  // requirement of this same action decides in GlobalMapLandingPinsViewModel whether a location is
  // available.
  if (_path) _user.Metadata().Actions.Get(_path->StartAction).Make(_user);
}

void GlobalMapLocationInfoUIComponent::DeclareFields(Framework::Fields<GlobalMapLocationInfoUIComponent> fields) {
  using Self = GlobalMapLocationInfoUIComponent;
  Members<&Self::TitleLocalize, &Self::DescriptionLocalize, &Self::PowerScoreText, &Self::GoToLocationButton,
          &Self::CloseButton, &Self::LocationImage, &Self::DescriptionState, &Self::NewLocationBadge,
          &Self::AvailabilityStateGroup, &Self::DifficultyStateGroup>()(fields);
}

void GlobalMapLocationInfoView::BindViewModel() {
  GlobalMapLocationInfoUIComponent& view = Instance();
  GlobalMapLocationInfoViewModel& info = ViewModel();
  Follow(info.TitleTerm, [&view](const std::string& term) { view.TitleLocalize->SetTerm(term); });
  Follow(info.DescriptionTerm, [&view](const std::string& term) { view.DescriptionLocalize->SetTerm(term); });
  Follow(info.PowerScore, [&view](std::int64_t power) { view.PowerScoreText->SetText(std::to_string(power)); });
  Follow(info.LocationImage, view.LocationImage);
  Follow(info.Difficulty, [&view](int difficulty) { view.DifficultyStateGroup->SetState(difficulty); });
  Follow(info.ShowCloseBtn, Ref<Engine::Object>(view.CloseButton->Owner()));
  Follow(info.DescriptionState, [&view](GlobalMapLandingViewState state) {
    using enum GlobalMapLandingViewState;
    // The number of the enum value picks the state, so the states in the content have to follow
    // the order of the enum.
    view.DescriptionState->SetState(static_cast<int>(state));
    // A bool picks state 1 or 0. For AvailableNew, the badge gets 1 and the availability group
    // below gets 0.
    view.NewLocationBadge->SetState(state == AvailableNew);
    view.AvailabilityStateGroup->SetState(state == Locked);
    const bool canGoThere = state != Locked && state != Current;
    // The button works for Passed, Available and AvailableNew. In the Current state, the player is
    // already there.
    view.GoToLocationButton->SetInteractable(canGoThere);
  });
  OnClick(view.GoToLocationButton, [&info] { info.GoToLocation(); });
  OnClick(view.CloseButton, [&info] { info.Close(); });
}

}  // namespace Zendrik::Game
