#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"

namespace Zendrik::Game {

// Shows the rewards in the list (`stash`), one after the other. If there are none, the panel is hidden.
Awaiter<> RewardItemsPanelModelViewModel::CreateRewardsViews(const StashItems& stash) {
  if (_items.IsFilled()) return Framework::ToAsync();  // this is a second call
  if (stash.empty()) {
    HideInstantly();
  } else {
    ShowInstantly();
  }
  return _items.ShowRewards(stash);  // also without rewards, so that IsFilled returns true from now on
}

// Waits until all rewards have appeared, and then lets them disappear one after the other.
Awaiter<> RewardItemsPanelModelViewModel::HideRewardViews(Completion onHide) {
  if (_isHiding) co_return;  // this is a second call
  _isHiding = true;
  if (!RewardItemViews().empty()) {
    co_await _items.WaitUntilShown();

    // The last reward disappears first. Each of the others waits until the one behind it is invisible. This wait ends a
    // little earlier: when the first reward is still disappearing.
    using enum RewardItemChain::HideMoment;
    co_await _items.HideRewardViews(/*startNext=*/IsInvisible, /*end=*/NextCanFollow);
  }
  if (onHide) onHide();
}

}  // namespace Zendrik::Game
