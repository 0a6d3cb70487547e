#pragma once

#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"

namespace Zendrik::Game {

// The badges on the buttons that lead to the store show how many free gifts wait there.
struct StoreOfferGiftsModel {
  // 0 while the store is locked, and during the tutorial. The store's screen updates it in each frame.
  Property<int> AvailableGifts;
};

// The badge on the store's entry in the menu.
struct ShopNotifyViewModel : NotifyViewModelWithCollector {
  ShopNotifyViewModel(StoreOfferGiftsModel& gifts, MoreNotifyAggregator& aggregator)
      : NotifyViewModelWithCollector(aggregator) {
    Follow(gifts.AvailableGifts, [this](int count) { UpdateDataInternal(count); });
  }
};

// The badge on the store's button at the left of the board. For a single gift, it shows a mark instead of a "1".
struct ShopButtonNotifyViewModel : NotifyViewModel {
  explicit ShopButtonNotifyViewModel(StoreOfferGiftsModel& gifts) {
    Follow(gifts.AvailableGifts, [this](int count) {
      UpdateDataInternal(count);
      _notifyState.SetValue(count == 1 ? NotifyStateTypes::Alarm : NotifyStateTypes::Counter);
    });
  }
};

}  // namespace Zendrik::Game
