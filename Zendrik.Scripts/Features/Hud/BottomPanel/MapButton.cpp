/*
 * Connects the map button to the rest of the HUD. The constructor stores its services and
 * registers the presenter with the UIManager, while the lock and the button group are set up in
 * OnSetView, because both need the view's button. A click then goes through the handler from
 * Subscribe to the listeners of OnGlobalMapBtnClickEvent.
 */
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"

#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {

const Register<MapBtnUIView> classes;
const Services<MapBtnUIPresenter> services;

}  // namespace

void MapBtnUIView::DeclareFields(Framework::Fields<MapBtnUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&MapBtnUIView::ButtonRoot, &MapBtnUIView::FlaggedGlobalMapButton,
          &MapBtnUIView::AutofarmNotificationWidget>()(fields);
}

MapBtnUIPresenter::MapBtnUIPresenter(Shared::IUser& user, UICommander& commander, UIManager& uiManager,
                                     ButtonsInteractableController& buttons)
    : _user(user), _commander(commander), _buttons(buttons) {
  uiManager.Add(Views::MapButton, *this);
}

void MapBtnUIPresenter::OnSetView() {
  _commander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);  // shown only on the board
  View()->FlaggedGlobalMapButton->InitializeFutureLock(_user);  // the button looks locked until the map opens
  _buttons.Add(ButtonGroup::PathBottomPanel, View()->FlaggedGlobalMapButton->Interactable);
}

void MapBtnUIPresenter::Subscribe() {
  OnClick(View()->FlaggedGlobalMapButton->Button, [this] { OnGlobalMapBtnClickEvent.Raise(); });
}

// Without a view, the call does nothing and isn't remembered, so a caller that wants the button
// hidden has to call again once the view is set.
void MapBtnUIPresenter::SetButtonRootState(bool isActive) {
  if (View()) View()->ButtonRoot->SetActive(isActive);
}

}  // namespace Zendrik::Game
