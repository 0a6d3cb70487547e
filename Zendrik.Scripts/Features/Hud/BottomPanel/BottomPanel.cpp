#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"

#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/EnergyPanel.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

// A button that can't be used during a roll. If the player taps it then, auto roll is switched off.
class AutoRunDisableButton : public ClickFallbackButton {
  void OnInteractableDisabledClick() override {
    ClickFallbackButton::OnInteractableDisabledClick();
    auto* const panel = ScreenContext::Current().Presenters().TryGet<BottomPanelUIPresenter>();
    if (panel && panel->ViewIsShowed().Value()) panel->DisableDiceAutoRoll();
  }
};

const Register<BottomPanelUIView, AutoRunDisableButton> classes;
const Services<BottomPanelUIPresenter> services;

}  // namespace

void BottomPanelUIView::DeclareFields(Framework::Fields<BottomPanelUIView> fields) {
  using Self = BottomPanelUIView;
  UIView::DeclareFields(fields);
  Members<&Self::DiceRoll, &Self::ShelterButton, &Self::QuestsButton, &Self::OpenMenuButton, &Self::OpenInventoryButton,
          &Self::ShelterUINotifyView, &Self::InventoryUINotifyView, &Self::MoreNotifyView, &Self::DailyUINotifyView,
          &Self::GoButton, &Self::EnergyPanel, &Self::Animation, &Self::ShowAnimation>()(fields);
}

BottomPanelUIPresenter::BottomPanelUIPresenter(Shared::IUser& user, DiceRollUIPresenter& diceRoll, IHudBoard& board,
                                               UICommander& uiCommander, CountersFeedbackContext& counters,
                                               UIManager& uiManager, ButtonsInteractableController& buttons,
                                               All<NotifyUIPresenter> badges)
    : _user(user),
      _diceRollUIPresenter(diceRoll),
      _board(board),
      _uiCommander(uiCommander),
      _countersFeedbackContext(counters),
      _buttons(buttons),
      _badges(std::move(badges)) {
  // While an enemy is introduced, for example, the UIManager hides the panel. When it shows the panel again, it calls
  // the lambda, because the animator of a hidden button forgets its state.
  uiManager.Add(Views::BottomPanel, *this, [this] { RestoreDiceRollButtonAnimator(); });
}

BottomPanelUIPresenter::~BottomPanelUIPresenter() = default;

std::vector<FlaggedFutureLockedButton*> BottomPanelUIPresenter::NavigationButtons() const {
  const Ref<BottomPanelUIView> view = View();
  if (!view) return {};
  return {&*view->ShelterButton, &*view->QuestsButton, &*view->OpenMenuButton, &*view->OpenInventoryButton};
}

void BottomPanelUIPresenter::OnSetView() {
  BottomPanelUIView& view = *View();
  for (FlaggedFutureLockedButton* button : NavigationButtons()) {
    button->InitializeFutureLock(_user);  // the button looks locked until its feature opens
    _buttons.Add(ButtonGroup::PathBottomPanel, button->Interactable);  // a roll blocks all buttons of this group
  }
  _buttons.Add(ButtonGroup::GoButton, view.GoButton->Interactable);

  _diceRollUIPresenter.SetView(view.DiceRoll);
  _energyPanel = std::make_unique<EnergyPanel>(*view.EnergyPanel, _user, _board, _countersFeedbackContext.Energy);
  for (NotifyUIPresenter& badge : _badges) badge.SetView(view.*badge.ViewPlace);  // its place on this panel

  // The panel is shown only while the player is on the board (Path).
  _uiCommander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
}

void BottomPanelUIPresenter::ShowView(bool useAnimation, Completion completion) {
  if (_isShowInProcess) return;
  _isShowInProcess = true;

  const bool wasShown = ViewIsShowed().Value();
  SingletonUIPresenter::ShowView(useAnimation, [this, wasShown, completion = std::move(completion)] {
    if (completion) completion();

    // `completion` may have hidden the panel again.
    const bool hasAppeared = !wasShown && ViewIsShowed().Value();
    if (hasAppeared) {
      // This panel always slides in: `useAnimation` only matters to other kinds of views. At the end of the clip,
      // _isShowInProcess becomes false.
      _show.StartTask(PlayShowAnimationAsync());
    } else {
      _isShowInProcess = false;
    }
  });
}

Awaiter<> BottomPanelUIPresenter::PlayShowAnimationAsync() {
  _energyPanel->OnParentShow();
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(View()->Animation, View()->ShowAnimation);
  _isShowInProcess = false;
}

void BottomPanelUIPresenter::HideView(bool useAnimation, Completion completion) {
  if (_energyPanel) _energyPanel->OnParentHide();
  _show.ClearBindings();
  _isShowInProcess = false;
  SingletonUIPresenter::HideView(useAnimation, std::move(completion));
}

void BottomPanelUIPresenter::OnDispose() {
  _energyPanel.reset();
  _show.ClearBindings();
  _isShowInProcess = false;
  SingletonUIPresenter::OnDispose();
}

void BottomPanelUIPresenter::AddButtonsInteractableFlag(Shared::IFlag& flag) {
  for (FlaggedButton* button : NavigationButtons()) button->Interactable.AddFlag(flag);
}

void BottomPanelUIPresenter::RemoveButtonsInteractableFlag(Shared::IFlag& flag) {
  for (FlaggedButton* button : NavigationButtons()) button->Interactable.RemoveFlag(flag);
}

FlaggedButton* BottomPanelUIPresenter::UIGoButton() const {
  return View() ? View()->GoButton.Get() : nullptr;
}

void BottomPanelUIPresenter::AddGoButtonInteractableFlag(Shared::IFlag& flag) {
  FlaggedButton* const button = UIGoButton();
  if (button) button->Interactable.AddFlag(flag);
}

void BottomPanelUIPresenter::RemoveGoButtonInteractableFlag(Shared::IFlag& flag) {
  FlaggedButton* const button = UIGoButton();
  if (button) button->Interactable.RemoveFlag(flag);
}

void BottomPanelUIPresenter::ReactToDiceRoll() {
  _diceRollUIPresenter.ReactToDiceRoll();
}

void BottomPanelUIPresenter::DisableDiceAutoRoll() {
  _diceRollUIPresenter.DisableDiceAutoRoll();
}

void BottomPanelUIPresenter::RestoreDiceRollButtonAnimator() {
  _diceRollUIPresenter.RestoreDiceRollButtonAnimator();
}

void BottomPanelUIPresenter::SetLayer(int layer) {
  if (View()) View()->Owner().SetLayer(layer);
}

}  // namespace Zendrik::Game
