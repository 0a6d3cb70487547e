#include "Zendrik.Scripts/Features/Store/Screen/StoreScreen.h"

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Button.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/Store/OpenStoreService.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/ShopBadges.h"
#include "Zendrik.Scripts/Features/Store/StoreLock.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"

namespace Zendrik::Game {
namespace {

// Opens the store's screen when the player taps one of its buttons, or the supplies at the top of the board.
class StoreScreenController : public IOpenStoreService, public IStartable, public IDisposable {
 public:
  StoreScreenController(StoreScreenUIFactory& factory, StoreScreenNViewModel& store, TopPanelUIPresenter& topPanel,
                        StoreLock& lock)
      : _facade(factory, store), _topPanel(topPanel), _lock(lock) {}

  void Start() override { _clicks = _topPanel.OnResourcesClick.Listen(On<&StoreScreenController::OpenStore>(this)); }

  void OpenStore() override {
    if (_lock.Unlocked.Value()) Forget(OpenStoreAsync());
  }

  void Dispose() override {
    _clicks = {};
    _facade.RemovePopUp();
  }

 private:
  Awaiter<> OpenStoreAsync() {
    StoreScreenNViewModel* const store = co_await _facade.CreatePopUp();
    if (store->IsAttached.Value()) store->Open();
  }

  SingletonPopUpNViewModelLifeCycleFacade<StoreScreenUIFactory> _facade;
  TopPanelUIPresenter& _topPanel;
  StoreLock& _lock;
  Subscription _clicks;
};

class StoreMenuTarget : public MenuTarget {
 public:
  StoreMenuTarget(StoreScreenController& controller, StoreScreenNViewModel& store, StoreOfferGiftsModel& gifts)
      : MenuTarget("Shop", store.IsShown()), _controller(controller), _gifts(gifts) {}

  void Open() override { _controller.OpenStore(); }
  bool ReportsItself() const override { return true; }

  std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator) override {
    return std::make_unique<ShopNotifyViewModel>(_gifts, aggregator);
  }

 private:
  StoreScreenController& _controller;
  StoreOfferGiftsModel& _gifts;
};

// Makes the action "refresh_shop_banners" as soon as its requirement is met. Once a day, the action chooses which deal
// the store offers.
struct RefreshStoreBannersController : ExecuteActionAfterDelayController {
  explicit RefreshStoreBannersController(Shared::IUser& user)
      : ExecuteActionAfterDelayController(user, "refresh_shop_banners") {}

  float GetOffset() override { return 0; }  // the action is made at once, not a second later
};

const Register<StoreScreenUIComponent> classes;
const Services<StoreScreenNViewModel, StoreScreenUIFactory, StoreScreenController, StoreMenuTarget,
               StoreOfferGiftsModel, RefreshStoreBannersController>
    services;

}  // namespace

StoreScreenNViewModel::StoreScreenNViewModel(Shared::IUser& user, PaymentFacade& payments, IUIFeedbackContext& feedback,
                                             AnalyticsModel& analytics, StoreOfferGiftsModel& gifts, StoreLock& lock,
                                             PopupManager& popups)
    : BackButtonViewModel(feedback), _store{user, payments, analytics, popups}, _gifts(gifts), _lock(lock) {}

Awaiter<> StoreScreenNViewModel::ScopeStartAsync(CancellationToken) {
  StartTask(Fill());
  co_return;
}

Awaiter<> StoreScreenNViewModel::Fill() {
  co_await _store.Payments.WaitInitialized();  // until the shop has named its prices
  const Shared::StoreDescription& store = _store.User.Metadata().Stores.Get("default");
  co_await Banners.Fill(store.Banners);
  co_await Offers.SetCategoryData(store.Offers);
}

// If the shop couldn't name its prices at the start of the game, WaitInitialized asks it again.
Awaiter<> StoreScreenNViewModel::ShowPrices() {
  co_await _store.Payments.WaitInitialized();
  Banners.Sort();
  UpdateCards();
}

void StoreScreenNViewModel::UpdateCards() {
  for (const auto& banner : Banners.Banners) banner->UpdateView();
  for (const auto& item : Offers.ProductItemViewModels) item->UpdateView();
}

// Called in each frame, even while the store is closed.
void StoreScreenNViewModel::ScopeTick() {
  // The badges on the buttons that lead to the store show AvailableGifts.
  const int gifts = Banners.TickGifts();
  const bool canTakeGifts =
      gifts > 0 && _lock.Unlocked.Value() && Shared::TutorialCompleteRequirement().IsMet(_store.User);
  _gifts.AvailableGifts.SetValue(canTakeGifts ? gifts : 0);

  if (!IsShown().Value()) return;
  Banners.Update();
  Offers.Update(Engine::Time::Delta());
}

Awaiter<> StoreScreenNViewModel::Activate() {
  if (IsShown().Value()) co_return;
  StartTask(ShowPrices());  // in the background, because the shop may not have named its prices yet
  Banners.Update();         // shows those whose offers the player can buy now
  co_await BackButtonViewModel::Activate();
  Energy.Open();  // the label that says how much energy the player has
  Supply.Open();
  Offers.Open();

  // Many offers give more when they are bought for the first time. So their texts can change after each purchase.
  _whileShown.Listen(_store.Payments.ProductPurchased, [this] { UpdateCards(); });

  ReportToAnalytics();
}

void StoreScreenNViewModel::ReportToAnalytics() {
  AnalyticsModel& analytics = _store.Analytics;
  _whileShown.Follow(Banners.OfferInView, [&](const Shared::OfferDescription* offer) {
    if (offer) analytics.SendScreenSwitch(offer->Id());
  });

  // The player scrolls to the list of offers below the banners. In the analytics, this list is the "store_supply_tab".
  const auto hasScrolled = std::make_shared<bool>(false);  // since the store was opened
  _whileShown.Listen(Offers.OnScroll, [&analytics, hasScrolled] {
    if (*hasScrolled) return;
    *hasScrolled = true;
    analytics.SendScreenSwitch("store_supply_tab");
  });
  analytics.SendShopOpen();
  analytics.SendScreenSwitch("shop");
}

Awaiter<> StoreScreenNViewModel::Deactivate() {
  if (IsShown().Value()) {
    _whileShown.ClearBindings();
    Energy.Close();
    Supply.Close();
    Offers.Close();
    _store.Analytics.SendShopClose();
  }
  return BackButtonViewModel::Deactivate();
}

void StoreScreenUIComponent::DeclareFields(Framework::Fields<StoreScreenUIComponent> fields) {
  using Self = StoreScreenUIComponent;
  Members<&Self::SupplyItem, &Self::EnergyItem, &Self::Banners, &Self::Offers, &Self::CloseButton>()(fields);
}

void StoreScreenView::BindViewModel() {
  StoreScreenNViewModel& store = ViewModel();
  AddView<TopPanelItemView>(store.Supply, *Instance().SupplyItem);
  AddView<TopPanelItemView>(store.Energy, *Instance().EnergyItem);
  AddView<StoreBannersView>(store.Banners, *Instance().Banners);
  AddView<StoreOfferListView>(store.Offers, *Instance().Offers);
  OnClick(Instance().CloseButton, [&store] { store.Close(); });
}

}  // namespace Zendrik::Game
