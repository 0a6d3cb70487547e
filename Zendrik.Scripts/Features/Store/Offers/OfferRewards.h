#pragma once

#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

// Which icons OfferRewardItems uses. On a banner of the store, energy and supplies have a larger icon than usual. A
// pack of cards has a smaller one, because there must be room for the number of its cards.
enum class OfferRewardSize { Usual, Banner };

// Shows what the player gets for an offer, as a row of icons with amounts, as long as this object exists.
class OfferRewardItems {
 public:
  // The icons that were there before disappear.
  void Show(const RewardUIDataList& rewards, const ViewParent& parent, OfferRewardSize size = OfferRewardSize::Usual);
  void Clear() { _items.clear(); }

 private:
  std::vector<std::unique_ptr<MultipleViewModelBase>> _items;
};

}  // namespace Zendrik::Game
