#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Scopes/Service.h"
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItems.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"
#include "Zendrik.Scripts/Interface/Components/RecalculateLayoutMono.h"

namespace Zendrik::Game {

enum class RewardParentType;

struct RewardRowsModel : ModelAsset {
  RectTransformReactivePropertyAsset UniqueRewardContent, CounterRewardContent, CardsRewardContent;
  ReferenceProperty<RecalculateLayoutMono> RecalculateLayout;

  using Self = RewardRowsModel;
  static constexpr Members<&Self::UniqueRewardContent, &Self::CounterRewardContent, &Self::CardsRewardContent,
                           &Self::RecalculateLayout>
      DeclareFields{};
};

// Shows rewards on a screen. The items appear one after the other, and disappear in reverse order.
class RewardItemChain : public Engine::Service {
 public:
  // The items behind this index don't appear one after the other, but all at once.
  static constexpr std::size_t MAX_SHOW_ANIMATED_ITEMS = 12;

  RewardItemChain(const RewardRowsModel& rows, AudioManager& audioManager) : _rows(rows), _audioManager(audioManager) {}

  const std::vector<std::unique_ptr<IRewardItemView>>& Views() const { return _views; }
  // Returns true from the call of ShowRewards until the items are removed.
  bool IsFilled() const { return _isShowComplete.has_value(); }

  // Lets the items appear one after the other. Completes when the first one begins to appear, or if there is none.
  Awaiter<> ShowRewards(const StashItems& stash);
  // Shows the items that haven't appeared yet all together, without an animation.
  void SkipShowAnimation();
  // Completes one frame after the last item has appeared. All numbers have then stopped counting up.
  Awaiter<> WaitUntilShown();
  // Lets the items disappear one after the other, beginning with the last one. Completes when all other items are
  // invisible, and the first one is disappearing.
  Awaiter<> HideOneByOne();
  // Does the same as HideOneByOne, but faster: several items are disappearing at the same time. Completes when all
  // items are invisible.
  Awaiter<> HideQuickly();
  // Ends HideOneByOne or HideQuickly early: makes all items from this index on invisible at once.
  void SkipHideAnimation(std::size_t first);
  // From now on, no item begins to appear or to disappear. All items show their final numbers.
  void Stop();
  // Removes all items, so that ShowRewards can be called again.
  void RemoveItemViews();

 private:
  // An event that an item raises while it disappears. There are two: NextDisappearAction means that the next item can
  // begin to disappear, and HideCompletionAction means that this item is invisible now.
  using HideEvent = Framework::Event<> IRewardItemView::*;

  std::unique_ptr<IRewardItemView> CreateRewardView(const ItemStashReward& item, RewardParentType parent) const;
  ViewParent PlaceOf(RewardParentType row) const;
  void ArrangeRows() const;
  void ShowNextItem();
  Awaiter<> HideItems(HideEvent nextFollowsAt, HideEvent completesAt);
  void HideNextItem();
  void AfterHideLastItem();
  void EndCounts();

  const RewardRowsModel& _rows;
  AudioManager& _audioManager;
  std::vector<std::unique_ptr<IRewardItemView>> _views;
  std::size_t _currentShowIndex = 0;  // the index of the item that has begun last to appear or to disappear
  std::optional<Framework::Deferred<>> _isShowComplete, _isHideComplete;
  bool _areItemsComing = false;             // some items haven't appeared yet
  std::vector<Subscription> _itemHandlers;  // each lets the next item follow when an item raises its event
};

}  // namespace Zendrik::Game
