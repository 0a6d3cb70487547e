#include "Zendrik.Scripts/Features/ChanceCards/Screens/AutoChanceCard.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<AutoChanceCardViewComponent> classes;

// Returns the first counter that an award has changed, such as the energy, and by how much. Leaves out counters that
// can have fractions. Returns null if none is left.
const Shared::ICounterAwardResult* FirstChangeIn(const Shared::IAwardResult& award) {
  const auto isWholeNumber = [](const Shared::ICounterAwardResult& result) {
    return dynamic_cast<const Shared::ICounterAwardResult::ILong*>(&result) != nullptr;
  };
  return Shared::TryGet<Shared::ICounterAwardResult>(award, isWholeNumber);
}

}  // namespace

// Called before the card is shown. The player has nothing to decide on this kind of card, so they get its award now.
// RewardData is what the card shows of the award: how much energy or supplies the player has won or lost.
Awaiter<> AutoChanceCardViewModel::Warm() {
  co_await ShowDealtCard(Card, _look.Card);
  const Shared::SharedAwardResult award = TryGrabReward();
  if (!award) co_return;

  // The card shows only the first change that the award has made, and only if that is a change of energy or supplies.
  const auto* const change = FirstChangeIn(*award);
  const bool isShown = change && (change->Counter.Id() == "energy" || change->Counter.Id() == "supply");
  if (!isShown) co_return;
  RewardData = {change->GetLongDiff(), co_await LoadCounterIcon(change->Counter.Id(), IconSizeType::Large)};
  if (RewardData.Amount > 0) Card.TryShowBet();  // the player's bet has multiplied what they have won
}

// Connects the screen with its view model. On this card, the player has nothing to decide: the screen closes when they
// touch it, or when the time is up.
void AutoChanceCardView::BindViewModel() {
  AddView<ChanceCard3DView>(ViewModel().Card, Deck().Card(0));
  FollowDescription();

  // When the card has been shown, the player can touch the screen. A touch plays the clip that hides the card, and at
  // the end of this clip, the player returns to the board.
  Listen(UI().FinishShowAnimationCallbackEvent, [this] { ViewModel().AwaitTap(); });
  Listen(ViewModel().TapTrigger, [this] {
    Countdown().Stop();
    Forget(Instance().Play(Instance().HideAnimationGroup));
  });
  Listen(UI().FinishHideAnimationCallbackEvent, [this] { ViewModel().Exit(); });

  // Without a touch, the player returns to the board when the time is up.
  Listen(Countdown().Complete, [this] { ViewModel().Exit(); });
}

// Shows the card, with what the player has won or lost, and starts the countdown after which the card closes.
void AutoChanceCardView::Activate() {
  ChanceCardView::Activate();
  const ChanceCardPrize& prize = ViewModel().RewardData;
  UI().ShowReward(prize.Icon, prize.Amount);
  Deck().IsNegative = prize.Amount <= 0;         // decides which effect the card shows when it is turned over
  Deck().VfxRoot->SetActive(prize.Amount != 0);  // there is only an effect if something was won or lost
  Countdown().Play();
  Forget(Instance().Play(Instance().ShowAnimationGroup));
}

}  // namespace Zendrik::Game
