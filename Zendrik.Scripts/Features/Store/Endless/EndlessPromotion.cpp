#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotion.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Offers/OffersModel.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Register<EndlessPromotionModel> classes;

}  // namespace

int EndlessPromotionViewModel::CurrentIndex() const {
  return _collection->Data.CurrentIndex.Value();
}

Awaiter<> EndlessPromotionViewModel::Wait(float seconds) const {
  return Engine::Seconds(seconds, LifeTimeToken());
}

Awaiter<> EndlessPromotionViewModel::Setup(OfferCollectionModel& collection, OfferOpenSource openSource) {
  const Ref<OfferCollectionViewDescription> look = co_await collection.GetOfferCollectionViewDescription();
  const Ref<Engine::Sprite> banner = co_await _sprites.LoadAssetAsync(look->Banner);
  std::vector<OfferData> offers = co_await LoadOffers(_user, _payments, collection.Offers);

  // That of the last showing may still be fading.
  ReleaseInstanceIfRequired();
  _collection = &collection;
  _openSource = openSource;
  _offers = std::move(offers);
  if (!collection.State.Value() || CurrentIndex() < 0 || CurrentIndex() >= std::ssize(_offers)) co_return;
  Model().Title.SetValue(Translate(look->TitleLocale));
  Model().Banner.SetValue(banner);
  collection.Seen.SetValue(true);
  Show();
  _analytics.SendOfferSee(collection.Description, openSource);
  _analytics.SendScreenSwitch(collection.Description.OfferIds.front());
}

void EndlessPromotionViewModel::HandleInstanceCreation() {
  OnCommand(Model().Close, [this] { StartTask(OnCloseClick()); });
  if (!_collection) return;
  _commander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  if (_collection->Timer)
    Follow(_collection->Timer->TimeField, [this](const TimeSpan& left) { Model().Timer.SetValue(left); });
  StartTask(FollowChain());
  StartTask(ShowPrices());
}

Awaiter<> EndlessPromotionViewModel::ShowPrices() {
  co_await _payments.WaitInitialized();
  for (OfferData& offer : _offers) offer.FormattedCost = _payments.CostOf(*offer.OfferDescription);
  for (std::size_t place = 0; place < _cards.size() && _firstIndex + place < _offers.size(); ++place) {
    _cards[place]->SetCost(_offers[_firstIndex + place].FormattedCost);
  }
}

Awaiter<> EndlessPromotionViewModel::FollowChain() {
  co_await CreatePromotionItems();
  while (!_cards.empty()) {
    co_await Engine::NextFrame();
    if (_payments.IsShowingAward()) continue;
    if (CurrentIndex() == _firstIndex + 1) {
      co_await OnPromotionCollected();
    } else if (!_collection->State.Value()) {
      break;
    } else if (CurrentIndex() != _firstIndex) {
      co_await CreatePromotionItems();
    }
  }
  Hide();
}

Awaiter<> EndlessPromotionViewModel::CreatePromotionItems() {
  _cards.clear();
  _firstIndex = CurrentIndex();
  for (std::size_t place = 0; place < Places().size() && _firstIndex + place < _offers.size(); ++place) {
    Card& card = *_cards.emplace_back(CreateViewModelInstance(Slot(place)));
    co_await card.CreateInstanceIfRequiredAsync();
    if (!card.HasTemplateInstance()) co_return _cards.clear();
    card.Show();
    card.Setup(_offers[_firstIndex + place]);
    card.SetLockState(place != 0);
    card.Pose(Card::AnimationType::ArrowShow);
    if (JumpsIn()) card.Pose(Card::AnimationType::Jump);
    OnCommand(card.Model().Click, [this, &card] { Purchase(card); });
  }
  for (std::size_t place = 0; JumpsIn() && place < _cards.size(); ++place) {
    co_await Wait(_cards[place]->Play(Card::AnimationType::Jump));
  }
  co_await ShowArrows();
}

Awaiter<> EndlessPromotionViewModel::ShowArrows() {
  for (std::size_t place = 0; place < _cards.size(); ++place) {
    _cards[place]->SetArrowState(Places()[place].Arrow);
    if (place > 0) co_await Wait(_cards[place]->Play(Card::AnimationType::ArrowShow));
  }
}

// The bought card goes, the others move up, and it comes back at the end with the next offer.
Awaiter<> EndlessPromotionViewModel::OnPromotionCollected() {
  ++_firstIndex;
  std::ranges::rotate(_cards, _cards.begin() + 1);
  Card& bought = *_cards.back();
  for (const auto& card : _cards) card->Play(Card::AnimationType::ArrowHide);
  co_await Wait(bought.Play(Card::AnimationType::Hide));
  const std::size_t last = _cards.size() - 1;
  const bool hasNext = _firstIndex + last < _offers.size();
  if (!hasNext) _cards.pop_back();

  float moving = 0;
  for (std::size_t place = 0; place < last; ++place) {
    co_await Wait(Model().MotionInterval);
    _cards[place]->SetParent(Slot(place));
    moving = _cards[place]->Play(Places()[place + 1].Move);
  }
  co_await Wait(moving);
  if (hasNext) {
    bought.SetParent(Slot(last));
    bought.Setup(_offers[_firstIndex + last]);
    co_await Wait(bought.Play(Card::AnimationType::Show));
  }
  if (_cards.empty()) co_return;
  co_await ShowArrows();
  co_await Wait(_cards.front()->Play(Card::AnimationType::Unlock));
  _cards.front()->SetLockState(false);
}

void EndlessPromotionViewModel::Purchase(const Card& card) {
  // The last card stays in sight for a moment after it is bought.
  if (_cards.empty() || static_cast<std::size_t>(_firstIndex) >= _offers.size()) return;
  const bool isCurrent = &card == _cards.front().get() && !card.IsLocked() && CurrentIndex() == _firstIndex;
  if (!isCurrent || !IsShowed() || (_purchase && !_purchase->IsCompleted())) return;
  const Shared::OfferDescription& offer = *_offers[_firstIndex].OfferDescription;
  _purchase = _payments.Buy(offer);
  _analytics.SendOfferBuy(offer, _openSource);
}

Awaiter<> EndlessPromotionViewModel::OnCloseClick() {
  if (Model().BeforeCloseInterval > 0) {
    for (const auto& card : _cards) {
      if (card->HasTemplateInstance()) card->Play(Card::AnimationType::ArrowHide);
    }
    co_await Wait(Model().BeforeCloseInterval);
  }
  Hide();
}

}  // namespace Zendrik::Game
