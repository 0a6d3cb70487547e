#pragma once

#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"

namespace Zendrik::Game {

// A service of the session, which the store's screen keeps up to date.
struct StoreOfferGiftsModel {
  // Those that can be taken now; none while the store is locked, or the tutorial runs.
  Property<int> AvailableGifts;
};

// On the menu's entry.
struct ShopNotifyViewModel : NotifyViewModelWithCollector {
  ShopNotifyViewModel(StoreOfferGiftsModel& gifts, MoreNotifyAggregator& aggregator)
      : NotifyViewModelWithCollector(aggregator) {
    Follow(gifts.AvailableGifts, [this](int count) { UpdateDataInternal(count); });
  }
};

// On the HUD's button, where a single gift is a mark and no number.
struct ShopButtonNotifyViewModel : NotifyViewModel {
  explicit ShopButtonNotifyViewModel(StoreOfferGiftsModel& gifts) {
    Follow(gifts.AvailableGifts, [this](int count) {
      UpdateDataInternal(count);
      _notifyState.SetValue(count == 1 ? NotifyStateTypes::Alarm : NotifyStateTypes::Counter);
    });
  }
};

}  // namespace Zendrik::Game
