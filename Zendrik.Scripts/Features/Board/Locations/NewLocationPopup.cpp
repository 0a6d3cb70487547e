#include "Zendrik.Scripts/Features/Board/Locations/NewLocationPopup.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localize.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Register<NewLocationPopupViewComponent> classes;
const Services<NewLocationPopupViewModel, NewLocationPopupViewFactory> services;

}  // namespace

Awaiter<> NewLocationPopupViewModel::Activate() {
  // Only hide the small panels on the board. HideViews always hides these, and Views::None means that the rest of the
  // HUD stays.
  _hud.HideViews(Views::None);
  return BlockerViewModel::Activate();
}

// Lets the small panels that Activate has hidden come back.
Awaiter<> NewLocationPopupViewModel::Deactivate() {
  if (IsShown().Value()) _hud.ShowHidden();
  return BlockerViewModel::Deactivate();
}

void NewLocationPopupViewModel::Stay() {
  _analytics.SendPathStay();
  Model().LocationSwitchRejected.SetValueWithCallChanged(true);
  Close();
}

void NewLocationPopupViewModel::GoToNewLocation() {
  _analytics.SendPathLeave();
  const Shared::PathDescription* const path =
      _user.Metadata().Paths.Enum().TryFromIndex(Model().NewLocationIndex.Value());
  if (!path) return;  // there is no new location any more

  // The action puts the player on the new path, and ChangePathController then builds a new board. With ReloadState, the
  // player leaves the present place before that, even if it isn't the old board.
  _changePath.ReloadState = true;
  _user.Metadata().Actions.Get(path->StartAction).Make(_user);
}

void NewLocationPopupViewComponent::DeclareFields(Framework::Fields<NewLocationPopupViewComponent> fields) {
  using Self = NewLocationPopupViewComponent;
  Members<&Self::CloseButtons, &Self::GoToNewLocationButton, &Self::LocationImage, &Self::LocationNameText>()(fields);
}

void NewLocationPopupView::BindViewModel() {
  const NewLocationModel& location = ViewModel().Model();
  Follow(location.LocationIcon, Instance().LocationImage);
  Follow(location.LocationName, [this](const std::string& term) { Instance().LocationNameText->SetTerm(term); });
  OnClick(Instance().GoToNewLocationButton, [this] { ViewModel().GoToNewLocation(); });
  for (const Ref<Engine::Button>& button : Instance().CloseButtons) OnClick(button, [this] { ViewModel().Stay(); });
}

}  // namespace Zendrik::Game
