#include "Zendrik.Scripts/Features/ChanceCards/Screens/MoralChoiceCard.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<MoralChoiceCardViewComponent> classes;

// They lead to a raid or a heist, and are no prize to count.
bool IsAvailabilityPoints(std::string_view counterId) {
  return counterId == "heist_availability_points" || counterId == "raid_availability_points";
}

}  // namespace

MoralChoiceViewModel::MoralChoiceViewModel(const ChanceCardServices& game, Shared::ChoiceChanceCardData& card,
                                           const MoralChoiceCardViewData& look)
    : ChanceCardViewModel(game, card),
      FirstCard(game.User, game.Bets),
      SecondCard(game.User, game.Bets),
      _options(card.Description.Options),
      _look(look) {
  if (_options.size() <= Yes) throw Framework::IndexError();
}

Awaiter<> MoralChoiceViewModel::Warm() {
  co_await LoadResultPacks();
  co_await ShowDealtCard(FirstCard, _look.Card);
}

std::int64_t MoralChoiceViewModel::GetNoChoiceCompensation() const {
  const auto* const reward = dynamic_cast<const Shared::CounterReward*>(_options[No].Reward.get());
  return reward ? reward->Amount->GetLong(_game.User) : 0;
}

Shared::SharedAwardResult MoralChoiceViewModel::Answer(std::size_t option) const {
  return _game.Make(_options[option].SelectAction) ? TryGrabReward() : nullptr;
}

void MoralChoiceViewModel::NoChoice() {
  if (Answer(No)) CloseRequestTrigger.Call();
}

void MoralChoiceViewModel::YesChoice() {
  const Shared::SharedAwardResult award = Answer(Yes);
  if (!award) return;
  _outcome = award;
  _selectedChoice = Classify(*award);
  ChoiceSelectedTrigger.Call();
}

MoralChoiceViewModel::SelectedChoice MoralChoiceViewModel::Classify(const Shared::IAwardResult& award) {
  using namespace Shared;
  if (Exists<EmptyReward::Result>(award) || Exists<NpcCombatReward::Result>(award)) {
    return SelectedChoice::FailedCardCombat;
  }
  const auto* const change = TryGet<CounterReward::Result>(award);
  const bool isLoss =
      change && (change->Counter.Id() == "energy" || change->Counter.Id() == "supply") && change->GetLongDiff() < 1;
  return isLoss ? SelectedChoice::FailedCardMinusCounters : SelectedChoice::Positive;
}

const ChanceCardViewData& MoralChoiceViewModel::OutcomeTexts() const {
  if (IsOutcomeGood()) return _look.PositiveCard;
  return _selectedChoice == SelectedChoice::FailedCardCombat ? _look.FailedCardCombat : _look.FailedCardMinusCounters;
}

Awaiter<> MoralChoiceViewModel::ShowOutcome() {
  SecondCard.SetText(Translate(OutcomeTexts().TitleKey));
  SecondCard.SetResult(ResultPack(IsOutcomeGood()));
  Description.SetValue(OutcomeTexts().DescriptionKey);

  // What a fight brings is shown on the board.
  if (!_outcome || _selectedChoice == SelectedChoice::FailedCardCombat) co_return;
  const auto* const change = Shared::TryGet<Shared::CounterReward::Result>(*_outcome);
  if (!change || IsAvailabilityPoints(change->Counter.Id())) co_return;
  if (change->GetLongDiff() > 0) SecondCard.TryShowBet();
  Prize.SetValue({change->GetLongDiff(), co_await LoadCounterIcon(change->Counter.Id())});
}

void MoralChoiceView::BindViewModel() {
  AddView<ChanceCard3DView>(ViewModel().FirstCard, Deck().Card(0));
  AddView<ChanceCard3DView>(ViewModel().SecondCard, Deck().Card(1));
  FollowDescription();
  Follow(ViewModel().Prize, [this](const ChanceCardPrize& prize) { UI().ShowReward(prize.Icon, prize.Amount); });
  Instance().NoButtonCounterText->SetText(fmt::format("+{0}", ViewModel().GetNoChoiceCompensation()));

  OnClick(Instance().YesButton, [this] { ViewModel().YesChoice(); });
  OnClick(Instance().NoButton, [this] { ViewModel().NoChoice(); });
  Listen(ViewModel().ChoiceSelectedTrigger, [this] { StartTask(Reveal()); });
  Listen(UI().ChangeDataEvent, [this] { Forget(ViewModel().ShowOutcome()); });
  Listen(Deck().PlayRevealSoundEvent, [this] { ViewModel().PlayRevealSound(ViewModel().IsOutcomeGood()); });

  const auto close = [this] { StartTask(Close()); };
  Listen(ViewModel().CloseRequestTrigger, close);
  Listen(ViewModel().TapTrigger, close);
  Listen(Countdown().Complete, close);
}

void MoralChoiceView::Activate() {
  ChanceCardView::Activate();
  Forget(Instance().Play({SHOW_3D_ANIMATION, SHOW_UI_ANIMATION}));
}

Awaiter<> MoralChoiceView::Reveal() {
  Deck().IsNegative = !ViewModel().IsOutcomeGood();
  co_await Instance().Play({SELECTED_ANIMATION_3D_NAME, SELECTED_ANIMATION_UI_NAME});
  ViewModel().AwaitTap();
  Forget(UI().Timer->Show());
  Countdown().Play();
}

Awaiter<> MoralChoiceView::Close() {
  if (std::exchange(_isClosing, true)) co_return;
  Countdown().Stop();
  if (ViewModel().IsOutcomeGood()) Forget(Deck().Play(HIDE_3D_ANIMATION));
  co_await UI().Play(HIDE_UI_ANIMATION);
  ViewModel().Exit();
}

}  // namespace Zendrik::Game
