#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/HudPackOffer.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

namespace Zendrik::Game {

class BigEndlessPromotionViewModel;
class GameStateMachineModel;
class SmallEndlessPromotionViewModel;
class UICommander;

// Opens the window that sells a collection of offers. There are several kinds of window, and each collection says which
// kind it needs (PromotionType). Only one window is open at a time.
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

  // Returns when the player has closed the window, and has seen what they have bought there. Does nothing if the
  // collection isn't active, or if another window is open.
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

// A popup that sells collections of offers. If the player has tapped the icon of a collection, the popup shows only
// this collection. Otherwise, the popup comes up by itself when the player returns to the board, and shows up to three
// collections that the player hasn't seen yet, one after the other.
class HUDOffersPopupExecutor : public BasePopupExecutor {
 public:
  static constexpr int SHOW_OFFERS_MAX = 3;

  // For a collection whose icon the player has tapped.
  HUDOffersPopupExecutor(OfferCollectionModel& collection, HUDOfferScreensService& screens)
      : BasePopupExecutor(/*sortIndex=*/400, PopupTriggerEvent::Any, /*overLocked=*/false),
        _screens(screens),
        _collection(&collection) {}
  // For the popup that comes up by itself.
  HUDOffersPopupExecutor(Shared::IUser& user, const OffersModel& offers, HUDOfferScreensService& screens)
      : BasePopupExecutor(/*sortIndex=*/400, PopupTriggerEvent::AnyPath, /*overLocked=*/false),
        _screens(screens),
        _user(&user),
        _offers(&offers) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;
  std::vector<OfferCollectionModel*> UnseenCollections() const;

  HUDOfferScreensService& _screens;
  OfferCollectionModel* _collection = nullptr;  // null if the popup has come up by itself; then the two below are set
  Shared::IUser* _user = nullptr;
  const OffersModel* _offers = nullptr;
};

}  // namespace Zendrik::Game
