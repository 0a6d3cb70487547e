#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardViewModel.h"

#include <fmt/format.h>

#include "Engine/Geometry/Random.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"

namespace Zendrik::Game {
namespace {

const Shared::CumulativeChoiceChanceCardGrabAwardResult* PicksIn(const Shared::SharedAwardResult& award) {
  const auto* const grab = award ? Shared::TryGet<Shared::GrabChanceCardReward::Result>(*award) : nullptr;
  if (!grab) return nullptr;
  return &dynamic_cast<const Shared::CumulativeChoiceChanceCardGrabAwardResult&>(*grab->ChanceCardGrabAwardResult);
}

const ChanceCardViewData& RandomOf(const std::vector<ChanceCardViewData>& texts) {
  const int count = static_cast<int>(texts.size());
  return texts[static_cast<std::size_t>(Engine::Random::Range(0, count))];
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

  // The seed in the player's state is always the same. Without another random number, the cards that the player doesn't
  // pick would show the same prizes each time.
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
  if (!counter || counter->Amount->IsDrawn()) return std::nullopt;
  return Shared::CounterValue{counter->Counter, counter->Amount->GetLong(_game.User)};
}

std::vector<Shared::CounterValue> CumulativeChoiceCardViewModel::PeekRewards() const {
  std::vector<Shared::CounterValue> prizes;
  for (const Shared::RewardPointer& reward : _card.PeekRewards()) {  // what the player has picked so far
    const std::optional<Shared::CounterValue> prize = FirstCounterOf(*reward);
    if (prize) prizes.push_back(*prize);
  }
  return prizes;
}

// From now on, the player can pick one of the cards on the screen, or leave with the prizes of the good picks.
void CumulativeChoiceCardViewModel::NextStep() {
  const int goodPicks = State();

  // After the last pick, the player usually gets all prizes at once. But if the game was closed before that, they can
  // now only leave with them.
  const bool canPick = goodPicks < MaxChoices();
  if (canPick) _raycaster.Enable();  // lets the player pick a card by touching it
  CanLeave.SetValue(goodPicks > 0);
}

// Until NextStep is called, the player can neither pick a card nor leave.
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

// After this, the chance card is over: the player can't pick again.
void CumulativeChoiceCardViewModel::GrabReward() {
  _awardResult = TryGrabReward();
}

Awaiter<> CumulativeChoiceCardViewModel::OnMakeSelection(int index) {
  EndTurn();  // until the view has shown this pick, the player can't pick again
  const std::optional<CumulativeCardChoiceViewCallback> pick = MakePick(index);
  if (!pick) {
    // The rules don't allow another pick, but the player may still leave with the prizes.
    const int goodPicks = State();
    CanLeave.SetValue(goodPicks > 0);
    co_return;
  }

  // After the last pick or a bad one, the chance card is over. GrabReward already gives the player the collected
  // prizes, which are shown later. After a bad pick, there are none.
  const bool isOver = pick->Complete || !pick->IsGood;
  if (isOver) GrabReward();

  co_await FillCards(*pick);
  PlayRevealSound(/*isPositive=*/pick->IsGood);
  SelectCardTrigger.Call(*pick);  // the view turns the picked card over
}

// The rules decide whether the pick is good. It makes no difference which card the player has picked.
std::optional<CumulativeCardChoiceViewCallback> CumulativeChoiceCardViewModel::MakePick(int cardIndex) {
  using Selection = Shared::CumulativeChoiceCardMakeSelectionReward;
  const int goodPicksBefore = State();
  const Shared::SharedAwardResult made = _game.Make(_card.Description.ChoiceAction);
  const auto* const result = made ? Shared::TryGet<Selection::Result>(*made) : nullptr;
  if (!result) return std::nullopt;  // the rules don't allow another pick

  CumulativeCardChoiceViewCallback pick{.Prize = {}, .CardIndex = cardIndex, .StateIndex = goodPicksBefore};
  const auto* const success = dynamic_cast<const Selection::SuccessResult*>(result);
  if (!success) return pick;  // a bad pick has no prize

  pick.IsGood = true;
  pick.Prize = FirstCounterOf(*success->Reward);
  const int goodPicksNow = State();  // this pick is counted too
  pick.Complete = goodPicksNow == MaxChoices();
  return pick;
}

// The player has picked one of several cards. Puts the result on this card, and on each of the others something that
// the player might have found there.
Awaiter<> CumulativeChoiceCardViewModel::FillCards(const CumulativeCardChoiceViewCallback& pick) {
  ChanceCard3DViewModel& picked = _cards[static_cast<std::size_t>(pick.CardIndex)];
  const ChanceCardViewData& texts = RandomOf(pick.IsGood ? _look.PositiveCards : _look.NegativeCards);
  Description.SetValue(texts.DescriptionKey);

  std::vector<Awaiter<>> icons;  // the loads of the icons for the prizes
  if (pick.IsGood) {
    icons.push_back(FillCardWithReward(picked, pick.Prize));
  } else {
    FillNegativeCard(picked, texts);
  }
  FillOtherCards(picked, pick.IsGood, icons);
  return Framework::AllOf(std::move(icons));
}

// After a bad pick, all cards that the player didn't pick show a prize. After a good pick, every second one shows a
// prize, and the others something bad.
void CumulativeChoiceCardViewModel::FillOtherCards(const ChanceCard3DViewModel& picked, bool wasGood,
                                                   std::vector<Awaiter<>>& icons) {
  bool isGoodInTurn = Engine::Random::Range(0, 2) == 0;  // chance decides whether the first card has a prize
  for (ChanceCard3DViewModel& other : _cards) {
    if (&other == &picked) continue;
    const bool isGood = isGoodInTurn || !wasGood;
    if (isGood) {
      icons.push_back(FillCardWithReward(other, GenerateFakeReward()));
    } else {
      FillNegativeCard(other, RandomOf(_look.NegativeCards));
    }
    isGoodInTurn = !isGoodInTurn;
  }
}

Awaiter<> CumulativeChoiceCardViewModel::FillCardWithReward(ChanceCard3DViewModel& card,
                                                            const std::optional<Shared::CounterValue>& prize) {
  card.SetResult(ResultPack(/*isPositive=*/true));
  card.SetText("");
  if (!prize) return Framework::ToAsync();
  return card.SetCounterReward(prize->CounterId, prize->Value);
}

void CumulativeChoiceCardViewModel::FillNegativeCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts) {
  card.HideBet();
  card.SetResult(ResultPack(/*isPositive=*/false));
  card.SetText(Translate(texts.TitleKey));
}

// For a card that the player didn't pick.
std::optional<Shared::CounterValue> CumulativeChoiceCardViewModel::GenerateFakeReward() {
  const auto* const drawn = _fakeRandom.RandomElementAmountByWeight(_card.Description.FakeRewards, _game.User);
  return drawn ? FirstCounterOf(*drawn->Value) : std::nullopt;
}

// Shows the prizes that the player has got, and returns to the board. `hasLeft` is true if the player has stopped
// before the last pick, to keep the prizes of the earlier ones.
Awaiter<> CumulativeChoiceCardViewModel::Finish(bool hasLeft) {
  const auto* const picks = PicksIn(_awardResult);
  const bool hasPrizes = picks && picks->SelectionCount > 0;  // after a bad pick, there are none
  if (hasPrizes) {
    // There are three ways to end: to leave, to make a bad pick, or to make all picks. Chance has decided beforehand
    // whether there is a bad one. If there is none (IsWin), a player who hasn't left has made all picks.
    const bool hasMadeAllPicks = picks->IsWin && !hasLeft;
    co_await ShowAward(/*isWin=*/hasMadeAllPicks);  // after all picks, there is a special screen
  }
  Exit();
}

// A player who has made all picks (`isWin`) sees a special screen.
Awaiter<> CumulativeChoiceCardViewModel::ShowAward(bool isWin) {
  UniversalRewardScreenViewModel& screen = isWin ? _winScreen : _rewardScreen;
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();  // the prizes, in the form that screens show
  co_await stash->InitializeStash(*_awardResult, screen.IconSettings());
  if (isWin) {
    constexpr const char* eventWithBanner = "chance_card_complete_event";  // the screen shows the banner of this event
    co_await _winScreen.SetupAsync(eventWithBanner, stash, "card_choice_win_title");
  } else {
    // This screen never shows the description.
    screen.Setup({.Stash = stash, .TitleKey = REWARD_SCREEN_LOC_KEY, .DescriptionKey = REWARD_SCREEN_LOC_KEY});
  }
  screen.Show();
  co_await screen.WaitUntilHidden();
}

}  // namespace Zendrik::Game
