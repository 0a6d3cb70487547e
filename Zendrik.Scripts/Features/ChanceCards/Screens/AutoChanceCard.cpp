#include "Zendrik.Scripts/Features/ChanceCards/Screens/AutoChanceCard.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<AutoChanceCardViewComponent> classes;

}  // namespace

Awaiter<> AutoChanceCardViewModel::Warm() {
  co_await ShowDealtCard(Card, _look.Card);
  const Shared::SharedAwardResult award = TryGrabReward();
  if (!award) co_return;
  const auto* const change = Shared::TryGet<Shared::ICounterAwardResult>(
      *award, [](const auto& result) { return dynamic_cast<const Shared::ICounterAwardResult::ILong*>(&result); });
  if (!change || (change->Counter.Id() != "energy" && change->Counter.Id() != "supply")) co_return;
  RewardData = {change->GetLongDiff(), co_await LoadCounterIcon(change->Counter.Id(), IconSizeType::Large)};
  if (RewardData.Amount > 0) Card.TryShowBet();
}

void AutoChanceCardView::BindViewModel() {
  AddView<ChanceCard3DView>(ViewModel().Card, Deck().Card(0));
  FollowDescription();
  Listen(UI().FinishShowAnimationCallbackEvent, [this] { ViewModel().AwaitTap(); });
  Listen(ViewModel().TapTrigger, [this] {
    Countdown().Stop();
    Forget(Instance().Play(Instance().HideAnimationGroup));
  });
  Listen(UI().FinishHideAnimationCallbackEvent, [this] { ViewModel().Exit(); });
  Listen(Countdown().Complete, [this] { ViewModel().Exit(); });
}

void AutoChanceCardView::Activate() {
  ChanceCardView::Activate();
  const ChanceCardPrize& prize = ViewModel().RewardData;
  UI().ShowReward(prize.Icon, prize.Amount);
  Deck().IsNegative = prize.Amount <= 0;
  Deck().VfxRoot->SetActive(prize.Amount != 0);
  Countdown().Play();
  Forget(Instance().Play(Instance().ShowAnimationGroup));
}

}  // namespace Zendrik::Game
