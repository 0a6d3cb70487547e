#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemChain.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"

namespace Zendrik::Game {

std::unique_ptr<IRewardItemView> RewardItemChain::CreateRewardView(const ItemStashReward& item,
                                                                   RewardParentType parent) const {
  const auto rowOr = [&](RewardParentType ofItsKind) -> ViewParent {
    const RewardParentType row = parent == RewardParentType::None ? ofItsKind : parent;
    if (row == RewardParentType::Uniq) return _rows.UniqueRewardContent;
    return row == RewardParentType::Counter ? _rows.CounterRewardContent : _rows.CardsRewardContent;
  };
  std::unique_ptr<IRewardItemView> view;
  if (item.ViewType == RewardViewType::Event) {
    const auto* const look = dynamic_cast<const EventViewDescription*>(item.ViewDescription.Get());
    view = std::make_unique<EventRewardItemCounterViewModel>(rowOr(RewardParentType::Uniq), look, _audioManager);
  } else if (item.ViewType == RewardViewType::Pack) {
    view = std::make_unique<UniversalPackRewardItemCounterViewModel>(rowOr(RewardParentType::Packs), _audioManager);
  } else {
    view = std::make_unique<UniversalUniqueRewardItemCounterViewModel>(rowOr(RewardParentType::Counter), _audioManager);
  }
  view->Setup(item.Icon, item.Value, item.CardsAmount, item.Rarity);
  return view;
}

Awaiter<> RewardItemChain::ShowRewards(const StashItems& stash) {
  _isShowComplete.emplace();
  const std::vector<RewardParentType> parents = SortingRewardStashUtility::GetParentForItems(stash);
  for (std::size_t i = 0; i < stash.size(); ++i) _views.push_back(CreateRewardView(stash[i], parents[i]));
  std::vector<Awaiter<bool>> loads;
  for (const auto& item : _views) loads.push_back(item->CreateInstanceIfRequiredAsync());
  co_await Framework::AllOf(std::move(loads));

  // A row without items would push the others aside.
  for (const auto* const row : {&_rows.UniqueRewardContent, &_rows.CounterRewardContent, &_rows.CardsRewardContent}) {
    if (const auto& place = row->Value()) place->Owner().SetActive(!place->Owner().Children().empty());
  }
  if (const auto& layout = _rows.RecalculateLayout.Value()) layout->Rebuild();
  co_await Engine::NextFrame();
  if (_views.empty()) co_return;

  for (const auto& item : _views) {
    _links.push_back(item->AppearAction.Listen(On<&RewardItemChain::ShowNextItem>(this)));
  }
  _areItemsComing = true;
  _views.front()->Show();
}

void RewardItemChain::ShowNextItem() {
  if (!_areItemsComing) return;
  if (_currentShowIndex + 1 == _views.size() || _currentShowIndex >= MAX_SHOW_ANIMATED_ITEMS) {
    return SkipShowAnimation();
  }
  _views[++_currentShowIndex]->Show();
}

void RewardItemChain::SkipShowAnimation() {
  if (!std::exchange(_areItemsComing, false)) return;
  while (_currentShowIndex + 1 < _views.size()) _views[++_currentShowIndex]->ShowInstantly();
  _isShowComplete->Complete();
}

Awaiter<> RewardItemChain::WaitUntilShown() {
  co_await _isShowComplete->GetAwaiter();
  co_await Engine::NextFrame();
  EndCounts();
}

void RewardItemChain::EndCounts() {
  for (const auto& item : _views) item->EndCount();
}

Awaiter<> RewardItemChain::HideRewardViews(ItemEvent next, ItemEvent end) {
  const Awaiter<> gone = _isHideComplete.emplace().GetAwaiter();
  for (const auto& item : _views) {
    _links.push_back(item == _views.front() ? (*item.*end).Listen(On<&RewardItemChain::AfterHideLastItem>(this))
                                            : (*item.*next).Listen(On<&RewardItemChain::HideNextItem>(this)));
  }
  _views.back()->HideAnimation();
  co_await gone;
  co_await Engine::NextFrame();
}

void RewardItemChain::HideNextItem() {
  if (_currentShowIndex > 0) _views[--_currentShowIndex]->HideAnimation();
}

void RewardItemChain::AfterHideLastItem() {
  _links.clear();
  _isHideComplete->Complete();
}

void RewardItemChain::SkipHideAnimation(std::size_t first) {
  if (!_isHideComplete || _isHideComplete->IsCompleted()) return;
  for (std::size_t i = first; i < _views.size(); ++i) _views[i]->HideInstantly();
  AfterHideLastItem();
}

void RewardItemChain::Stop() {
  _links.clear();
  EndCounts();
}

void RewardItemChain::RemoveItemViews() {
  _links.clear();
  _areItemsComing = false;
  _currentShowIndex = 0;
  _isShowComplete.reset();
  _isHideComplete.reset();
  for (const auto& item : std::exchange(_views, {})) item->Dispose();
}

}  // namespace Zendrik::Game
