#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemChain.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"

namespace Zendrik::Game {
namespace {

RewardParentType UsualRowOf(RewardViewType kind) {
  if (kind == RewardViewType::Event) return RewardParentType::Uniq;
  if (kind == RewardViewType::Pack) return RewardParentType::Packs;
  return RewardParentType::Counter;
}

}  // namespace

ViewParent RewardItemChain::PlaceOf(RewardParentType row) const {
  if (row == RewardParentType::Uniq) return _rows.UniqueRewardContent;
  if (row == RewardParentType::Counter) return _rows.CounterRewardContent;
  return _rows.CardsRewardContent;
}

std::unique_ptr<IRewardItemView> RewardItemChain::CreateRewardView(const ItemStashReward& item,
                                                                   RewardParentType parent) const {
  const bool isInUsualRow = parent == RewardParentType::None;
  const ViewParent place = PlaceOf(isInUsualRow ? UsualRowOf(item.ViewType) : parent);

  std::unique_ptr<IRewardItemView> view;
  if (item.ViewType == RewardViewType::Event) {
    const auto* const look = dynamic_cast<const EventViewDescription*>(item.ViewDescription.Get());
    view = std::make_unique<EventRewardItemCounterViewModel>(place, look, _audioManager);
  } else if (item.ViewType == RewardViewType::Pack) {
    view = std::make_unique<UniversalPackRewardItemCounterViewModel>(place, _audioManager);
  } else {
    view = std::make_unique<UniversalUniqueRewardItemCounterViewModel>(place, _audioManager);
  }
  view->Setup(item.Icon, item.Value, item.CardsAmount, item.Rarity);
  return view;
}

Awaiter<> RewardItemChain::ShowRewards(const StashItems& stash) {
  _isShowComplete.emplace();  // WaitUntilShown waits for this, until all items have appeared

  // The items can't be seen yet.
  const std::vector<RewardParentType> parents = SortingRewardStashUtility::GetParentForItems(stash);  // their rows
  for (std::size_t i = 0; i < stash.size(); ++i) _views.push_back(CreateRewardView(stash[i], parents[i]));
  std::vector<Awaiter<bool>> loads;
  for (const auto& item : _views) loads.push_back(item->CreateInstanceIfRequiredAsync());
  co_await Framework::AllOf(std::move(loads));
  ArrangeRows();
  co_await Engine::NextFrame();
  if (_views.empty()) co_return;  // there is nothing to show: the caller hides itself, without WaitUntilShown

  for (const auto& item : _views) {
    _itemHandlers.push_back(item->AppearAction.Listen(On<&RewardItemChain::ShowNextItem>(this)));
  }
  _areItemsComing = true;
  _views.front()->Show();
}

// Rows without items are hidden, because they would take up space.
void RewardItemChain::ArrangeRows() const {
  for (const auto* const row : {&_rows.UniqueRewardContent, &_rows.CounterRewardContent, &_rows.CardsRewardContent}) {
    if (const auto& place = row->Value()) place->Owner().SetActive(!place->Owner().Children().empty());
  }
  if (const auto& layout = _rows.RecalculateLayout.Value()) layout->Rebuild();
}

void RewardItemChain::ShowNextItem() {
  if (!_areItemsComing) return;  // SkipShowAnimation has shown them all
  const bool isLast = _currentShowIndex + 1 == _views.size();
  const bool wouldTakeTooLong = _currentShowIndex >= MAX_SHOW_ANIMATED_ITEMS;
  if (isLast || wouldTakeTooLong) return SkipShowAnimation();  // shows the rest at once, if there is any
  ++_currentShowIndex;
  _views[_currentShowIndex]->Show();
}

void RewardItemChain::SkipShowAnimation() {
  if (!_areItemsComing) return;  // all have appeared
  _areItemsComing = false;

  // _currentShowIndex is the index of the last item that has begun to appear.
  while (_currentShowIndex + 1 < _views.size()) {
    ++_currentShowIndex;
    _views[_currentShowIndex]->ShowInstantly();
  }
  _isShowComplete->Complete();
}

Awaiter<> RewardItemChain::WaitUntilShown() {
  co_await _isShowComplete->GetAwaiter();
  co_await Engine::NextFrame();  // the event of the last item must be over before the items can disappear
  EndCounts();
}

void RewardItemChain::EndCounts() {
  for (const auto& item : _views) item->EndCount();
}

Awaiter<> RewardItemChain::HideOneByOne() {
  return HideItems(/*nextFollowsAt=*/&IRewardItemView::HideCompletionAction,
                   /*completesAt=*/&IRewardItemView::NextDisappearAction);
}

Awaiter<> RewardItemChain::HideQuickly() {
  return HideItems(/*nextFollowsAt=*/&IRewardItemView::NextDisappearAction,
                   /*completesAt=*/&IRewardItemView::HideCompletionAction);
}

// Lets the items disappear one after the other, beginning at the back of the list. Each item raises two events:
// NextDisappearAction while it is disappearing, and HideCompletionAction when it is invisible. `nextFollowsAt` is the
// one at which the next item begins, and `completesAt` the one of the last item at which this function completes.
Awaiter<> RewardItemChain::HideItems(HideEvent nextFollowsAt, HideEvent completesAt) {
  // The item at the front disappears last. AfterHideLastItem then completes `hidden`.
  const Awaiter<> hidden = _isHideComplete.emplace().GetAwaiter();
  Framework::Event<>& lastItemHides = _views.front().get()->*completesAt;
  _itemHandlers.push_back(lastItemHides.Listen(On<&RewardItemChain::AfterHideLastItem>(this)));

  for (std::size_t i = 1; i < _views.size(); ++i) {  // no item follows the one at the front (0)
    Framework::Event<>& nextCanFollow = _views[i].get()->*nextFollowsAt;
    _itemHandlers.push_back(nextCanFollow.Listen(On<&RewardItemChain::HideNextItem>(this)));
  }

  _views.back()->HideAnimation();
  co_await hidden;
  co_await Engine::NextFrame();  // the event of the front item must be over before the items can be removed
}

// The items disappear from the last one to the first, and _currentShowIndex is the index of the one that began last.
void RewardItemChain::HideNextItem() {
  if (_currentShowIndex == 0) return;  // none is left
  --_currentShowIndex;
  _views[_currentShowIndex]->HideAnimation();
}

// All items have disappeared, or the last one is about to. HideItems can complete now.
void RewardItemChain::AfterHideLastItem() {
  _itemHandlers.clear();
  _isHideComplete->Complete();
}

void RewardItemChain::SkipHideAnimation(std::size_t first) {
  const bool areItemsHiding = _isHideComplete && !_isHideComplete->IsCompleted();
  if (!areItemsHiding) return;
  for (std::size_t i = first; i < _views.size(); ++i) _views[i]->HideInstantly();
  AfterHideLastItem();
}

void RewardItemChain::Stop() {
  _itemHandlers.clear();
  EndCounts();
}

void RewardItemChain::RemoveItemViews() {
  _itemHandlers.clear();  // no item lets the next one follow any more
  _areItemsComing = false;
  _currentShowIndex = 0;

  // Despite their names, these aren't flags: functions wait for them until all items have appeared or disappeared. They
  // only exist while there are items, and IsFilled looks at the first one.
  _isShowComplete.reset();
  _isHideComplete.reset();
  for (const auto& item : std::exchange(_views, {})) item->Dispose();
}

}  // namespace Zendrik::Game
