#include "Zendrik.Scripts/Features/ChanceCards/Screens/AutoChanceCard.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<AutoChanceCardViewComponent> classes;

// Returns the first counter, such as the energy, that an award has changed.
const Shared::ICounterAwardResult* FirstChangeIn(const Shared::IAwardResult& award) {
  const auto isWholeNumber = [](const Shared::ICounterAwardResult& result) {
    return dynamic_cast<const Shared::ICounterAwardResult::ILong*>(&result) != nullptr;
  };
  return Shared::TryGet<Shared::ICounterAwardResult>(award, isWholeNumber);
}

}  // namespace

// Prepares what the card will show. The player has nothing to decide on this kind of card, so they get its award now.
Awaiter<> AutoChanceCardViewModel::Warm() {
  co_await PrepareDealtCard(Card, _look.Card);
  const Shared::SharedAwardResult award = TryGrabReward();
  if (!award) co_return;

  const auto* const change = FirstChangeIn(*award);
  const bool isShown = change && (change->Counter.Id() == "energy" || change->Counter.Id() == "supply");
  if (!isShown) co_return;
  RewardData = {change->GetLongDiff(), co_await LoadCounterIcon(change->Counter.Id(), IconSizeType::Large)};
  if (RewardData.Amount > 0) Card.TryShowBet();  // the player's bet has multiplied what they have won
}

// The player has nothing to decide on this kind of card. It closes by a touch, or when the time is up.
void AutoChanceCardView::BindViewModel() {
  AddView<ChanceCard3DView>(ViewModel().Card, Deck().Card(0));
  FollowDescription();

  // Once the card has been shown, a touch (TapTrigger) plays the clip that hides it. At the end of this clip, the
  // player returns to the board.
  Listen(UI().FinishShowAnimationCallbackEvent, [this] { ViewModel().AwaitTap(); });
  Listen(ViewModel().TapTrigger, [this] {
    Countdown().Stop();
    Forget(Instance().Play(Instance().HideAnimationGroup));
  });
  Listen(UI().FinishHideAnimationCallbackEvent, [this] { ViewModel().Exit(); });

  // Activate has started the countdown. At its end, the player returns to the board at once.
  Listen(Countdown().Complete, [this] { ViewModel().Exit(); });
}

void AutoChanceCardView::Activate() {
  ChanceCardView::Activate();
  const ChanceCardPrize& prize = ViewModel().RewardData;
  UI().ShowReward(prize.Icon, prize.Amount);
  Deck().IsNegative = prize.Amount <= 0;         // decides which effect the card shows when it is turned over
  Deck().VfxRoot->SetActive(prize.Amount != 0);  // there is only an effect if something was won or lost
  Countdown().Play();                            // at its end, the card closes by itself
  Forget(Instance().Play(Instance().ShowAnimationGroup));
}

}  // namespace Zendrik::Game
