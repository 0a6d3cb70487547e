/*
 * Runs a window that sells one offer of a collection. The view model picks the offer when it is
 * constructed, and once activated it loads texts, price, banner and rewards into properties. The
 * view copies these to the widgets as they arrive and passes clicks back to the view model. The
 * window closes by the player's choice, or when the collection ends, the connection dialog appears
 * or an award is about to be shown.
 */
#include "Zendrik.Scripts/Features/Store/Offers/HudPackOffer.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {
namespace {

constexpr const char* AUDIO_REWARD_KEY = "reward_item_counter_audio";

// The offers of a collection may follow one another.
const Shared::OfferDescription& FirstOffered(const OfferCollectionModel& collection, Shared::IUser& user) {
  // The order of the collection decides: if the first offer's requirement is no longer met but
  // those of the second and third are, the second is returned.
  for (const Shared::OfferDescription* offer : collection.Offers) {
    if (offer->Requirement->IsMet(user)) return *offer;
  }
  return *collection.Offers.at(0);  // the time is just over, and the window closes
}

const Register<HudPackOfferUIComponent> classes;
const Services<HudPackOfferViewFactory, HudStarterPackOfferViewFactory> services;

}  // namespace

// The offer is chosen once, and stays the same while the window is open. `Offer` has to be
// declared before `Limit` in the class, because the limit is created from it.
HudPackOfferViewModel::HudPackOfferViewModel(OfferCollectionModel& collection, OfferOpenSource openSource,
                                             Shared::IUser& user, BlurController& blur, PaymentFacade& payments,
                                             IConnectionTimeoutController& connection, AnalyticsModel& analytics)
    : BlurViewModel(collection, blur),
      Offer(FirstOffered(collection, user)),
      Limit(OfferLimitModel::TryCreate(user, Offer)),
      _openSource(openSource),
      _user(user),
      _payments(payments),
      _analytics(analytics) {
  // This reports only later changes, so ShowHudPack checks the state itself before it activates
  // the window.
  Listen(collection.State.Changed, [this](const bool&, const bool& isActive) {
    if (!isActive) Close();
  });
  Listen(connection.OnDialogShow, [this] { Close(); });
  // Raised when the reward screen is about to show what the player has bought.
  Listen(payments.AwardShowingPlaned, [this](const Shared::IAwardResult&, BasePopupExecutor&) { Close(); });
}

Awaiter<> HudPackOfferViewModel::Activate() {
  // Not awaited, so that the window opens without waiting for the banner and the rewards to load.
  StartTask(Init());
  // Takes the collection out of UnseenCollections, so the popup no longer brings it up by itself.
  Model().Seen.SetValueWithCallChanged(true);
  _analytics.SendOfferSee(Offer, _openSource);
  _analytics.SendScreenSwitch(Offer.Id());
  return BlurViewModel::Activate();
}

Awaiter<> HudPackOfferViewModel::Init() {
  const Ref<OfferCollectionViewDescription> look = co_await Model().GetOfferCollectionViewDescription();

  // Captures `look` by value, because the language listener still uses it after Init has ended.
  const auto translate = [this, look] {
    TitleField.SetValue(Translate(look->TitleLocale));
    DescriptionField.SetValue(Translate(look->DescriptionLocale));
  };
  translate();
  Listen(Engine::Localization::LanguageChanged(), translate);

  Cost.SetValue(_payments.CostOf(Offer));
  BannerField.SetValue(co_await _sprites.LoadAssetAsync(look->Banner));
  Rewards.SetValue(co_await RewardUIDataFactory::Create(RewardOfProduct(_user, Offer.Product), _user));

  // Until the shop has named its prices, the button shows "…".
  co_await _payments.WaitInitialized();
  // `Cost` doesn't follow the shop's prices, so it has to be read again here.
  Cost.SetValue(_payments.CostOf(Offer));
}

void HudPackOfferViewModel::Buy() {
  // The window stays open during the purchase, and closes when the payments announce the award.
  // The analytics event is sent without waiting for the outcome.
  Forget(_payments.Buy(Offer));
  _analytics.SendOfferBuy(Offer, _openSource);
}

void HudPackOfferUIComponent::DeclareFields(Framework::Fields<HudPackOfferUIComponent> fields) {
  using Self = HudPackOfferUIComponent;
  MembersAfter<UIWindowComponent, &Self::ItemsContent, &Self::Title, &Self::Description, &Self::Cost, &Self::Limit,
               &Self::Banner, &Self::BuyButton, &Self::CloseButton, &Self::Timer>()(fields);
}

void HudPackOfferView::BindViewModel() {
  HudPackOfferViewModel& offer = ViewModel();
  Follow(offer.TitleField, Instance().Title);
  Follow(offer.DescriptionField, Instance().Description);
  Follow(offer.Cost, Instance().Cost);
  Follow(offer.BannerField, Instance().Banner);
  Follow(offer.Rewards, [this](const RewardUIDataList& rewards) {
    _items.Show(rewards, *Instance().ItemsContent);
    // The list is empty until Init has filled it, and an empty list must not play the sound.
    const bool isLoaded = !rewards.empty();
    if (isLoaded) ScreenContext::CallSound(AUDIO_REWARD_KEY, /*isShow=*/true);
  });
  FollowLimit(*this, offer.Limit.get(), Instance().Limit);
  FollowTimer(*this, offer.Model().Timer.get(), Instance().Timer);
  // Both handlers keep a reference to the view model, so it must outlive the view. ShowHudPack
  // ensures this by declaring `pack` before `view`.
  OnClick(Instance().BuyButton, [&offer] { offer.Buy(); });
  OnClick(Instance().CloseButton, [&offer] { offer.Close(); });
}

}  // namespace Zendrik::Game
