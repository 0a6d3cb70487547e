#pragma once

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class ButtonsInteractableController;
class RollBetService;
class RollBetUIPresenter;
struct RollBetUIView;

struct MainPanelUIView : UIView {
  Ref<RollBetUIView> Rates;

  static void DeclareFields(Framework::Fields<MainPanelUIView> fields);
};

// The panel with the bet button, which is a part of the DungeonScreen.
class MainPanelUIPresenter : public SingletonUIPresenter<MainPanelUIView>, public IAvailableForPopupView {
 public:
  MainPanelUIPresenter(Shared::IUser& user, RollBetService& bets, ButtonsInteractableController& buttons);

  // While one of the added flags is false, the player can't press the bet button.
  void AddButtonsInteractableFlag(Shared::IFlag& flag);
  void RemoveButtonsInteractableFlag(Shared::IFlag& flag);

  RollBetUIPresenter& RollBet() const { return _rollBetUIPresenter; }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;

  RollBetUIPresenter& _rollBetUIPresenter;
  ButtonsInteractableController& _buttons;
};

}  // namespace Zendrik::Game
