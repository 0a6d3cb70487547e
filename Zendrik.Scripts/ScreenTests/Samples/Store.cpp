#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Store/Payments/LocalShop.h"
#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<LocalShopDialogViewModel> localShopDialog({.Show = [](LocalShopDialogViewModel& dialog, Stage&) {
  Forget(dialog.Ask("4.99 USD"));
}});

const Sample<SituationalPromotionViewModel> situationalPromotion({.Show = [](SituationalPromotionViewModel& popup,
                                                                             Stage& stage) {
  Forget(popup.Setup(stage.Session().Resolve<Shared::IUser>().Metadata().Offers.Get("energy_refill_2")));
  popup.Show();
}});

}  // namespace
}  // namespace Zendrik::Game
