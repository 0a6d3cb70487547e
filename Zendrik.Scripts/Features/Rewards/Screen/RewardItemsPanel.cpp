#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"

namespace Zendrik::Game {

Awaiter<> RewardItemsPanelModelViewModel::CreateRewardsViews(const StashItems& stash) {
  if (_items.IsFilled()) return Framework::ToAsync();
  stash.empty() ? HideInstantly() : ShowInstantly();
  return _items.ShowRewards(stash);
}

Awaiter<> RewardItemsPanelModelViewModel::HideRewardViews(Completion onHide) {
  if (std::exchange(_isHiding, true)) co_return;
  if (!RewardItemViews().empty()) {
    co_await _items.WaitUntilShown();
    co_await _items.HideRewardViews(&IRewardItemView::HideCompletionAction, &IRewardItemView::NextDisappearAction);
  }
  if (onHide) onHide();
}

}  // namespace Zendrik::Game
