#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"

namespace Zendrik::Game {

// Shows the rewards in the list (`stash`), one after the other. If there are none, the panel is hidden. A second call
// does nothing.
Awaiter<> RewardItemsPanelModelViewModel::CreateRewardsViews(const StashItems& stash) {
  if (_items.IsFilled()) return Framework::ToAsync();
  if (stash.empty()) {
    HideInstantly();
  } else {
    ShowInstantly();
  }
  return _items.ShowRewards(stash);  // IsFilled returns true from now on, even if there are no rewards
}

// Waits until all rewards have appeared, then lets them disappear one after the other, and calls `onHide`. A second
// call does nothing.
Awaiter<> RewardItemsPanelModelViewModel::HideRewardViews(Completion onHide) {
  if (_isHiding) co_return;
  _isHiding = true;

  const bool hasRewards = !RewardItemViews().empty();
  if (hasRewards) {
    co_await _items.WaitUntilShown();
    co_await _items.HideOneByOne();
  }
  if (onHide) onHide();
}

}  // namespace Zendrik::Game
