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

// What the model of a screen has for its prizes: three rows, and the layout in which those lie.
struct RewardRowsModel : ModelAsset {
  RectTransformReactivePropertyAsset UniqueRewardContent, CounterRewardContent, CardsRewardContent;
  ReferenceProperty<RecalculateLayoutMono> RecalculateLayout;

  using Self = RewardRowsModel;
  static constexpr Members<&Self::UniqueRewardContent, &Self::CounterRewardContent, &Self::CardsRewardContent,
                           &Self::RecalculateLayout>
      DeclareFields{};
};

// The items of a stash on a screen: they come one after the other, and go the other way round.
class RewardItemChain : public Engine::Service {
 public:
  // The items after the one at this index come all at once.
  static constexpr std::size_t MAX_SHOW_ANIMATED_ITEMS = 12;

  using ItemEvent = Framework::Event<> IRewardItemView::*;

  RewardItemChain(const RewardRowsModel& rows, AudioManager& audioManager) : _rows(rows), _audioManager(audioManager) {}

  const std::vector<std::unique_ptr<IRewardItemView>>& Views() const { return _views; }
  // From the call of ShowRewards until the items are removed.
  bool IsFilled() const { return _isShowComplete.has_value(); }

  // Over when the first item begins to come, or there is none.
  Awaiter<> ShowRewards(const StashItems& stash);
  // Shows at once the items that have not come yet.
  void SkipShowAnimation();
  // Until the last item has come, and out of its call. Nothing counts up any more then.
  Awaiter<> WaitUntilShown();
  // Each goes at the event "next" of the one after it. Over once the first has raised "end".
  Awaiter<> HideRewardViews(ItemEvent next, ItemEvent end);
  // Takes away at once what has not gone yet, from that item on.
  void SkipHideAnimation(std::size_t first);
  // The items stay as they are, with their whole counts.
  void Stop();
  void RemoveItemViews();

 private:
  std::unique_ptr<IRewardItemView> CreateRewardView(const ItemStashReward& item, RewardParentType parent) const;
  void ShowNextItem();
  void HideNextItem();
  void AfterHideLastItem();
  void EndCounts();

  const RewardRowsModel& _rows;
  AudioManager& _audioManager;
  std::vector<std::unique_ptr<IRewardItemView>> _views;
  std::size_t _currentShowIndex = 0;
  // Each is there from the beginning of its chain.
  std::optional<Framework::Deferred<>> _isShowComplete, _isHideComplete;
  bool _areItemsComing = false;
  std::vector<Subscription> _links;
};

}  // namespace Zendrik::Game
