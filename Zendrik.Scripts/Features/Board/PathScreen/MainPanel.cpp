/*
 * Connects the main panel of the board with its bet button. The presenter creates the button's own
 * presenter as a child, hands it the `Rates` part of the view once the panel has one, and then
 * registers the button with the shared controller. Flags from callers go straight to the button.
 */
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"

#include "Zendrik.Scripts/Features/Board/PathScreen/RollBet.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"

namespace Zendrik::Game {
namespace {

const Register<MainPanelUIView> classes;
const Services<MainPanelUIPresenter> services;

}  // namespace

void MainPanelUIView::DeclareFields(Framework::Fields<MainPanelUIView> fields) {
  UIView::DeclareFields(fields);
  fields("Rates", &MainPanelUIView::Rates);
}

MainPanelUIPresenter::MainPanelUIPresenter(Shared::IUser& user, RollBetService& bets,
                                           ButtonsInteractableController& buttons)
    : _rollBetUIPresenter(BindChild(std::make_unique<RollBetUIPresenter>(user, bets))), _buttons(buttons) {}

// `Rates` is the bet button.
void MainPanelUIPresenter::OnSetView() {
  _rollBetUIPresenter.SetView(View()->Rates);
  _buttons.Add(ButtonGroup::PathMainPanel, View()->Rates->FlaggedButton->Interactable);
}

// `Rates` is the bet button.
void MainPanelUIPresenter::AddButtonsInteractableFlag(Shared::IFlag& flag) {
  // A flag that is added before the view is set is not kept, so it won't block the button later.
  if (View()) View()->Rates->FlaggedButton->Interactable.AddFlag(flag);
}

void MainPanelUIPresenter::RemoveButtonsInteractableFlag(Shared::IFlag& flag) {
  if (View()) View()->Rates->FlaggedButton->Interactable.RemoveFlag(flag);
}

}  // namespace Zendrik::Game
