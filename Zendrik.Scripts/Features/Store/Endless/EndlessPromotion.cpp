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

// Returns the index of the offer that the player can take next. If none is left, this is the number of offers.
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

  // The window may have been closed just now, and its view may still be fading out with the old cards. Remove this
  // view, so that Show creates a new one.
  ReleaseInstanceIfRequired();
  _collection = &collection;
  _openSource = openSource;
  _offers = std::move(offers);

  const bool isAnyLeft = CurrentIndex() < std::ssize(_offers);
  const bool isActive = collection.State.Value();  // its time may have ended while the pictures were loading
  if (!isActive || !isAnyLeft) co_return;

  Model().Title.SetValue(Translate(look->TitleLocale));
  Model().Banner.SetValue(banner);
  collection.Seen.SetValue(true);  // so the window doesn't come up by itself any more
  Show();

  // The analytics know the window by the id of its first offer.
  _analytics.SendOfferSee(collection.Description, openSource);
  _analytics.SendScreenSwitch(collection.Description.OfferIds.front());
}

// This window sells a chain of offers, which the player can only take one after the other.
void EndlessPromotionViewModel::HandleInstanceCreation() {
  OnCommand(Model().Close, [this] { StartTask(OnCloseClick()); });
  if (!_collection) return;  // Setup wasn't called, so there are no offers to show

  // Let the window disappear when the player leaves the board.
  _commander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  if (_collection->Timer) {
    Follow(_collection->Timer->TimeField, [this](const TimeSpan& left) { Model().Timer.SetValue(left); });
  }
  StartTask(FollowChain());  // creates the cards of the offers, and moves them up after each purchase
  StartTask(ShowPrices());
}

// Writes the prices on the cards again when the shop has named them. Until then, the cards show "…".
Awaiter<> EndlessPromotionViewModel::ShowPrices() {
  co_await _payments.WaitInitialized();
  for (OfferData& offer : _offers) offer.FormattedCost = _payments.CostOf(*offer.OfferDescription);

  for (std::size_t place = 0; place < _cards.size() && _firstIndex + place < _offers.size(); ++place) {
    _cards[place]->SetCost(_offers[_firstIndex + place].FormattedCost);
  }
}

// Runs while the window is open. Closes it when no offer is left, or when the time for the offers is over.
Awaiter<> EndlessPromotionViewModel::FollowChain() {
  co_await CreatePromotionItems();
  while (!_cards.empty()) {
    co_await Engine::NextFrame();
    if (_payments.IsShowingAward()) continue;  // the cards move only after the reward screen is closed

    // The first card shows the offer at _firstIndex.
    const int nextOffer = CurrentIndex();
    const bool hasTakenFirst = nextOffer == _firstIndex + 1;
    if (hasTakenFirst) {
      co_await OnPromotionCollected();
    } else if (!_collection->State.Value()) {
      break;  // the time for these offers is over
    } else if (nextOffer != _firstIndex) {
      co_await CreatePromotionItems();  // the offers have begun again from the first one
    }
  }
  Hide();
}

// If a card can't be loaded, there are no cards at all, and FollowChain closes the window.
Awaiter<> EndlessPromotionViewModel::CreatePromotionItems() {
  _cards.clear();
  _firstIndex = CurrentIndex();
  for (std::size_t place = 0; place < Places().size() && _firstIndex + place < _offers.size(); ++place) {
    Card& card = *_cards.emplace_back(CreateViewModelInstance(Slot(place)));
    co_await card.CreateInstanceIfRequiredAsync();
    if (!card.HasTemplateInstance()) {
      _cards.clear();
      co_return;
    }
    ShowCard(card, place);
  }
  if (JumpsIn()) co_await LetCardsJumpIn();  // in other layouts, the cards can be seen already
  co_await ShowArrows();
}

void EndlessPromotionViewModel::ShowCard(Card& card, std::size_t place) {
  const bool isFirst = place == 0;
  card.Show();
  card.Setup(_offers[_firstIndex + place]);  // the first card shows the offer at _firstIndex
  card.SetLockState(!isFirst);               // the player can only take the offer of the first card

  // Hide the card's arrow until ShowArrows lets it appear: in the first frame of the clip ArrowShow, there is no arrow.
  card.Pose(Card::AnimationType::ArrowShow);
  // If the cards jump in one after the other, also hide the card itself until its turn.
  if (JumpsIn()) card.Pose(Card::AnimationType::Jump);
  OnCommand(card.Model().Click, [this, &card] { Purchase(card); });
}

Awaiter<> EndlessPromotionViewModel::LetCardsJumpIn() {
  for (std::size_t place = 0; place < _cards.size(); ++place) {
    co_await Wait(_cards[place]->Play(Card::AnimationType::Jump));
  }
}

// The arrow of a card leads to the card before it.
Awaiter<> EndlessPromotionViewModel::ShowArrows() {
  for (std::size_t place = 0; place < _cards.size(); ++place) {
    _cards[place]->SetArrowState(Places()[place].Arrow);
    const bool hasArrow = place > 0;  // there is no card before the first one
    if (hasArrow) co_await Wait(_cards[place]->Play(Card::AnimationType::ArrowShow));
  }
}

// The first card disappears, the other cards move up, and the first one comes back in the last place, with another
// offer.
Awaiter<> EndlessPromotionViewModel::OnPromotionCollected() {
  ++_firstIndex;
  std::ranges::rotate(_cards, _cards.begin() + 1);
  Card& taken = *_cards.back();
  for (const auto& card : _cards) card->Play(Card::AnimationType::ArrowHide);
  co_await Wait(taken.Play(Card::AnimationType::Hide));

  // The taken card comes back with the offer that follows those of the other cards.
  const std::size_t lastPlace = _cards.size() - 1;
  const bool isOfferLeft = _firstIndex + lastPlace < _offers.size();
  if (!isOfferLeft) _cards.pop_back();
  co_await MoveCardsUp(lastPlace);
  if (isOfferLeft) co_await BringBack(taken, lastPlace);
  if (!_cards.empty()) co_await UnlockFirstCard();
}

Awaiter<> EndlessPromotionViewModel::BringBack(Card& card, std::size_t place) {
  card.SetParent(Slot(place));
  card.Setup(_offers[_firstIndex + place]);
  co_await Wait(card.Play(Card::AnimationType::Show));
}

Awaiter<> EndlessPromotionViewModel::UnlockFirstCard() {
  co_await ShowArrows();
  co_await Wait(_cards.front()->Play(Card::AnimationType::Unlock));
  _cards.front()->SetLockState(false);
}

// _cards is already in the new order: the card that moves from place 1 to place 0 is _cards[0].
Awaiter<> EndlessPromotionViewModel::MoveCardsUp(std::size_t count) {
  float secondsOfMove = 0;
  for (std::size_t newPlace = 0; newPlace < count; ++newPlace) {
    co_await Wait(Model().MotionInterval);
    Card& card = *_cards[newPlace];
    card.SetParent(Slot(newPlace));
    const std::size_t oldPlace = newPlace + 1;
    secondsOfMove = card.Play(Places()[oldPlace].Move);  // shows how the card comes from its old place
  }
  co_await Wait(secondsOfMove);  // until the last card has arrived
}

// The player can only buy what the first card offers.
bool EndlessPromotionViewModel::CanPurchase(const Card& card) const {
  const bool isPaying = _purchase && !_purchase->IsCompleted();
  if (!IsShowed() || isPaying) return false;

  // _firstIndex is the offer on the first card. After the last offer, this card can still be tapped while it
  // disappears.
  const bool isAnyLeft = !_cards.empty() && static_cast<std::size_t>(_firstIndex) < _offers.size();
  if (!isAnyLeft) return false;

  // CurrentIndex() is the offer that the player can take next. It changes with the purchase, and _firstIndex a little
  // later, when the cards begin to move.
  const bool isAlreadyTaken = CurrentIndex() != _firstIndex;
  const bool isFirstCard = &card == _cards.front().get();
  return isFirstCard && !isAlreadyTaken && !card.IsLocked();
}

void EndlessPromotionViewModel::Purchase(const Card& card) {
  if (!CanPurchase(card)) return;
  const Shared::OfferDescription& offer = *_offers[_firstIndex].OfferDescription;
  _purchase = _payments.Buy(offer);
  _analytics.SendOfferBuy(offer, _openSource);
}

// With a BeforeCloseInterval, the arrows between the cards disappear before the window does.
Awaiter<> EndlessPromotionViewModel::OnCloseClick() {
  if (Model().BeforeCloseInterval > 0) {
    for (const auto& card : _cards) {
      // A card that is still loading has no arrow yet.
      if (card->HasTemplateInstance()) card->Play(Card::AnimationType::ArrowHide);
    }
    co_await Wait(Model().BeforeCloseInterval);
  }
  Hide();
}

}  // namespace Zendrik::Game
