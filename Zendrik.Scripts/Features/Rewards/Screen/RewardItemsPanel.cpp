#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/BaseUniversalRewardScreen.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"

namespace Zendrik::Game {

namespace {

using ItemsPanel = RewardItemsPanelModelViewModel;

}  // namespace

std::unique_ptr<IRewardItemView> CreateRewardView(const ItemStashReward& item, RewardParentType parent, RewardRows rows,
                                                  AudioManager& audioManager) {
  const auto rowOr = [&](RewardParentType ofItsKind) -> ViewParent {
    const RewardParentType row = parent == RewardParentType::None ? ofItsKind : parent;
    if (row == RewardParentType::Uniq) return rows.Unique;
    return row == RewardParentType::Counter ? rows.Counters : rows.Cards;
  };
  std::unique_ptr<IRewardItemView> view;
  if (item.ViewType == RewardViewType::Event) {
    const auto* const look = dynamic_cast<const EventViewDescription*>(item.ViewDescription.Get());
    view = std::make_unique<EventRewardItemCounterViewModel>(rowOr(RewardParentType::Uniq), look, audioManager);
  } else if (item.ViewType == RewardViewType::Pack) {
    view = std::make_unique<UniversalPackRewardItemCounterViewModel>(rowOr(RewardParentType::Packs), audioManager);
  } else {
    view = std::make_unique<UniversalUniqueRewardItemCounterViewModel>(rowOr(RewardParentType::Counter), audioManager);
  }
  view->Setup(item.Icon, item.Value, item.CardsAmount, item.Rarity);
  return view;
}

void HideEmptyRows(RewardRows rows) {
  for (const auto* const row : {&rows.Unique, &rows.Counters, &rows.Cards}) {
    if (const auto& place = row->Value()) place->Owner().SetActive(!place->Owner().Children().empty());
  }
}

Awaiter<> ItemsPanel::CreateRewardsViews(const StashItems& stash) {
  if (_isShowComplete) return Framework::ToAsync();
  _isShowComplete.emplace();
  const RewardRows rows{Model().UniqueRewardContent, Model().CounterRewardContent, Model().CardsRewardContent};
  const std::vector<RewardParentType> parents = SortingRewardStashUtility::GetParentForItems(stash);
  for (std::size_t i = 0; i < stash.size(); ++i) {
    _rewardItemViews.push_back(CreateRewardView(stash[i], parents[i], rows, _audioManager));
  }
  return ShowRewards();
}

Awaiter<> ItemsPanel::ShowRewards() {
  if (_rewardItemViews.empty()) {
    HideInstantly();
    co_return _isShowComplete->Complete();
  }
  ShowInstantly();
  std::vector<Awaiter<bool>> loads;
  for (const auto& item : _rewardItemViews) loads.push_back(item->CreateInstanceIfRequiredAsync());
  co_await Framework::AllOf(std::move(loads));
  HideEmptyRows({Model().UniqueRewardContent, Model().CounterRewardContent, Model().CardsRewardContent});
  if (const auto& layout = Model().RecalculateLayout.Value()) layout->Rebuild();
  co_await Engine::NextFrame();

  for (const auto& item : _rewardItemViews)
    _chains.push_back(item->AppearAction.Listen(On<&ItemsPanel::ShowNextItem>(this)));
  _areItemsComing = true;
  _rewardItemViews.front()->Show();
}

void ItemsPanel::ShowNextItem() {
  if (!_areItemsComing) return;
  if (_currentShowIndex + 1 == _rewardItemViews.size() ||
      _currentShowIndex >= BaseUniversalRewardScreenViewModel::MAX_SHOW_ANIMATED_ITEMS) {
    return SkipShowAnimation();
  }
  _rewardItemViews[++_currentShowIndex]->Show();
}

void ItemsPanel::SkipShowAnimation() {
  if (!std::exchange(_areItemsComing, false)) return;
  while (_currentShowIndex + 1 < _rewardItemViews.size()) _rewardItemViews[++_currentShowIndex]->ShowInstantly();
  _isShowComplete->Complete();
}

Awaiter<> ItemsPanel::HideRewardViews(Completion onHide) {
  if (_isHideComplete) co_return;
  const Awaiter<> gone = _isHideComplete.emplace().GetAwaiter();
  if (!_rewardItemViews.empty()) {
    co_await _isShowComplete->GetAwaiter();
    // Out of the call of the last item's clip.
    co_await Engine::NextFrame();
    for (const auto& item : _rewardItemViews) {
      _chains.push_back(item == _rewardItemViews.front()
                            ? item->NextDisappearAction.Listen(On<&ItemsPanel::AfterHideLastItem>(this))
                            : item->HideCompletionAction.Listen(On<&ItemsPanel::HideNextItem>(this)));
    }
    _rewardItemViews.back()->HideAnimation();
    co_await gone;
    co_await Engine::NextFrame();
  }
  if (onHide) onHide();
}

void ItemsPanel::HideNextItem() {
  if (_currentShowIndex > 0) _rewardItemViews[--_currentShowIndex]->HideAnimation();
}

void ItemsPanel::AfterHideLastItem() {
  _chains.clear();
  _isHideComplete->Complete();
}

}  // namespace Zendrik::Game
