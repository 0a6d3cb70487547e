#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/HudPackOffer.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

namespace Zendrik::Game {

class BigEndlessPromotionViewModel;
class GameStateMachineModel;
class SmallEndlessPromotionViewModel;
class UICommander;

// Opens the screen that a collection's look asks for, one at a time.
class HUDOfferScreensService : public Service {
 public:
  HUDOfferScreensService(SmallEndlessPromotionViewModel& small, BigEndlessPromotionViewModel& big, Shared::IUser& user,
                         BlurController& blur, PaymentFacade& payments, IConnectionTimeoutController& connection,
                         AnalyticsModel& analytics, UICommander& commander, GameStateMachineModel& states,
                         HudPackOfferViewFactory& hudFactory, HudStarterPackOfferViewFactory& starterFactory)
      : _small(small),
        _big(big),
        _user(user),
        _blur(blur),
        _payments(payments),
        _connection(connection),
        _analytics(analytics),
        _commander(commander),
        _states(states),
        _hudFactory(hudFactory),
        _hudStarterPackFactory(starterFactory) {}

  // Over when the player is done with it and with what they have bought there. Nothing is shown of a collection that is
  // not active.
  Awaiter<> ShowScreen(OfferCollectionModel& collection, OfferOpenSource openSource);

 private:
  Awaiter<> ShowLayout(OfferCollectionModel& collection, OfferOpenSource openSource);
  Awaiter<> ShowHudPack(OfferCollectionModel& collection, HudPackFactory& factory, OfferOpenSource openSource);

  SmallEndlessPromotionViewModel& _small;
  BigEndlessPromotionViewModel& _big;
  Shared::IUser& _user;
  BlurController& _blur;
  PaymentFacade& _payments;
  IConnectionTimeoutController& _connection;
  AnalyticsModel& _analytics;
  UICommander& _commander;
  GameStateMachineModel& _states;
  HudPackOfferViewFactory& _hudFactory;
  HudStarterPackOfferViewFactory& _hudStarterPackFactory;
  bool _isShowing = false;
};
using IHUDOfferScreensService = HUDOfferScreensService;

// The screen of one collection, which the player has asked for, or else those of the newest that they have not seen
// yet, one after the other.
class HUDOffersPopupExecutor : public BasePopupExecutor {
 public:
  static constexpr int SHOW_OFFERS_MAX = 3;

  HUDOffersPopupExecutor(OfferCollectionModel& collection, HUDOfferScreensService& screens)
      : BasePopupExecutor(400, PopupTriggerEvent::Any, false), _screens(screens), _collection(&collection) {}
  HUDOffersPopupExecutor(Shared::IUser& user, const OffersModel& offers, HUDOfferScreensService& screens)
      : BasePopupExecutor(400, PopupTriggerEvent::AnyPath, false), _screens(screens), _user(&user), _offers(&offers) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;

  HUDOfferScreensService& _screens;
  OfferCollectionModel* _collection = nullptr;
  Shared::IUser* _user = nullptr;
  const OffersModel* _offers = nullptr;
};

}  // namespace Zendrik::Game
