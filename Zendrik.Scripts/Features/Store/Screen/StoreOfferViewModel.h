#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Offers/OfferLimit.h"

namespace Zendrik::Game {

class AnalyticsModel;
class PaymentFacade;
class PopupManager;

// What all cards of the store are made with.
struct StoreServices {
  Shared::IUser& User;
  PaymentFacade& Payments;
  AnalyticsModel& Analytics;
  PopupManager& Popups;
};

// One offer on the store's screen. It is there for the whole session, and shown while it can be had.
class StoreOfferViewModel : public ViewModel<const Shared::OfferDescription&> {
 public:
  StoreOfferViewModel(const Shared::OfferDescription& offer, const StoreServices& store);
  ~StoreOfferViewModel() override;

  Ref<OfferViewDescription> Look;
  Ref<Engine::Sprite> ProductIcon;
  const std::unique_ptr<OfferLimitModel> Limit;
  // They follow whatever the reward is worked out from.
  Property<RewardUIDataList> Rewards;
  Property<std::string> Title, Description, FormattedCost;

  double Cost() const;

  // Until all of the above is there. Fails for an offer or a reward without a look.
  Awaiter<> Load();
  virtual void UpdateView();
  // In each frame of the open store.
  void ShowIfOffered();
  virtual Awaiter<> Purchase();

 protected:
  virtual bool IsOffered() const;

  const StoreServices _store;
  bool _wasBought = false;

 private:
  Awaiter<> UpdateRewardsAsync();
  void OnLanguageChanged();

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::unique_ptr<Shared::SharedDataObserver> _observer;
};

}  // namespace Zendrik::Game
