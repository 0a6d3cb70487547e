#pragma once

#include <map>

#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardViewModel.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeWidgets.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ResourcesEmitter.h"

namespace Zendrik::Game {

// ChoiceClip turns over a card that is picked, and HideClip puts the cards away afterwards.
struct CumulativeChoice3DCardAnimationGroup {
  std::string ChoiceClip, HideClip;

  using Self = CumulativeChoice3DCardAnimationGroup;
  static constexpr Members<&Self::ChoiceClip, &Self::HideClip> DeclareFields{};
};

struct CumulativeChoiceCardViewComponent : ChanceCardViewComponent {
  ChanceCardAnimationClipGroup ShowGroup;
  std::string Cards3DHideClosedClip, CardsUIHideClip, ShowDescriptionClip, HideDescriptionClip;
  std::vector<CumulativeChoice3DCardAnimationGroup> CardsAnimationsGroup;  // one for each card of the deck
  std::vector<Ref<ChanceProgressCardUIComponent>> Progress;                // a mark for each pick
  Ref<CumulativeRewardsContainerUIComponent> RewardsContainer;
  Ref<CumulativeChoiceCardCloseButton> LeaveButton;
  float FinishDelay = 0;  // how long the cards stay after the animations of the last good pick, in seconds
  int MaxParticles = 25;  // at most this many icons fly from a card to the collected prizes

  static void DeclareFields(Framework::Fields<CumulativeChoiceCardViewComponent> fields);
};

// The picked card is turned over, and its prize flies to the prizes that the player has collected.
class CumulativeChoiceCardView
    : public ChanceCardView<CumulativeChoiceCardViewModel, CumulativeChoiceCardViewComponent> {
 public:
  CumulativeChoiceCardView(CumulativeChoiceCardViewModel& viewModel, CumulativeChoiceCardViewComponent& instance,
                           ResourcesEmitter& particles)
      : ChanceCardView(viewModel, instance), _particles(particles) {}

 private:
  using Pick = CumulativeCardChoiceViewCallback;

  void BindViewModel() override;
  void Activate() override;
  Awaiter<> RestoreState();
  void ShowEarlierPicks() const;

  void EndDealing() const;
  Awaiter<> PlaySelectCardSequence(Pick pick);

  Awaiter<> EndWithAllPrizes(std::string hideClip);
  Awaiter<> DealAgain(std::string hideClip, int nextPick);
  Awaiter<> PlayRewardAnimation(Shared::CounterValue prize, int cardIndex);
  Awaiter<> PopNewReward(Shared::CounterValue prize);
  Awaiter<> EmitResources(Shared::CounterValue prize, int cardIndex);
  Awaiter<> PlayFail();
  Awaiter<> Finish(std::string deckClip, bool hasLeft);

  CumulativeRewardsContainerUIComponent& PrizeList() const { return *Instance().RewardsContainer; }
  // The screen has a row of marks, one for each pick that the player can make. The first pick has the number 0.
  ChanceProgressCardUIComponent& MarkOfPick(int pick) const;
  void MarkAsNext(int pick) const;
  void MarkAsGoodOrBad(const Pick& pick) const;

  ResourcesEmitter& _particles;
  // The places in the list of prizes that are in use, by the counter that they show, such as "energy".
  std::map<std::string, Ref<CumulativeRewardUIComponent>> _rewardsView;
  std::string _lastHideClip;  // the clip that puts the cards away after the pick that the player made last
  bool _isFinishing = false;
};

}  // namespace Zendrik::Game
