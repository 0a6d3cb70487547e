#pragma once

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemChain.h"

namespace Zendrik::Game {

struct RewardItemsPanelModel : RewardRowsModel {
  BooleanReactivePropertyAsset IsActive;

  static constexpr MembersAfter<RewardRowsModel, &RewardItemsPanelModel::IsActive> DeclareFields{};
};

// The items of a stash inside another screen, which has the template "RewardItemsPanel" in its view. A panel serves one
// showing.
class RewardItemsPanelModelViewModel : public ExistingViewModel<RewardItemsPanelModel> {
 public:
  RewardItemsPanelModelViewModel(UIBindingBrain& existing, AudioManager& audioManager)
      : ExistingViewModel(existing), _items(Model(), audioManager) {}

  // Over when the first item begins to come. Without items the panel hides. A second call does nothing.
  Awaiter<> CreateRewardsViews(const StashItems& stash);
  void SkipShowAnimation() { _items.SkipShowAnimation(); }
  // Waits for the last item to have come. A call while they are going does nothing.
  Awaiter<> HideRewardViews(Completion onHide = {});
  // For a screen that closes without that.
  void Stop() { _items.Stop(); }

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemViews() const { return _items.Views(); }

 private:
  RewardItemChain _items;
  bool _isHiding = false;
};

}  // namespace Zendrik::Game
