#pragma once

#include <deque>
#include <optional>

#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CardsRaycaster.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// A chance card on which the player picks one of several cards, again and again. Each good pick adds a prize. The
// player may stop at any time and keep the collected prizes, but a bad pick loses all of them.
namespace Zendrik::Game {

class EventRewardScreenViewModel;
class UniversalRewardScreenViewModel;

// What the player has found by picking a card.
struct CumulativeCardChoiceViewCallback {
  bool IsGood = false;
  std::optional<Shared::CounterValue> Prize;  // empty if the pick was bad, or its prize is no fixed amount
  int CardIndex = 0;
  int StateIndex = 0;     // how many picks came before this one
  bool Complete = false;  // true if this was the last pick, and all picks were good
};

class CumulativeChoiceCardViewModel : public ChanceCardViewModel {
 public:
  static constexpr const char* REWARD_SCREEN_LOC_KEY = "recived_reward";

  CumulativeChoiceCardViewModel(const ChanceCardServices& game, Shared::CumulativeChoiceChanceCardData& card,
                                const CumulativeChoiceCardViewData& look, CardsRaycaster& raycaster,
                                UniversalRewardScreenViewModel& rewardScreen, EventRewardScreenViewModel& winScreen);

  // Called after a pick, when all cards have the texts and pictures that they will show.
  Trigger1<CumulativeCardChoiceViewCallback> SelectCardTrigger;
  // True if the player has collected prizes, and no card is being turned over.
  Property<bool> CanLeave;

  Awaiter<> Warm() override { return LoadResultPacks(); }
  // Call this once for each card of the deck, in their order.
  ChanceCard3DViewModel& CreateCard();

  // Returns how many good picks the player has made, including those before a restart.
  int State() const { return _card.GetChoicesMadeAmount(); }
  // If a prize has several counters, only the first one is returned.
  std::vector<Shared::CounterValue> PeekRewards() const;

  // Lets the player pick a card or leave.
  void NextStep();
  // Hides the player's bet, before the cards are dealt again.
  void ClearCards();
  // Gives the player the collected prizes, if they may leave now.
  bool TryLeave();
  // Shows what the player has won, and returns to the board. `hasLeft` is true if the player has stopped before the
  // last pick.
  Awaiter<> Finish(bool hasLeft);

 private:
  void EndTurn();
  std::int64_t MaxChoices() const;
  std::optional<Shared::CounterValue> FirstCounterOf(const Shared::Reward& reward) const;
  Awaiter<> OnMakeSelection(int index);
  std::optional<CumulativeCardChoiceViewCallback> MakePick(int cardIndex);
  Awaiter<> FillCards(const CumulativeCardChoiceViewCallback& pick);
  void FillOtherCards(const ChanceCard3DViewModel& picked, bool wasGood, std::vector<Awaiter<>>& icons);
  Awaiter<> FillCardWithReward(ChanceCard3DViewModel& card, const std::optional<Shared::CounterValue>& prize);
  void FillNegativeCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts);
  std::optional<Shared::CounterValue> GenerateFakeReward();
  void GrabReward();
  Awaiter<> ShowAward(bool isWin);

  Shared::CumulativeChoiceChanceCardData& _card;
  const CumulativeChoiceCardViewData& _look;
  CardsRaycaster& _raycaster;
  UniversalRewardScreenViewModel& _rewardScreen;
  EventRewardScreenViewModel& _winScreen;
  std::deque<ChanceCard3DViewModel> _cards;
  // Chooses the prizes on the cards that the player didn't pick. Nobody gets these prizes, so their random numbers
  // aren't part of the player's state.
  Shared::RandomData _fakeRandom;
  Shared::SharedAwardResult _awardResult;
};

}  // namespace Zendrik::Game
