#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"

namespace Zendrik::Game {

Awaiter<> RewardItemsPanelModelViewModel::CreateRewardsViews(const StashItems& stash) {
  if (_items.IsFilled()) return Framework::ToAsync();
  if (stash.empty()) {
    HideInstantly();
  } else {
    ShowInstantly();
  }
  return _items.ShowRewards(stash);  // IsFilled returns true from now on, even if there are no rewards
}

Awaiter<> RewardItemsPanelModelViewModel::HideRewardViews(Completion onHide) {
  if (_isHiding) co_return;  // a panel is used only once, so it also disappears only once
  _isHiding = true;

  const bool hasRewards = !RewardItemViews().empty();
  if (hasRewards) {
    co_await _items.WaitUntilShown();
    co_await _items.HideOneByOne();
  }
  if (onHide) onHide();
}

}  // namespace Zendrik::Game
