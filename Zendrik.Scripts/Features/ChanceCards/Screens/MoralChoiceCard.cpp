#include "Zendrik.Scripts/Features/ChanceCards/Screens/MoralChoiceCard.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<MoralChoiceCardViewComponent> classes;

// These counters allow the player a raid or a heist, which then begins by itself. So they aren't shown as a prize.
bool AllowsRaidOrHeist(std::string_view counterId) {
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

// Called before the screen is shown.
Awaiter<> MoralChoiceViewModel::Warm() {
  co_await LoadResultPacks();
  co_await PrepareDealtCard(FirstCard, _look.Card);
}

std::int64_t MoralChoiceViewModel::GetNoChoiceCompensation() const {
  const auto* const reward = Shared::TryGet<Shared::CounterReward>(*_options[No].Reward);
  return reward ? Shared::AmountToShow(*reward->Amount, _game.User) : 0;
}

Shared::SharedAwardResult MoralChoiceViewModel::Answer(std::size_t option) const {
  const Shared::SharedAwardResult selected = _game.Make(_options[option].SelectAction);
  if (!selected) return nullptr;  // the rules don't allow the answer
  return TryGrabReward();
}

void MoralChoiceViewModel::NoChoice() {
  const Shared::SharedAwardResult award = Answer(No);
  if (award) CloseRequestTrigger.Call();
}

// To answer yes is a risk: it can bring a prize, a loss or a fight. Only the award tells which of them has come.
void MoralChoiceViewModel::YesChoice() {
  const Shared::SharedAwardResult award = Answer(Yes);
  if (!award) return;  // the rules don't allow the answer, for example because the player has answered already
  _outcome = award;
  _selectedChoice = Classify(*award);
  ChoiceSelectedTrigger.Call();
}

// Finds out from the award what has happened after the player answered yes. The card has a text for each case.
MoralChoiceViewModel::SelectedChoice MoralChoiceViewModel::Classify(const Shared::IAwardResult& award) {
  using namespace Shared;
  const auto* const change = TryGet<CounterReward::Result>(award);
  // If nothing has happened, the card shows the text of a fight too, because it has no other text. But a part of a
  // prize may be nothing, such as a pack of cards while no album is open.
  const bool isFight = Exists<NpcCombatReward::Result>(award);
  const bool isNothing = !change && Exists<EmptyReward::Result>(award);
  if (isFight || isNothing) return SelectedChoice::FailedCardCombat;

  const bool isEnergyOrSupply = change && (change->Counter.Id() == "energy" || change->Counter.Id() == "supply");
  const bool isLoss = isEnergyOrSupply && change->GetLongDiff() <= 0;  // 0 if the player had nothing to lose
  return isLoss ? SelectedChoice::FailedCardMinusCounters : SelectedChoice::Positive;
}

const ChanceCardViewData& MoralChoiceViewModel::OutcomeTexts() const {
  if (IsOutcomeGood()) return _look.PositiveCard;
  const bool isFight = _selectedChoice == SelectedChoice::FailedCardCombat;
  return isFight ? _look.FailedCardCombat : _look.FailedCardMinusCounters;
}

// The second card is about to turn its face to the player. It shows what has happened after they answered yes.
Awaiter<> MoralChoiceViewModel::ShowOutcome() {
  SecondCard.SetText(Translate(OutcomeTexts().TitleKey));
  SecondCard.SetResult(ResultPack(IsOutcomeGood()));  // the picture for a good or a bad outcome
  Description.SetValue(OutcomeTexts().DescriptionKey);

  const bool isFight = _selectedChoice == SelectedChoice::FailedCardCombat;
  if (isFight) co_return;  // the board shows the fight, and what it brings

  // Most counters are prizes, such as energy, with an amount to show. But some only allow the player a raid or a heist.
  const auto* const change = _outcome ? Shared::TryGet<Shared::CounterReward::Result>(*_outcome) : nullptr;
  if (!change || AllowsRaidOrHeist(change->Counter.Id())) co_return;
  if (change->GetLongDiff() > 0) SecondCard.TryShowBet();  // the player's bet has multiplied what they have won
  Prize.SetValue({change->GetLongDiff(), co_await LoadCounterIcon(change->Counter.Id())});
}

// This screen asks the player a question. If they answer yes, a second card shows what has happened.
void MoralChoiceView::BindViewModel() {
  AddView<ChanceCard3DView>(ViewModel().FirstCard, Deck().Card(0));
  AddView<ChanceCard3DView>(ViewModel().SecondCard, Deck().Card(1));
  FollowDescription();
  Follow(ViewModel().Prize, [this](const ChanceCardPrize& prize) { UI().ShowReward(prize.Icon, prize.Amount); });
  Instance().NoButtonCounterText->SetText(fmt::format("+{0}", ViewModel().GetNoChoiceCompensation()));

  OnClick(Instance().YesButton, [this] { ViewModel().YesChoice(); });
  OnClick(Instance().NoButton, [this] { ViewModel().NoChoice(); });

  // Reveal turns the second card over. During this animation, ChangeDataEvent is raised, and the card gets its texts
  // before the player can see them.
  Listen(ViewModel().ChoiceSelectedTrigger, [this] { StartTask(Reveal()); });
  Listen(UI().ChangeDataEvent, [this] { Forget(ViewModel().ShowOutcome()); });
  Listen(Deck().PlayRevealSoundEvent, [this] { ViewModel().PlayRevealSound(ViewModel().IsOutcomeGood()); });

  // After a no, the screen closes at once (CloseRequestTrigger). After a yes, it closes by a touch or when the time is
  // up. Reveal only lets these two begin when it has shown the second card.
  const auto close = [this] { StartTask(Close()); };
  Listen(ViewModel().CloseRequestTrigger, close);
  Listen(ViewModel().TapTrigger, close);
  Listen(Countdown().Complete, close);
}

void MoralChoiceView::Activate() {
  ChanceCardView::Activate();
  Forget(Instance().Play({SHOW_3D_ANIMATION, SHOW_UI_ANIMATION}));
}

// Turns over the second card, which shows what has happened after the player answered yes.
Awaiter<> MoralChoiceView::Reveal() {
  Deck().IsNegative = !ViewModel().IsOutcomeGood();  // decides which effect the second card shows
  co_await Instance().Play({SELECTED_ANIMATION_3D_NAME, SELECTED_ANIMATION_UI_NAME});
  LetCardClose();  // by a touch, or when the time is up
}

// A touch and the end of the countdown may both call this.
Awaiter<> MoralChoiceView::Close() {
  if (_isClosing) co_return;
  _isClosing = true;
  Countdown().Stop();

  // A bad card disappears together with its scene, without an animation. IsOutcomeGood is also true if the player has
  // answered no.
  if (ViewModel().IsOutcomeGood()) Forget(Deck().Play(HIDE_3D_ANIMATION));
  co_await UI().Play(HIDE_UI_ANIMATION);
  ViewModel().Exit();
}

}  // namespace Zendrik::Game
