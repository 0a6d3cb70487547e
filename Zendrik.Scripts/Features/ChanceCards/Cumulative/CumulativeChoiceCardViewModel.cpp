#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardViewModel.h"

#include <fmt/format.h>

#include "Engine/Geometry/Random.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"

namespace Zendrik::Game {
namespace {

const ChanceCardViewData& AnyOf(const std::vector<ChanceCardViewData>& texts) {
  return texts[static_cast<std::size_t>(Engine::Random::Range(0, static_cast<int>(texts.size())))];
}

}  // namespace

CumulativeChoiceCardViewModel::CumulativeChoiceCardViewModel(const ChanceCardServices& game,
                                                             Shared::CumulativeChoiceChanceCardData& card,
                                                             const CumulativeChoiceCardViewData& look,
                                                             CardsRaycaster& raycaster,
                                                             UniversalRewardScreenViewModel& rewardScreen,
                                                             EventRewardScreenViewModel& winScreen)
    : ChanceCardViewModel(game, card),
      _card(card),
      _look(look),
      _raycaster(raycaster),
      _rewardScreen(rewardScreen),
      _winScreen(winScreen),
      _fakeRandom(card.Description.FakeRandom) {
  if (look.PositiveCards.empty() || look.NegativeCards.empty()) {
    throw Framework::ArgumentError(fmt::format("Chance card '{}' lacks the texts of its picks", card.Description.Id()));
  }
  // The stream in the state never moves on, and would show the same cards each time.
  _fakeRandom.SetSeed(game.User.GetRandom(card.Description.FakeRandom).Seed() ^ Engine::Random::Range(0, 1 << 30));
}

ChanceCard3DViewModel& CumulativeChoiceCardViewModel::CreateCard() {
  const int index = static_cast<int>(_cards.size());
  ChanceCard3DViewModel& card = _cards.emplace_back(_game.User, _game.Bets);
  Listen(card.ClickedTrigger, [this, index] { StartTask(OnMakeSelection(index)); });
  return card;
}

std::int64_t CumulativeChoiceCardViewModel::MaxChoices() const {
  return _card.Description.MaxChoicesAmount->GetLong(_game.User);
}

std::optional<Shared::CounterValue> CumulativeChoiceCardViewModel::FirstCounterOf(const Shared::Reward& reward) const {
  const auto* const counter = Shared::TryGet<Shared::CounterReward>(reward);
  if (!counter) return std::nullopt;
  return Shared::CounterValue{counter->Counter, counter->Amount->GetLong(_game.User)};
}

std::vector<Shared::CounterValue> CumulativeChoiceCardViewModel::PeekRewards() const {
  std::vector<Shared::CounterValue> prizes;
  for (const Shared::RewardPointer& reward : _card.PeekRewards()) {
    if (const auto prize = FirstCounterOf(*reward)) prizes.push_back(*prize);
  }
  return prizes;
}

void CumulativeChoiceCardViewModel::NextStep() {
  // A restart may have come between the last pick and its payment; one more pick would lose it all.
  if (State() < MaxChoices()) _raycaster.Enable();
  CanLeave.SetValue(State() > 0);
}

void CumulativeChoiceCardViewModel::EndTurn() {
  _raycaster.Disable();
  CanLeave.SetValue(false);
}

void CumulativeChoiceCardViewModel::ClearCards() {
  for (ChanceCard3DViewModel& card : _cards) card.HideBet();
}

bool CumulativeChoiceCardViewModel::TryLeave() {
  if (!CanLeave.Value()) return false;
  EndTurn();
  GrabReward();
  return true;
}

void CumulativeChoiceCardViewModel::GrabReward() {
  _awardResult = TryGrabReward();
}

Awaiter<> CumulativeChoiceCardViewModel::OnMakeSelection(int index) {
  using Selection = Shared::CumulativeChoiceCardMakeSelectionReward;
  EndTurn();
  CumulativeCardChoiceViewCallback pick{.Prize = {}, .CardIndex = index, .StateIndex = State()};
  const Shared::SharedAwardResult made = _game.Make(_card.Description.ChoiceAction);
  const auto* const result = made ? Shared::TryGet<Selection::Result>(*made) : nullptr;
  if (!result) {
    CanLeave.SetValue(State() > 0);
    co_return;
  }
  if (const auto* const success = dynamic_cast<const Selection::SuccessResult*>(result)) {
    pick.Prize = FirstCounterOf(*success->Reward);
    if (!pick.Prize) throw Framework::InvalidOperationError("Unsupported reward type");
    pick.Complete = State() == MaxChoices();
  }
  if (pick.Complete || !pick.Prize) GrabReward();

  co_await FillCards(pick);
  PlayRevealSound(pick.Prize.has_value());
  SelectCardTrigger.Call(pick);
}

// The others show what they might have been: by turns good and bad after a good pick, and all good after a bad one.
Awaiter<> CumulativeChoiceCardViewModel::FillCards(const CumulativeCardChoiceViewCallback& pick) {
  ChanceCard3DViewModel& picked = _cards[static_cast<std::size_t>(pick.CardIndex)];
  const ChanceCardViewData& texts = AnyOf(pick.Prize ? _look.PositiveCards : _look.NegativeCards);
  Description.SetValue(texts.DescriptionKey);
  std::vector<Awaiter<>> fills{FillCardWithReward(picked, pick.Prize)};
  if (!pick.Prize) FillNegativeCard(picked, texts);

  bool isGood = Engine::Random::Range(0, 2) == 0;
  for (ChanceCard3DViewModel& other : _cards) {
    if (&other == &picked) continue;
    if (isGood || !pick.Prize) {
      fills.push_back(FillCardWithReward(other, GenerateFakeReward()));
    } else {
      FillNegativeCard(other, AnyOf(_look.NegativeCards));
    }
    isGood = !isGood;
  }
  return Framework::AllOf(std::move(fills));
}

Awaiter<> CumulativeChoiceCardViewModel::FillCardWithReward(ChanceCard3DViewModel& card,
                                                            const std::optional<Shared::CounterValue>& prize) {
  if (!prize) return Framework::ToAsync();
  card.SetResult(ResultPack(true));
  return card.SetCounterReward(prize->CounterId, prize->Value);
}

void CumulativeChoiceCardViewModel::FillNegativeCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts) {
  card.HideBet();
  card.SetResult(ResultPack(false));
  card.SetText(Translate(texts.TitleKey));
}

std::optional<Shared::CounterValue> CumulativeChoiceCardViewModel::GenerateFakeReward() {
  const auto* const drawn = _fakeRandom.RandomElementAmountByWeight(_card.Description.FakeRewards, _game.User);
  return drawn ? FirstCounterOf(*drawn->Value) : std::nullopt;
}

Awaiter<> CumulativeChoiceCardViewModel::Finish(bool hasLeft) {
  const auto* const grab = _awardResult ? Shared::TryGet<Shared::GrabChanceCardReward::Result>(*_awardResult) : nullptr;
  if (grab) {
    const auto& stash =
        dynamic_cast<const Shared::CumulativeChoiceChanceCardGrabAwardResult&>(*grab->ChanceCardGrabAwardResult);
    if (stash.SelectionCount > 0) co_await ShowAward(stash.IsWin && !hasLeft);
  }
  Exit();
}

Awaiter<> CumulativeChoiceCardViewModel::ShowAward(bool isWin) {
  UniversalRewardScreenViewModel& screen = isWin ? _winScreen : _rewardScreen;
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(*_awardResult, screen.IconSettings());
  if (isWin) {
    co_await _winScreen.SetupAsync("chance_card_complete_event", stash, "card_choice_win_title");
  } else {
    screen.Setup({.Stash = stash, .TitleKey = REWARD_SCREEN_LOC_KEY, .DescriptionKey = REWARD_SCREEN_LOC_KEY});
  }
  screen.Show();
  co_await screen.WaitUntilHidden();
}

}  // namespace Zendrik::Game
