#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"
#include "Zendrik.Scripts/Features/Store/Offers/OffersModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// A window that sells a single offer: the first one of a collection that the player can have now.
namespace Zendrik::Game {

class AnalyticsModel;
class IConnectionTimeoutController;
enum class OfferOpenSource;
class PaymentFacade;

// Create a new HudPackOfferViewModel each time that the window is shown.
class HudPackOfferViewModel : public BlurViewModel<OfferCollectionModel&> {
 public:
  HudPackOfferViewModel(OfferCollectionModel& collection, OfferOpenSource openSource, Shared::IUser& user,
                        BlurController& blur, PaymentFacade& payments, IConnectionTimeoutController& connection,
                        AnalyticsModel& analytics);

  Property<Ref<Engine::Sprite>> BannerField;
  Property<std::string> TitleField, DescriptionField, Cost;
  Property<RewardUIDataList> Rewards;
  const Shared::OfferDescription& Offer;
  const std::unique_ptr<OfferLimitModel> Limit;  // null if the player can buy the offer any number of times

  Awaiter<> Activate() override;
  void HandleBackButton() override { Close(); }
  void Buy();

 private:
  Awaiter<> Init();

  OfferOpenSource _openSource;
  Shared::IUser& _user;
  PaymentFacade& _payments;
  AnalyticsModel& _analytics;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct HudPackOfferUIComponent : UIWindowComponent {
  Ref<Engine::Object> ItemsContent;
  Ref<Engine::Text> Title, Description, Cost, Limit;
  Ref<Engine::Image> Banner;
  Ref<Engine::Button> BuyButton, CloseButton;
  Ref<TimerView> Timer;

  static void DeclareFields(Framework::Fields<HudPackOfferUIComponent> fields);
};

class HudPackOfferView : public BlurView<HudPackOfferViewModel, HudPackOfferUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _items.Clear(); }

  OfferRewardItems _items;
};

using HudPackFactory = ViewFactory<HudPackOfferUIComponent, HudPackOfferViewModel, HudPackOfferView>;
struct HudPackOfferViewFactory : HudPackFactory {};
struct HudStarterPackOfferViewFactory : HudPackFactory {};

}  // namespace Zendrik::Game
