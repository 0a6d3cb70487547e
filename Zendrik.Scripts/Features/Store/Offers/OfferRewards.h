#pragma once

#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

// On a banner counters have their big icon, and packs, whose badge takes room, their small one.
enum class OfferRewardSize { Usual, Banner };

// The row of goods on the card or the screen of an offer. Its items go with it.
class OfferRewardItems {
 public:
  // In place of those before.
  void Show(const RewardUIDataList& rewards, const ViewParent& parent, OfferRewardSize size = OfferRewardSize::Usual);
  void Clear() { _items.clear(); }

 private:
  std::vector<std::unique_ptr<MultipleViewModelBase>> _items;
};

}  // namespace Zendrik::Game
