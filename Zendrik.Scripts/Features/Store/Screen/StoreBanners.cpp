/*
 * Builds the store's banners from a list of offer ids, keeps them current, and draws them. Fill
 * loads the banners, then raises Filled, on which the view clones a card for each banner, and
 * Sorted, on which it reorders these cards. Update hides or shows banners, and derives the dots
 * and the offer in view from the shown ones. A swipe goes the other way: the scroll reports a
 * page, the view stores it in CurrentIndexField, and the next Update reads it. The page numbers
 * match only while the cards lie in the order of Banners and hidden banners have inactive cards.
 */
#include "Zendrik.Scripts/Features/Store/Screen/StoreBanners.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/Screen/BannerScroll.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Register<OfferUIComponent, StoreOfferGiftUIComponent, StoreBannersUIComponent> classes;

// The base class for the two kinds of banners on the screen: offers that cost money, and free gifts.
template <class TViewModel, class TComponent>
class OfferBaseView : public ActivationView<TViewModel, TComponent> {
 public:
  using ActivationView<TViewModel, TComponent>::ActivationView;

 protected:
  void BindViewModel() override {
    StoreOfferViewModel& offer = this->ViewModel();
    OfferBaseUIComponent& card = this->Instance();
    // ArrangeCards finds the card by this name, so it has to stay the id of the offer.
    card.Owner().SetName(offer.Model().Id());
    card.Owner().SetActive(offer.IsShown().Value());
    card.Picture->SetSprite(offer.ProductIcon);
    this->Follow(offer.Title, card.Title);
    this->Follow(offer.Description, card.Description);
    this->Follow(offer.Rewards, [this, &card](const RewardUIDataList& rewards) {
      _items.Show(rewards, *card.ItemsContent, OfferRewardSize::Banner);
    });
    // Purchase is virtual: on a gift's card, this runs StoreOfferGiftNViewModel::Purchase.
    this->OnClick(card.PayButton, [&offer] { Forget(offer.Purchase()); });
  }

  void UnbindViewModel() override { _items.Clear(); }

 private:
  OfferRewardItems _items;
};

struct StoreOfferView : OfferBaseView<StoreOfferViewModel, OfferUIComponent> {
  using OfferBaseView::OfferBaseView;

  void BindViewModel() override {
    OfferBaseView::BindViewModel();
    Follow(ViewModel().FormattedCost, Instance().Price);
    FollowLimit(*this, ViewModel().Limit.get(), Instance().Limit);
  }
};

struct StoreOfferGiftView : OfferBaseView<StoreOfferGiftNViewModel, StoreOfferGiftUIComponent> {
  using OfferBaseView::OfferBaseView;

  void BindViewModel() override {
    OfferBaseView::BindViewModel();
    Follow(ViewModel().IsActiveTimerField, [this](bool waits) { Instance().OfferState->SetState(waits); });
    FollowTimer(*this, &ViewModel().Timer, Instance().Timer);
  }
};

// Looks only at the countdown, not at whether the gift is offered, so Update skips hidden banners
// before it asks. The answer is as recent as the last Tick.
bool CanTakeAsGift(const StoreOfferViewModel& banner) {
  const auto* const gift = dynamic_cast<const StoreOfferGiftNViewModel*>(&banner);
  return gift && !gift->IsActiveTimerField.Value();  // no countdown runs for it
}

}  // namespace

// A refusal by the base class is final. PurchaseRequirement is consulted here only once _wasBought
// is set; until then, the base class alone decides.
bool StoreOfferNViewModel::IsOffered() const {
  if (!StoreOfferViewModel::IsOffered()) return false;
  return !_wasBought || Model().PurchaseRequirement->IsMet(_store.User);
}

StoreOfferGiftNViewModel::StoreOfferGiftNViewModel(const Shared::GiftOfferDescription& offer,
                                                   const StoreServices& store)
    : StoreOfferViewModel(offer, store), Timer(store.User.GetCounter(offer.Counter)) {}

bool StoreOfferGiftNViewModel::Tick() {
  // Has to come before TimeField is read, or the result would lag behind by one call. With 3
  // seconds left, the field becomes true and the gift doesn't count as available; at exactly zero
  // the wait is over, and IsOffered decides.
  Timer.Update();
  const bool hasToWait = Timer.TimeField.Value() > TimeSpan();
  IsActiveTimerField.SetValue(hasToWait);
  return !hasToWait && IsOffered();
}

Awaiter<> StoreOfferGiftNViewModel::Purchase() {
  // Sent before the purchase, so the click is reported even if the purchase then fails.
  _store.Analytics.SendClickGift();
  co_await _store.Payments.Buy(Model());
}

// The ids are held by reference while the banners load one after the other, so the caller must
// keep the list alive until this has finished. Banners is filled only after the last load, so that
// Update never sees a half-loaded list. A banner that has no Look after loading is left out.
Awaiter<> StoreBannersViewModel::Fill(const std::vector<std::string>& offerIds) {
  std::vector<std::unique_ptr<StoreOfferViewModel>> offers;
  std::vector<std::unique_ptr<StoreOfferGiftNViewModel>> gifts;
  for (const std::string& id : offerIds) {
    // Create the banner and load it. Only then is it known whether the offer is meant for the store (OfferType).
    const Shared::OfferDescription& offer = _store.User.Metadata().Offers.Get(id);
    if (const auto* const giftOffer = dynamic_cast<const Shared::GiftOfferDescription*>(&offer)) {
      auto gift = std::make_unique<StoreOfferGiftNViewModel>(*giftOffer, _store);
      co_await gift->Load();
      if (gift->Look && gift->Look->Type == OfferType::Store) gifts.push_back(std::move(gift));
    } else {
      auto banner = std::make_unique<StoreOfferNViewModel>(offer, _store);
      co_await banner->Load();
      if (banner->Look && banner->Look->Type == OfferType::Store) offers.push_back(std::move(banner));
    }
  }

  // The gifts come last. _gifts also lists them, because their countdowns have to be updated.
  Banners = std::move(offers);
  for (auto& gift : gifts) {
    // The pointer must be taken before the move, which leaves `gift` empty. It stays valid
    // afterwards, because the move hands over ownership but leaves the object where it is.
    _gifts.push_back(gift.get());
    Banners.push_back(std::move(gift));
  }
  Filled.Call();  // StoreBannersView then creates the banners on the screen
  Sort();         // by their price, and also on the screen; the gifts stay at the end
}

void StoreBannersViewModel::Sort() {
  // Relies on the gifts being the last banners, as many as _gifts lists. With 5 banners and 2
  // gifts, only places 0 to 2 are sorted. Offers of equal cost keep their order.
  const auto firstGift = Banners.end() - std::ssize(_gifts);
  std::ranges::stable_sort(Banners.begin(), firstGift, {}, &StoreOfferViewModel::Cost);
  Sorted.Call();
}

int StoreBannersViewModel::TickGifts() {
  int available = 0;
  for (StoreOfferGiftNViewModel* gift : _gifts) {
    if (gift->Tick()) ++available;
  }
  return available;
}

// Suppose that the banners are an offer, a hidden offer and a gift that can be taken. Then there
// are two pages, with the dots Off and Gift. If CurrentIndexField is still 2, it becomes 1, and On
// replaces Gift, since the page in view takes precedence.
void StoreBannersViewModel::Update() {
  std::vector<const StoreOfferViewModel*> pages;
  std::vector<OfferDotType> dots;
  for (const auto& banner : Banners) {
    banner->ShowIfOffered();
    if (!banner->IsShown().Value()) continue;
    pages.push_back(banner.get());
    dots.push_back(CanTakeAsGift(*banner) ? OfferDotType::Gift : OfferDotType::Off);
  }

  // The page in view may no longer exist.
  const int lastPage = static_cast<int>(pages.size()) - 1;
  // Without pages, lastPage is -1, and std::clamp must not be called with an upper bound below the
  // lower one.
  const int current = pages.empty() ? 0 : std::clamp(CurrentIndexField.Value(), 0, lastPage);
  if (!dots.empty()) dots[current] = OfferDotType::On;
  CurrentIndexField.SetValue(current);
  Dots.SetValue(std::move(dots));
  OfferInView.SetValue(pages.empty() ? nullptr : &pages[current]->Model());
}

void OfferBaseUIComponent::DeclareFields(Framework::Fields<OfferBaseUIComponent> fields) {
  using Self = OfferBaseUIComponent;
  Members<&Self::Picture, &Self::Title, &Self::Description, &Self::ItemsContent, &Self::PayButton>()(fields);
}

void OfferUIComponent::DeclareFields(Framework::Fields<OfferUIComponent> fields) {
  MembersAfter<OfferBaseUIComponent, &OfferUIComponent::Price, &OfferUIComponent::Limit>()(fields);
}

void StoreOfferGiftUIComponent::DeclareFields(Framework::Fields<StoreOfferGiftUIComponent> fields) {
  using Self = StoreOfferGiftUIComponent;
  MembersAfter<OfferBaseUIComponent, &Self::Timer, &Self::OfferState>()(fields);
}

void StoreBannersUIComponent::DeclareFields(Framework::Fields<StoreBannersUIComponent> fields) {
  using Self = StoreBannersUIComponent;
  Members<&Self::OfferContent, &Self::DotsContent, &Self::Scroll, &Self::Offer, &Self::Gift, &Self::Dot>()(fields);
}

void StoreBannersView::BindViewModel() {
  // The offers may have been loaded already. Otherwise, there are no banners yet, and Filled is called later.
  CreateCards();
  Listen(ViewModel().Filled, [this] { CreateCards(); });
  Listen(ViewModel().Sorted, [this] { ArrangeCards(); });
  Follow(ViewModel().Dots, [this](const std::vector<OfferDotType>& dots) { ShowDots(dots); });
  Listen(Instance().Scroll->ChangeBannerIndex, [this](int page) { ViewModel().CurrentIndexField.SetValue(page); });
}

void StoreBannersView::CreateCards() {
  for (const auto& banner : ViewModel().Banners) {
    auto* const gift = dynamic_cast<StoreOfferGiftNViewModel*>(banner.get());
    Engine::Object& card = Instance().OfferContent->AddChild((gift ? Instance().Gift : Instance().Offer)->Clone());
    if (gift) {
      AddView<StoreOfferGiftView>(*gift, *card.Find<StoreOfferGiftUIComponent>());
    } else {
      AddView<StoreOfferView>(*banner, *card.Find<OfferUIComponent>());
    }
  }
}

// Places the cards from front to back, so that a later move doesn't disturb the places already
// given. Each banner must have its card by now, which is why Fill raises Filled before it sorts.
void StoreBannersView::ArrangeCards() const {
  std::size_t place = 0;
  for (const auto& banner : ViewModel().Banners) {
    // The name of the banner's object is the id of its offer.
    Instance().OfferContent->FindChild(banner->Model().Id())->SetSiblingIndex(place);
    ++place;
  }
}

// Dots are added when needed but never removed. If 5 banners shrink to 3, the last two dots are
// switched off, and they are used again when the number grows. The row must hold nothing but dots,
// because its children are counted.
void StoreBannersView::ShowDots(const std::vector<OfferDotType>& dots) const {
  Engine::Object& row = *Instance().DotsContent;
  while (row.Children().size() < dots.size()) row.AddChild(Instance().Dot->Clone());
  for (std::size_t i = 0; i < row.Children().size(); ++i) {
    Engine::Object& dot = *row.Children()[i];
    const bool isNeeded = i < dots.size();
    dot.SetActive(isNeeded);
    // The enum's value is the state's number: On is 0, Off is 1 and Gift is 2. Reordering
    // OfferDotType would therefore require the same change in the template.
    if (isNeeded) dot.Find<DataBinding::StateElementBase>()->SetState(static_cast<int>(dots[i]));
  }
}

}  // namespace Zendrik::Game
