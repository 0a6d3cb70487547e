#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animation;
class Button;
}  // namespace Engine

namespace Zendrik::Game {

class ButtonsInteractableController;
class CountersFeedbackContext;
class DiceRollUIPresenter;
class EnergyPanel;
class FlaggedButton;
struct FlaggedFutureLockedButton;
class IHudBoard;
struct IUIFeedbackContext;
class NotifyUIPresenter;
class PopupManager;
struct PanelUINotifyView;
class UICommander;
class UIManager;
struct DiceRollUIView;
struct EnergyPanelView;

struct BottomPanelUIView : UIView {
  Ref<DiceRollUIView> DiceRoll;
  Ref<FlaggedFutureLockedButton> ShelterButton, QuestsButton, OpenMenuButton, OpenInventoryButton;
  Ref<PanelUINotifyView> ShelterUINotifyView, InventoryUINotifyView, MoreNotifyView, DailyUINotifyView;
  Ref<FlaggedButton> GoButton;
  Ref<EnergyPanelView> EnergyPanel;
  Ref<Engine::Animation> Animation;
  std::string ShowAnimation = "Show";

  static void DeclareFields(Framework::Fields<BottomPanelUIView> fields);
};

// The strip at the bottom of the board: the dice button, the energy, and the ways to the rest of the game.
class BottomPanelUIPresenter : public SingletonUIPresenter<BottomPanelUIView>, public IAvailableForPopupView {
 public:
  BottomPanelUIPresenter(Shared::IUser& user, DiceRollUIPresenter& diceRoll, IHudBoard& board, UICommander& uiCommander,
                         CountersFeedbackContext& counters, UIManager& uiManager,
                         ButtonsInteractableController& buttons, PopupManager& popups, IUIFeedbackContext& feedback,
                         All<NotifyUIPresenter> badges);
  ~BottomPanelUIPresenter() override;

  // While a show and its clip run, another one is ignored and does not complete.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;
  bool IsShowInProcess() const { return _isShowInProcess; }

  // A flag that is false blocks the four navigation buttons, or the dice button.
  void AddButtonsInteractableFlag(Shared::IFlag& flag);
  void RemoveButtonsInteractableFlag(Shared::IFlag& flag);
  void AddGoButtonInteractableFlag(Shared::IFlag& flag);
  void RemoveGoButtonInteractableFlag(Shared::IFlag& flag);
  // Null without a view.
  FlaggedButton* UIGoButton() const;

  void ReactToDiceRoll();
  // What was pressed: no dice come in between, and news come after it.
  void LetOpen();
  // When the roll is over and the player has seen what they have earned, but before all news; the button stays down
  // until then, and auto roll pauses. Of several buttons the last is pressed; at rest, none. Forks, duels and raids
  // that the roll leads to come first.
  void PressAfterRoll(Engine::Button& button);
  void RestoreDiceRollButtonAnimator();
  void SetLayer(int layer);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void OnDispose() override;
  Awaiter<> PlayShowAnimationAsync();
  Awaiter<> HoldNewsBack();
  // Instead of the one that was kept down before, which it gives.
  Ref<Engine::Button> KeepDown(Ref<Engine::Button> button);
  std::vector<FlaggedFutureLockedButton*> NavigationButtons() const;

  Shared::IUser& _user;
  DiceRollUIPresenter& _diceRollUIPresenter;
  IHudBoard& _board;
  UICommander& _uiCommander;
  CountersFeedbackContext& _countersFeedbackContext;
  ButtonsInteractableController& _buttons;
  PopupManager& _popups;
  IUIFeedbackContext& _feedback;
  const All<NotifyUIPresenter> _badges;
  std::unique_ptr<EnergyPanel> _energyPanel;
  Ref<Engine::Button> _pressAfterRoll;
  Bindings _show, _opening;
  Shared::SetFlag _waitsForRoll{false}, _opens{false};  // what was pressed, and news come after it
  bool _isShowInProcess = false;
};

}  // namespace Zendrik::Game
