#pragma once

#include <map>

#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardViewModel.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeWidgets.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ResourcesEmitter.h"

namespace Zendrik::Game {

// The deck's clips for the pick of one card.
struct CumulativeChoice3DCardAnimationGroup {
  std::string ChoiceClip, HideClip;

  using Self = CumulativeChoice3DCardAnimationGroup;
  static constexpr Members<&Self::ChoiceClip, &Self::HideClip> DeclareFields{};
};

struct CumulativeChoiceCardViewComponent : ChanceCardViewComponent {
  ChanceCardAnimationClipGroup ShowGroup;
  std::string Cards3DHideClosedClip, CardsUIHideClip, ShowDescriptionClip, HideDescriptionClip;
  std::vector<CumulativeChoice3DCardAnimationGroup> CardsAnimationsGroup;  // one for each card of the deck
  std::vector<Ref<ChanceProgressCardUIComponent>> Progress;                // as many as any card has picks
  Ref<CumulativeRewardsContainerUIComponent> RewardsContainer;
  Ref<CumulativeChoiceCardCloseButton> LeaveButton;
  float FinishDelay = 0;  // seconds for which a completed card stays
  int MaxParticles = 25;

  static void DeclareFields(Framework::Fields<CumulativeChoiceCardViewComponent> fields);
};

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

  Awaiter<> PlaySelectCardSequence(Pick pick);
  Awaiter<> PlayRewardAnimation(Shared::CounterValue prize, int cardIndex);
  Awaiter<> PopNewReward(Shared::CounterValue prize);
  Awaiter<> EmitResources(Shared::CounterValue prize, int cardIndex);
  Awaiter<> PlayFail();
  // Only the first call counts.
  Awaiter<> Finish(std::string deckClip, bool hasLeft);

  CumulativeRewardsContainerUIComponent& Strip() const { return *Instance().RewardsContainer; }
  ChanceProgressCardUIComponent& Mark(int pick) const;

  ResourcesEmitter& _particles;
  std::map<std::string, Ref<CumulativeRewardUIComponent>> _rewardsView;  // by counter
  std::string _lastHideClip;
  bool _isFinishing = false;
};

}  // namespace Zendrik::Game
