#pragma once

#include "Zendrik.Scripts/Features/Store/Screen/StoreBanners.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferList.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreTopPanel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class StoreLock;
struct StoreOfferGiftsModel;

// The store is filled once, after the first try to load the prices. If the player opens it earlier, it is still empty.
// Popups can come up over this screen, such as the reward screen of a purchase.
class StoreScreenNViewModel : public BackButtonViewModel<>,
                              public IScopeStarter<SessionInstaller>,
                              public IScopeTickable<SessionInstaller> {
  const StoreServices _store;  // comes first because the members below are created with it

 public:
  StoreScreenNViewModel(Shared::IUser& user, PaymentFacade& payments, IUIFeedbackContext& feedback,
                        AnalyticsModel& analytics, StoreOfferGiftsModel& gifts, StoreLock& lock, PopupManager& popups);

  TopPanelItemViewModel Supply{"supply", _store}, Energy{"energy", _store};
  StoreBannersViewModel Banners{_store};
  StoreOfferListViewModel Offers{_store};

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  void ScopeTick() override;

 private:
  Awaiter<> Fill();
  Awaiter<> ShowPrices();
  void UpdateCards();
  void ReportToAnalytics();

  StoreOfferGiftsModel& _gifts;
  StoreLock& _lock;
  Bindings _whileShown;  // what the screen listens to while it is open
};

struct StoreScreenUIComponent : ViewComponent {
  Ref<TopPanelItemUIComponent> SupplyItem, EnergyItem;
  Ref<StoreBannersUIComponent> Banners;
  Ref<StoreOfferListUIComponent> Offers;
  Ref<Engine::Button> CloseButton;

  static void DeclareFields(Framework::Fields<StoreScreenUIComponent> fields);
};

struct StoreScreenView : ActivationView<StoreScreenNViewModel, StoreScreenUIComponent> {
  using ActivationView::ActivationView;
  void BindViewModel() override;
};

struct StoreScreenUIFactory : ViewFactory<StoreScreenUIComponent, StoreScreenNViewModel, StoreScreenView> {};

}  // namespace Zendrik::Game
