#pragma once

#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"

namespace Zendrik::Game {

// How many free gifts wait in the store. The badges on the buttons that lead to the store show this number.
struct StoreOfferGiftsModel {
  // How many gifts the player can take now. It is 0 while the store is locked, and during the tutorial. The store's
  // screen updates it in each frame.
  Property<int> AvailableGifts;
};

// The badge on the store's entry in the menu. It shows the number of gifts.
struct ShopNotifyViewModel : NotifyViewModelWithCollector {
  ShopNotifyViewModel(StoreOfferGiftsModel& gifts, MoreNotifyAggregator& aggregator)
      : NotifyViewModelWithCollector(aggregator) {
    Follow(gifts.AvailableGifts, [this](int count) { UpdateDataInternal(count); });
  }
};

// The badge on the store's button at the left of the board. It shows the number of gifts, but for a single gift it
// shows a mark instead of a "1".
struct ShopButtonNotifyViewModel : NotifyViewModel {
  explicit ShopButtonNotifyViewModel(StoreOfferGiftsModel& gifts) {
    Follow(gifts.AvailableGifts, [this](int count) {
      UpdateDataInternal(count);
      _notifyState.SetValue(count == 1 ? NotifyStateTypes::Alarm : NotifyStateTypes::Counter);
    });
  }
};

}  // namespace Zendrik::Game
