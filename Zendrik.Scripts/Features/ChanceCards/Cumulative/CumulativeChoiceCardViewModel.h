#pragma once

#include <deque>
#include <optional>

#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CardsRaycaster.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// The card on which the player picks again and again. Each good pick adds a prize to a stash, which they may leave with
// at any time; a bad one loses it all.
namespace Zendrik::Game {

class EventRewardScreenViewModel;
class UniversalRewardScreenViewModel;

// One pick.
struct CumulativeCardChoiceViewCallback {
  std::optional<Shared::CounterValue> Prize;  // none for the pick that loses
  int CardIndex = 0;
  int StateIndex = 0;     // which pick it was, from 0
  bool Complete = false;  // it was the last, and went well
};

class CumulativeChoiceCardViewModel : public ChanceCardViewModel {
 public:
  static constexpr const char* REWARD_SCREEN_LOC_KEY = "recived_reward";

  CumulativeChoiceCardViewModel(const ChanceCardServices& game, Shared::CumulativeChoiceChanceCardData& card,
                                const CumulativeChoiceCardViewData& look, CardsRaycaster& raycaster,
                                UniversalRewardScreenViewModel& rewardScreen, EventRewardScreenViewModel& winScreen);

  // Raised once the cards have been filled.
  Trigger1<CumulativeCardChoiceViewCallback> SelectCardTrigger;
  // Whether the player may take the stash: it holds something, and it is their turn.
  Property<bool> CanLeave;

  Awaiter<> Warm() override { return LoadResultPacks(); }
  // For each card of the deck, in order.
  ChanceCard3DViewModel& CreateCard();

  // How many picks have gone well, also before a restart.
  int State() const { return _card.GetChoicesMadeAmount(); }
  // The first counter of each prize in the stash.
  std::vector<Shared::CounterValue> PeekRewards() const;

  // It is the player's turn.
  void NextStep();
  void ClearCards();
  // Pays the stash out, if the player may leave.
  bool TryLeave();
  // Shows what was paid, if anything was, and goes back to the board.
  Awaiter<> Finish(bool hasLeft);

 private:
  void EndTurn();
  std::int64_t MaxChoices() const;
  std::optional<Shared::CounterValue> FirstCounterOf(const Shared::Reward& reward) const;
  Awaiter<> OnMakeSelection(int index);
  Awaiter<> FillCards(const CumulativeCardChoiceViewCallback& pick);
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
  // No part of the player's state: the server doesn't hear of its draws.
  Shared::RandomData _fakeRandom;
  Shared::SharedAwardResult _awardResult;
};

}  // namespace Zendrik::Game
