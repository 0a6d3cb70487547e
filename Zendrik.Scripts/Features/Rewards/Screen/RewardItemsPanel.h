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

  // Completes when the first reward begins to appear. Without rewards, the panel is hidden. Works only once.
  Awaiter<> CreateRewardsViews(const StashItems& stash);
  void SkipShowAnimation() { _items.SkipShowAnimation(); }
  // When all rewards have appeared, lets them disappear one by one, and calls `onHide`. Works only once.
  Awaiter<> HideRewardViews(Completion onHide = {});
  // Call this if the screen closes without HideRewardViews.
  void Stop() { _items.Stop(); }

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemViews() const { return _items.Views(); }

 private:
  RewardItemChain _items;
  bool _isHiding = false;
};

}  // namespace Zendrik::Game
