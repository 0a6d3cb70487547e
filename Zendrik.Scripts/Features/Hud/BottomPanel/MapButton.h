/*
 * Declares the map button's view and its presenter, which turns a click into an event and lets
 * other code show or hide the button.
 */
#pragma once

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class ButtonsInteractableController;
struct FlaggedFutureLockedButton;
class UICommander;
class UIManager;

struct MapBtnUIView : UIView {
  Ref<Engine::Object> ButtonRoot;
  Ref<FlaggedFutureLockedButton> FlaggedGlobalMapButton;
  Ref<Engine::Object> AutofarmNotificationWidget;  // used by the mine

  static void DeclareFields(Framework::Fields<MapBtnUIView> fields);
};

class MapBtnUIPresenter : public SingletonUIPresenter<MapBtnUIView>, public IAvailableForPopupView {
 public:
  MapBtnUIPresenter(Shared::IUser& user, UICommander& commander, UIManager& uiManager,
                    ButtonsInteractableController& buttons);

  // Carries no data; what a click leads to is up to the listeners.
  Framework::Event<> OnGlobalMapBtnClickEvent;

  // Hiding the button's view instead would also hide the line with the newest chat message.
  void SetButtonRootState(bool isActive);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;

  // These are references, so the three services must outlive the presenter. The UIManager is
  // needed only in the constructor and isn't kept.
  Shared::IUser& _user;
  UICommander& _commander;
  ButtonsInteractableController& _buttons;
};

}  // namespace Zendrik::Game
