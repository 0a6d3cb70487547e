/*
 * Shows the store, its panel on the board and its offers against the running session. The store
 * and the panel first need counters that bring the offers out, and then wait for the result.
 * Chains and the pack find their collection in OffersModel by id, while single offers are looked
 * up in the metadata. The set-ups of popups are started and not awaited.
 */
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"
#include "Zendrik.Scripts/Features/Store/Offers/HudPackOffer.h"
#include "Zendrik.Scripts/Features/Store/Offers/OffersHUDPanel.h"
#include "Zendrik.Scripts/Features/Store/Payments/LocalShop.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreScreen.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {
namespace {

// The counters go through the stage, which sets them for client and server alike. What they bring
// comes in later frames, so a caller has to wait for the part it needs.
void OpenStoreWithAllOffers(Stage& stage) {
  for (const char* counter : {"opening_gift_given", "store_open", "all_offers_due"}) stage.SetCounter(counter, 1);
  stage.SetCounter("rolls_made", 48);
}

// Returns the session's own collection, so a change to it lasts. An unknown id throws with the id
// in the error, which tells more than an empty popup would.
OfferCollectionModel& CollectionOf(Stage& stage, std::string_view id) {
  for (const auto& collection : stage.Session().Resolve<OffersModel>().Collections) {
    if (collection->Description.Id() == id) return *collection;
  }
  throw Framework::KeyNotFoundError(std::string(id));
}

void ShowChain(EndlessPromotionViewModel& popup, Stage& stage, std::string_view id) {
  // The state is set before Setup, so the popup finds the collection switched on.
  CollectionOf(stage, id).State.SetValue(true);
  Forget(popup.Setup(CollectionOf(stage, id), OfferOpenSource::Unknown));
}

// A card needs both its offer and an instance of its template before Setup can fill it. The offer
// starts to load first, Show asks for the instance, and one wait covers the two.
void ShowLink(EndlessPromotionItemViewModel& card, Stage& stage) {
  Shared::IUser& user = stage.Session().Resolve<Shared::IUser>();
  const Awaiter<std::vector<OfferData>> offers =
      LoadOffers(user, stage.Session().Resolve<PaymentFacade>(), {&user.Metadata().Offers.Get("treasure_trail_2")});
  card.Show();
  stage.Player().WaitUntil([&] { return offers.IsCompleted() && card.HasTemplateInstance(); }, "the card to load");
  // One description was asked for, so the front is the offer of treasure_trail_2.
  card.Setup(offers.GetResult().front());
}

const Sample<LocalShopDialogViewModel> localShopDialog({.Show = [](LocalShopDialogViewModel& dialog, Stage&) {
  // Nobody answers the dialog here, so a wait for its answer would only run out of patience.
  Forget(dialog.Ask("4.99 USD"));
}});

const Sample<SituationalPromotionViewModel> situationalPromotion({.Show = [](SituationalPromotionViewModel& popup,
                                                                             Stage& stage) {
  Forget(popup.Setup(stage.Session().Resolve<Shared::IUser>().Metadata().Offers.Get("energy_refill_2")));
  popup.Show();
}});

const Sample<StoreScreenNViewModel> storeScreen({.Show = [](StoreScreenNViewModel& store, Stage& stage) {
  OpenStoreWithAllOffers(stage);
  // The store is filled while it is still closed, so it opens with its products in place.
  stage.Player().WaitUntil([&] { return !store.Offers.ProductItemViewModels.empty(); }, "the store to be filled");
  store.Open();
}});

const Sample<OffersHUDPanelViewModel> offersPanel({.Show = [](OffersHUDPanelViewModel& panel, Stage& stage) {
  OpenStoreWithAllOffers(stage);
  stage.Player().WaitUntil([&] { return panel.IsAllowed; }, "the panel to be allowed");
  // The panel may have opened by itself once it was allowed. Closing it first makes the opening
  // happen here in either case.
  panel.Close();
  panel.Open();
}});

// The collection is a constructor argument, so the offer is made here, with its services taken
// from the session.
const Sample<HudPackOfferViewModel> hudPackOffer({.Make = [](Stage& stage) {
  Engine::Scope& scope = stage.Session();
  return new HudPackOfferViewModel(CollectionOf(stage, "convoy_pack"), OfferOpenSource::Unknown,
                                   scope.Resolve<Shared::IUser>(), scope.Resolve<BlurController>(),
                                   scope.Resolve<PaymentFacade>(), scope.Resolve<IConnectionTimeoutController>(),
                                   scope.Resolve<AnalyticsModel>());
}});

const Sample<BigEndlessPromotionViewModel> bigChain({.Show = [](BigEndlessPromotionViewModel& popup, Stage& stage) {
  ShowChain(popup, stage, "supply_tower");
}});
const Sample<SmallEndlessPromotionViewModel> smallChain(
    {.Show = [](SmallEndlessPromotionViewModel& popup, Stage& stage) { ShowChain(popup, stage, "treasure_trail"); }});
// Both sizes of card get the same offer, so what differs between them comes from the cards.
const Sample<BigEndlessPromotionItemViewModel> bigLink({.Show = [](BigEndlessPromotionItemViewModel& card,
                                                                   Stage& stage) { ShowLink(card, stage); }});
const Sample<SmallEndlessPromotionItemViewModel> smallLink({.Show = [](SmallEndlessPromotionItemViewModel& card,
                                                                       Stage& stage) { ShowLink(card, stage); }});

}  // namespace
}  // namespace Zendrik::Game
