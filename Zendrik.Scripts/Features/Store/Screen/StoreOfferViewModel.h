#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Offers/OfferLimit.h"

namespace Zendrik::Game {

class AnalyticsModel;
class PaymentFacade;
class PopupManager;

struct StoreServices {
  Shared::IUser& User;
  PaymentFacade& Payments;
  AnalyticsModel& Analytics;
  PopupManager& Popups;
};

// An offer on the store's screen: a banner, or an item in one of the lists. The view model exists during the whole
// session, but it is only shown while the player can buy the offer.
class StoreOfferViewModel : public ViewModel<const Shared::OfferDescription&> {
 public:
  StoreOfferViewModel(const Shared::OfferDescription& offer, const StoreServices& store);
  ~StoreOfferViewModel() override;

  Ref<OfferViewDescription> Look;  // null if the offer has none, and is left out
  Ref<Engine::Sprite> ProductIcon;
  const std::unique_ptr<OfferLimitModel> Limit;  // null if the player can buy the offer any number of times
  Property<RewardUIDataList> Rewards;
  Property<std::string> Title, Description, FormattedCost;

  double Cost() const;

  Awaiter<> Load();
  // Call this when the language or the prices may have changed.
  virtual void UpdateView();
  // Call this in each frame while the store is open.
  void ShowIfOffered();
  virtual Awaiter<> Purchase();

 protected:
  // If this returns false, ShowIfOffered hides the offer.
  virtual bool IsOffered() const;

  const StoreServices _store;
  bool _wasBought = false;  // since the game was started

 private:
  Awaiter<> UpdateRewardsAsync();
  void OnLanguageChanged();

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::unique_ptr<Shared::SharedDataObserver> _observer;
};

}  // namespace Zendrik::Game
