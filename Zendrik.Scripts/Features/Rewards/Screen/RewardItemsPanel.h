#pragma once

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemChain.h"

namespace Zendrik::Game {

struct RewardItemsPanelModel : RewardRowsModel {
  BooleanReactivePropertyAsset IsActive;

  static constexpr MembersAfter<RewardRowsModel, &RewardItemsPanelModel::IsActive> DeclareFields{};
};

// A panel that shows rewards inside another screen. The screen's view must contain the template "RewardItemsPanel". A
// panel can only be used once: create a new one each time that the screen is shown.
class RewardItemsPanelModelViewModel : public ExistingViewModel<RewardItemsPanelModel> {
 public:
  RewardItemsPanelModelViewModel(UIBindingBrain& existing, AudioManager& audioManager)
      : ExistingViewModel(existing), _items(Model(), audioManager) {}

  // Completes when the first reward begins to appear. If there are none, the panel is hidden. A second call does
  // nothing.
  Awaiter<> CreateRewardsViews(const StashItems& stash);
  void SkipShowAnimation() { _items.SkipShowAnimation(); }
  // Lets the rewards disappear one after the other, as soon as all have appeared. Then calls `onHide`. A second call
  // does nothing.
  Awaiter<> HideRewardViews(Completion onHide = {});
  // Call this if the screen closes without HideRewardViews.
  void Stop() { _items.Stop(); }

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemViews() const { return _items.Views(); }

 private:
  RewardItemChain _items;
  bool _isHiding = false;
};

}  // namespace Zendrik::Game
