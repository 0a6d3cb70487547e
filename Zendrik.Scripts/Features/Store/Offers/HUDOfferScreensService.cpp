#include "Zendrik.Scripts/Features/Store/Offers/HUDOfferScreensService.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<HUDOfferScreensService> services;

}  // namespace

Awaiter<> HUDOfferScreensService::ShowScreen(OfferCollectionModel& collection, OfferOpenSource openSource) {
  // MainScreen means that the player has tapped the icon of the collection on the board. They may have done so while
  // they were already leaving the board.
  const bool isLeavingBoard = openSource == OfferOpenSource::MainScreen && _states.IsSwitchingState();
  if (_isShowing || isLeavingBoard) co_return;  // only one such window is open at a time

  // Until this function ends, the board's buttons can't be pressed.
  Shared::ConstFlag canPressButtons{false};
  _commander.AddInteractableFlagToPathUIButtons(canPressButtons, ButtonGroup::All);
  _isShowing = true;
  try {
    co_await ShowLayout(collection, openSource);
  } catch (...) {
    _isShowing = false;
    throw;
  }
  _isShowing = false;
}

// Two kinds of window (`_small` and `_big`) sell a chain of offers, and the others sell a single offer.
Awaiter<> HUDOfferScreensService::ShowLayout(OfferCollectionModel& collection, OfferOpenSource openSource) {
  const Ref<OfferCollectionViewDescription> look = co_await collection.GetOfferCollectionViewDescription();
  const bool isActive = collection.State.Value();  // its time may have ended while the look was loading
  if (!isActive) co_return;

  switch (look->PromotionType) {
    case PromotionType::SmallFreeNotFree:
      co_await _small.Setup(collection, openSource);
      co_return co_await _small.WaitUntilHidden();
    case PromotionType::BigFreeNotFree:
      co_await _big.Setup(collection, openSource);
      co_return co_await _big.WaitUntilHidden();
    case PromotionType::SmallHudPack:
    case PromotionType::BigHudPack:
      co_return co_await ShowHudPack(collection, _hudFactory, openSource);
    case PromotionType::StarterPack:
      co_return co_await ShowHudPack(collection, _hudStarterPackFactory, openSource);
    case PromotionType::Situational:
      break;  // such an offer has its own window, which opens when the player runs out of energy or supplies
  }
  throw Framework::NotSupportedError("A situational promotion has no screen on the HUD.");
}

// A HUD pack is a window with a single offer.
Awaiter<> HUDOfferScreensService::ShowHudPack(OfferCollectionModel& collection, HudPackFactory& factory,
                                              OfferOpenSource openSource) {
  HudPackOfferViewModel pack(collection, openSource, _user, _blur, _payments, _connection, _analytics);
  const std::unique_ptr<HudPackOfferView> view = co_await factory.CreateAsync(pack);
  const bool isActive = collection.State.Value();  // its time may have ended while the view was loading
  if (!view || !isActive) co_return;

  co_await pack.Activate();  // opens the window

  while (pack.IsShown().Value() || _payments.IsShowingAward()) co_await Engine::NextFrame();
  pack.Dispose();
}

Awaiter<> HUDOffersPopupExecutor::ExecuteInternal(PopupTriggerEvent) {
  const bool wasTapped = _collection != nullptr;  // otherwise, the popup has come up by itself
  if (wasTapped) co_return co_await _screens.ShowScreen(*_collection, OfferOpenSource::MainScreen);

  std::vector<OfferCollectionModel*> unseen = UnseenCollections();
  if (unseen.size() > SHOW_OFFERS_MAX) unseen.resize(SHOW_OFFERS_MAX);
  for (OfferCollectionModel* collection : unseen) co_await _screens.ShowScreen(*collection, OfferOpenSource::Popup);
}

// The collection whose schedule has the latest start comes first.
std::vector<OfferCollectionModel*> HUDOffersPopupExecutor::UnseenCollections() const {
  std::vector<OfferCollectionModel*> unseen;
  for (const auto& collection : _offers->Collections) {
    const bool isActive = collection->State.Value();  // the player can buy its offers now
    if (isActive && !collection->Seen.Value()) unseen.push_back(collection.get());
  }
  const auto startTime = [&](const OfferCollectionModel* collection) {
    return _user->Metadata().Schedules.Get(collection->Description.Schedule).StartTs->GetLong(*_user);
  };
  std::ranges::stable_sort(unseen, std::greater(), startTime);
  return unseen;
}

}  // namespace Zendrik::Game
