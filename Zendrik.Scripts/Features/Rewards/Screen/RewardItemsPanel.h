#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItems.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"
#include "Zendrik.Scripts/Interface/Components/RecalculateLayoutMono.h"

namespace Zendrik::Game {

enum class RewardParentType;

// The three rows in which items lie.
struct RewardRows {
  const RectTransformReactivePropertyAsset &Unique, &Counters, &Cards;
};
// An item that is set up, in its row. The look of an event has to outlive the call only.
std::unique_ptr<IRewardItemView> CreateRewardView(const ItemStashReward& item, RewardParentType parent, RewardRows rows,
                                                  AudioManager& audioManager);

// A row without items would push the others aside.
void HideEmptyRows(RewardRows rows);

struct RewardItemsPanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset CounterRewardContent, UniqueRewardContent, CardsRewardContent;
  ReferenceProperty<RecalculateLayoutMono> RecalculateLayout;

  using Self = RewardItemsPanelModel;
  static constexpr Members<&Self::IsActive, &Self::CounterRewardContent, &Self::UniqueRewardContent,
                           &Self::CardsRewardContent, &Self::RecalculateLayout>
      DeclareFields{};
};

// The items of a stash inside another screen, which has the template "RewardItemsPanel" in its view. They come one
// after the other, and go the other way round. A panel serves one showing.
class RewardItemsPanelModelViewModel : public ExistingViewModel<RewardItemsPanelModel> {
 public:
  RewardItemsPanelModelViewModel(UIBindingBrain& existing, AudioManager& audioManager)
      : ExistingViewModel(existing), _audioManager(audioManager) {}

  // Over when the first item begins to come. Without items the panel hides. A second call does nothing.
  Awaiter<> CreateRewardsViews(const StashItems& stash);
  void SkipShowAnimation();
  // Waits for the last item to have come. A call while they are going does nothing.
  Awaiter<> HideRewardViews(Completion onHide = {});

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemViews() const { return _rewardItemViews; }

 private:
  Awaiter<> ShowRewards();
  void ShowNextItem();
  void HideNextItem();
  void AfterHideLastItem();

  AudioManager& _audioManager;
  std::vector<std::unique_ptr<IRewardItemView>> _rewardItemViews;
  std::size_t _currentShowIndex = 0;
  std::optional<Framework::Deferred<>> _isShowComplete, _isHideComplete;
  bool _areItemsComing = false;
  std::vector<Subscription> _chains;
};

}  // namespace Zendrik::Game
