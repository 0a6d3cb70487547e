#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

class ButtonsInteractableController;
class CountersFeedbackContext;
class DiceRollUIPresenter;
class EnergyPanel;
class FlaggedButton;
struct FlaggedFutureLockedButton;
class IHudBoard;
class NotifyUIPresenter;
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

// The panel at the bottom of the board has the dice button, the player's energy, and the buttons that lead to other
// screens.
class BottomPanelUIPresenter : public SingletonUIPresenter<BottomPanelUIView>, public IAvailableForPopupView {
 public:
  BottomPanelUIPresenter(Shared::IUser& user, DiceRollUIPresenter& diceRoll, IHudBoard& board, UICommander& uiCommander,
                         CountersFeedbackContext& counters, UIManager& uiManager,
                         ButtonsInteractableController& buttons, All<NotifyUIPresenter> badges);
  ~BottomPanelUIPresenter() override;

  // If ShowView is called again before the end of the panel's clip, nothing happens, and `completion` isn't called.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;
  // Returns true from ShowView until the end of the panel's clip.
  bool IsShowInProcess() const { return _isShowInProcess; }

  // A flag that is false blocks the buttons that lead to other screens, or the dice button (Go).
  void AddButtonsInteractableFlag(Shared::IFlag& flag);
  void RemoveButtonsInteractableFlag(Shared::IFlag& flag);
  void AddGoButtonInteractableFlag(Shared::IFlag& flag);
  void RemoveGoButtonInteractableFlag(Shared::IFlag& flag);
  FlaggedButton* UIGoButton() const;  // null if the panel's view isn't loaded

  // These only pass the call on to the DiceRollUIPresenter.
  void ReactToDiceRoll();
  void DisableDiceAutoRoll();
  void RestoreDiceRollButtonAnimator();
  void SetLayer(int layer);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void OnDispose() override;
  Awaiter<> PlayShowAnimationAsync();
  std::vector<FlaggedFutureLockedButton*> NavigationButtons() const;

  Shared::IUser& _user;
  DiceRollUIPresenter& _diceRollUIPresenter;
  IHudBoard& _board;
  UICommander& _uiCommander;
  CountersFeedbackContext& _countersFeedbackContext;
  ButtonsInteractableController& _buttons;
  const All<NotifyUIPresenter> _badges;
  std::unique_ptr<EnergyPanel> _energyPanel;
  Bindings _show;
  bool _isShowInProcess = false;
};

}  // namespace Zendrik::Game
