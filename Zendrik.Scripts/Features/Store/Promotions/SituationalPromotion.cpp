#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"

#include <fmt/format.h>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ReferralPopup.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Services<PromotionHelper, SituationalPromotionViewModel> services;

}  // namespace

PromotionHelper::~PromotionHelper() {
  if (_energy) ViewDescriptionManager::Release(_energy);
  if (_supply) ViewDescriptionManager::Release(_supply);
}

Awaiter<> PromotionHelper::ScopeLoadAsync(CancellationToken) {
  using Settings = SituationalPromotionViewDescription;
  const auto energy = ViewDescriptionManager::GetViewDescription<Settings>("energy_promotion_settings");
  _supply = co_await ViewDescriptionManager::GetViewDescription<Settings>("supply_promotion_settings");
  _energy = co_await energy;
}

// The configuration may no longer have an offer that the settings name, or the player may have bought it as often as
// they can.
const Shared::OfferDescription* PromotionHelper::FindOffered(const std::string& id) const {
  const Shared::OfferDescription* const offer = _user.Metadata().Offers.TryGet(id);
  return offer && offer->Requirement->IsMet(_user) ? offer : nullptr;
}

// With a higher bet (`rate`), the player needs more energy, and gets a larger offer. If they can't have that one, they
// get the next.
const Shared::OfferDescription* PromotionHelper::GetEnergySituationalPromotionOffer(std::int64_t rate) const {
  const auto& items = _energy->EnergyConfiguration->ItemsConfig;
  auto item = std::ranges::find(items, rate, &EnergyPromotionItemConfig::Rate);
  if (item == items.end()) {
    Engine::Logger::LogError(
        fmt::format("Missing item config in situational energy promotion view description for the rate: {0}", rate));
  }
  for (; item != items.end(); ++item) {
    if (const Shared::OfferDescription* const offer = FindOffered(item->OfferId)) return offer;
  }
  return nullptr;
}

const Shared::OfferDescription* PromotionHelper::GetSupplySituationalPromotionOffer(
    std::int64_t requiredResources) const {
  // The settings list the offers from the smallest to the largest. If none gives enough, take the largest.
  const Shared::OfferDescription* largest = nullptr;
  for (const std::string& id : _supply->SupplyConfiguration->ItemsConfig) {
    const Shared::OfferDescription* const offer = FindOffered(id);
    if (!offer) continue;
    largest = offer;
    const bool givesEnough = FirstCounterOfProduct(_user, offer->Product).Value >= requiredResources;
    if (givesEnough) break;
  }
  if (_supply->SupplyConfiguration->ItemsConfig.empty()) Engine::Logger::LogError("Supply configuration has 0 items");
  return largest;
}

SituationalPromotionViewModel::SituationalPromotionViewModel(BlurController& blur, UICommander& commander,
                                                             Shared::IUser& user, PaymentFacade& payments,
                                                             PromotionHelper& helper, IReferralPopup& referral,
                                                             PopupManager& popups, AnalyticsModel& analytics,
                                                             TrophyCongratulationsPopupUIPresenter& trophies)
    : BlurSingletonViewModel(blur),
      _commander(commander),
      _user(user),
      _payments(payments),
      _helper(helper),
      _referral(referral),
      _popups(popups),
      _analytics(analytics),
      _trophies(trophies) {}

Awaiter<> SituationalPromotionViewModel::ShowBuyEnergy(std::int64_t rate) {
  // With a higher bet (`rate`), the player needs more energy, and gets a larger offer.
  const Shared::OfferDescription* const offer = _helper.GetEnergySituationalPromotionOffer(rate);
  if (!offer) co_return;
  FillBeforeOpening(*offer);

  // When the popup's turn comes, it opens the window, unless the player has enough energy again.
  const Completion onOpened = [this, offer] { OnOpened(*offer); };
  auto popup = std::make_unique<EnergySituationalPackPopupExecutor>(_user, *this, onOpened, /*sortIndex=*/400,
                                                                    PopupTriggerEvent::PathIdle, /*overLocked=*/false);
  const Awaiter<> over = popup->WaitCompletion();
  _popups.AddRootPopup(std::move(popup));
  co_await over;
}

Awaiter<> SituationalPromotionViewModel::ShowBuyResources(std::int64_t requiredResources) {
  if (_isOfferingResources) co_return;
  Engine::Logger::Log("ShowBuyResources GetSupplySituationalPromotionOffer");
  const Shared::OfferDescription* const offer = _helper.GetSupplySituationalPromotionOffer(requiredResources);
  if (!offer) co_return;
  Engine::Logger::Log("ShowBuyResources AddRootPopup");
  _isOfferingResources = true;  // until the window is closed (QueueOfferOfResources)

  // Until this function ends, the numbers of supplies and energy at the top of the screen don't change. So supplies
  // that the player buys here are only counted there when the window is closed.
  Shared::ConstFlag holdsCurrencies{true};
  Feedback().GlobalCurrencyFlag.AddFlag(holdsCurrencies);

  FillBeforeOpening(*offer);
  co_await QueueOfferOfResources(*offer);
}

Awaiter<> SituationalPromotionViewModel::QueueOfferOfResources(const Shared::OfferDescription& offer) {
  const Completion onOpened = [this, &offer] { OnOpened(offer); };
  auto popup = std::make_unique<SimpleViewModelPopupExecutor>(*this, onOpened, /*sortIndex=*/10, PopupTriggerEvent::Any,
                                                              /*overLocked=*/false);
  Awaiter<> over = popup->WaitCompletion();

  // Unlike the code after a `co_await over`, this callback also runs if the window couldn't be opened.
  over.OnCompleted([this] {
    _isOfferingResources = false;
    // The player may have upgraded a building until their supplies ran out, and reached a power goal by that. Then the
    // popup for this goal has waited until now.
    _trophies.CompleteWaiting(/*showsSomethingFirst=*/false);
  });
  _popups.AddRootPopup(std::move(popup));
  return over;
}

// The window is filled already now, so that it doesn't appear empty.
void SituationalPromotionViewModel::FillBeforeOpening(const Shared::OfferDescription& offer) {
  // If the window is still open with another offer, OnOpened fills it later.
  if (!IsShowed()) Forget(Setup(offer));
}

void SituationalPromotionViewModel::OnOpened(const Shared::OfferDescription& offer) {
  // The window may have shown another offer while this one was waiting in the queue.
  Forget(Setup(offer));
  _analytics.SendOfferSee(offer, OfferOpenSource::Popup);
}

Awaiter<> SituationalPromotionViewModel::Setup(const Shared::OfferDescription& offer) {
  _offer = &offer;
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<OfferViewDescription>(offer.Id());
  const Ref<Engine::Sprite> banner = co_await _sprites.LoadAssetAsync(look->Banner.Key);
  const RewardUIDataList rewards = co_await RewardUIDataFactory::Create(RewardOfProduct(_user, offer.Product), _user);
  const bool isOutdated = _offer != &offer;  // Setup was called for another offer meanwhile
  if (isOutdated) co_return;

  Model().Title.SetValue(Translate(look->TitleLocale));
  Model().Banner.SetValue(banner);
  Model().RewardIcon.SetValue(rewards.empty() ? nullptr : rewards.front()->Icon);
  Model().RewardAmount.SetValue(rewards.empty() ? "" : rewards.front()->FormattedValue());
  Model().Cost.SetValue(_payments.CostOf(offer));

  // Until the shop has named its prices, the button shows "…". While this function waits for them, the window may be
  // filled with another offer. So show the price of `_offer`, which is the offer in the window now.
  co_await _payments.WaitInitialized();
  Model().Cost.SetValue(_payments.CostOf(*_offer));
}

void SituationalPromotionViewModel::HandleInstanceCreation() {
  // Let the window disappear when the player leaves the board.
  _commander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);

  OnCommand(Model().Buy, [this] { OnBuyClick(); });
  OnCommand(Model().Close, [this] { OnCloseClick(); });

  // The window makes room for the reward screen of what the player has bought.
  Listen(_payments.AwardShowingPlaned, [this](const Shared::IAwardResult&, IPopupExecutor&) {
    if (IsShowed()) HideFor(/*withPurchase=*/true);
  });
}

void SituationalPromotionViewModel::OnBuyClick() {
  const bool isPaying = _purchase && !_purchase->IsCompleted();
  if (!IsShowed() || !_offer || isPaying) return;
  _analytics.SendOfferBuy(*_offer, OfferOpenSource::Popup);
  _purchase = _payments.Buy(*_offer);
}

// If the player has no energy, tells them that they also get some for inviting friends.
void SituationalPromotionViewModel::OnCloseClick() {
  if (!IsShowed()) return;
  const bool isEnergyOffer = _offer && FirstCounterOfProduct(_user, _offer->Product).CounterId == "energy";
  const bool needsEnergy = isEnergyOffer && _user.GetCounter("energy").Amount() < 1;
  if (needsEnergy) TryShowReferral();
  Hide();
}

// Queues a popup that says that the player also gets energy for inviting friends.
void SituationalPromotionViewModel::TryShowReferral() {
  const double now = Engine::Time::Now();
  const bool wasToldRecently = now <= _referralShownAt + _helper.GetEnergyReferalTimeout();
  if (wasToldRecently) return;
  _referralShownAt = now;

  const auto showReferral = [this](PopupTriggerEvent) { return _referral.ShowReferralPopup(); };
  _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(showReferral, /*sortIndex=*/20, PopupTriggerEvent::PathIdle,
                                                            /*overLocked=*/false));
}

void SituationalPromotionViewModel::HideFor(bool withPurchase, Completion completion) {
  if (IsShowed() || IsShowPending()) ClosePopupEvent.Raise(withPurchase);
  BlurSingletonViewModel::Hide(std::move(completion));
}

}  // namespace Zendrik::Game
