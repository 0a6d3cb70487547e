#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/EnergyPanel.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"
#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

// For the board's buttons: a tap on one stops auto roll, which goes on when the player has seen what the button stands
// for. While a roll keeps it blocked, that opens when the roll is over. One that is grey promises nothing.
class AutoRunDisableButton : public ClickFallbackButton {
  void OnPointerClick(Engine::PointerEvent& event) override {
    if (BottomPanelUIPresenter* const panel = Panel()) panel->LetOpen();
    ClickFallbackButton::OnPointerClick(event);
  }
  void OnInteractableDisabledClick() override {
    ClickFallbackButton::OnInteractableDisabledClick();
    BottomPanelUIPresenter* const panel = Panel();
    if (panel && !IsGrey()) panel->PressAfterRoll(*this);
  }
  static BottomPanelUIPresenter* Panel() {
    auto* const panel = ScreenContext::Current().Presenters().TryGet<BottomPanelUIPresenter>();
    return panel && panel->ViewIsShowed().Value() ? panel : nullptr;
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
                                               PopupManager& popups, IUIFeedbackContext& feedback,
                                               All<NotifyUIPresenter> badges)
    : _user(user),
      _diceRollUIPresenter(diceRoll),
      _board(board),
      _uiCommander(uiCommander),
      _countersFeedbackContext(counters),
      _buttons(buttons),
      _popups(popups),
      _feedback(feedback),
      _badges(std::move(badges)) {
  uiManager.Add(Views::BottomPanel, *this, [this] { RestoreDiceRollButtonAnimator(); });
  popups.ComesFirst.AddFlag(_waitsForRoll);
  popups.ComesFirst.AddFlag(_opens);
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
    button->InitializeFutureLock(_user);
    _buttons.Add(ButtonGroup::PathBottomPanel, button->Interactable);
  }
  _buttons.Add(ButtonGroup::GoButton, view.GoButton->Interactable);
  _diceRollUIPresenter.SetView(view.DiceRoll);
  _energyPanel = std::make_unique<EnergyPanel>(*view.EnergyPanel, _user, _board, _countersFeedbackContext.Energy);
  for (NotifyUIPresenter& badge : _badges) badge.SetView(view.*badge.ViewPlace);
  _uiCommander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
}

void BottomPanelUIPresenter::ShowView(bool useAnimation, Completion completion) {
  if (std::exchange(_isShowInProcess, true)) return;
  const bool wasShown = ViewIsShowed().Value();
  SingletonUIPresenter::ShowView(useAnimation, [this, wasShown, completion = std::move(completion)] {
    if (completion) completion();
    if (wasShown || !ViewIsShowed().Value()) {
      _isShowInProcess = false;
    } else {
      _show.StartTask(PlayShowAnimationAsync());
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
  if (FlaggedButton* const button = UIGoButton()) button->Interactable.AddFlag(flag);
}

void BottomPanelUIPresenter::RemoveGoButtonInteractableFlag(Shared::IFlag& flag) {
  if (FlaggedButton* const button = UIGoButton()) button->Interactable.RemoveFlag(flag);
}

void BottomPanelUIPresenter::ReactToDiceRoll() {
  _diceRollUIPresenter.ReactToDiceRoll();
}

void BottomPanelUIPresenter::DisableDiceAutoRoll() {
  _diceRollUIPresenter.DisableDiceAutoRoll();
}

void BottomPanelUIPresenter::LetOpen() {
  _diceRollUIPresenter.HoldAutoRoll();
  _opening.ClearBindings();
  _opening.StartTask(HoldNewsBack());
}

Awaiter<> BottomPanelUIPresenter::HoldNewsBack() {
  constexpr float SecondsToOpen = 1;
  _opens.SetValue(true);
  co_await Engine::Seconds(SecondsToOpen);
  while (_feedback.GlobalWidgetsFlag.Value()) co_await Engine::NextFrame();
  _opens.SetValue(false);
}

void BottomPanelUIPresenter::PressAfterRoll(Engine::Button& button) {
  if (!(_diceRollUIPresenter.IsRolling() || _board.IsStepPlaying())) return;
  _diceRollUIPresenter.PauseAutoRoll();
  if (KeepDown(button)) return;
  constexpr int AfterAllOthers = 2000;
  const auto press = [this](PopupTriggerEvent) -> Awaiter<> {
    if (const Ref<Engine::Button> asked = KeepDown(nullptr)) {
      LetOpen();
      asked->Press();
    }
    co_return;
  };
  auto popup = std::make_unique<SimpleTaskExecutor>(press, AfterAllOthers, PopupTriggerEvent::PathIdle, false);
  popup->IsAskedFor = true;
  _popups.AddRootPopup(std::move(popup));
}

Ref<Engine::Button> BottomPanelUIPresenter::KeepDown(Ref<Engine::Button> button) {
  const Ref<Engine::Button> before = std::exchange(_pressAfterRoll, button);
  if (before) before->KeepDown(false);
  // Also where the button itself has gone meanwhile, as the icons of offers do in fights.
  button ? button->KeepDown(true) : _diceRollUIPresenter.GoOnWithAutoRoll();
  _waitsForRoll.SetValue(static_cast<bool>(button));
  return before;
}

void BottomPanelUIPresenter::RestoreDiceRollButtonAnimator() {
  _diceRollUIPresenter.RestoreDiceRollButtonAnimator();
}

void BottomPanelUIPresenter::SetLayer(int layer) {
  if (View()) View()->Owner().SetLayer(layer);
}

}  // namespace Zendrik::Game
