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

template <class TViewModel, class TComponent>
class OfferBaseView : public ActivationView<TViewModel, TComponent> {
 public:
  using ActivationView<TViewModel, TComponent>::ActivationView;

 protected:
  void BindViewModel() override {
    StoreOfferViewModel& offer = this->ViewModel();
    OfferBaseUIComponent& card = this->Instance();
    card.Owner().SetName(offer.Model().Id());
    card.Owner().SetActive(offer.IsShown().Value());
    card.Picture->SetSprite(offer.ProductIcon);
    this->Follow(offer.Title, card.Title);
    this->Follow(offer.Description, card.Description);
    this->Follow(offer.Rewards, [this, &card](const RewardUIDataList& rewards) {
      _items.Show(rewards, *card.ItemsContent, OfferRewardSize::Banner);
    });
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

}  // namespace

// After a purchase, one that can't be bought again is not shown either.
bool StoreOfferNViewModel::IsOffered() const {
  return StoreOfferViewModel::IsOffered() && (!_wasBought || Model().PurchaseRequirement->IsMet(_store.User));
}

StoreOfferGiftNViewModel::StoreOfferGiftNViewModel(const Shared::GiftOfferDescription& offer,
                                                   const StoreServices& store)
    : StoreOfferViewModel(offer, store), Timer(store.User.GetCounter(offer.Counter)) {}

bool StoreOfferGiftNViewModel::Tick() {
  Timer.Update();
  IsActiveTimerField.SetValue(Timer.TimeField.Value() > TimeSpan());
  return !IsActiveTimerField.Value() && IsOffered();
}

// A second tap would be refused, and the player told so.
Awaiter<> StoreOfferGiftNViewModel::Purchase() {
  if (std::exchange(_isTaking, true)) co_return;
  _store.Analytics.SendClickGift();
  co_await _store.Payments.Buy(Model());
  _isTaking = false;
}

Awaiter<> StoreBannersViewModel::Fill(const std::vector<std::string>& offerIds) {
  std::vector<std::unique_ptr<StoreOfferViewModel>> offers;
  std::vector<std::unique_ptr<StoreOfferGiftNViewModel>> gifts;
  for (const std::string& id : offerIds) {
    const Shared::OfferDescription& offer = _store.User.Metadata().Offers.Get(id);
    const auto* const gift = dynamic_cast<const Shared::GiftOfferDescription*>(&offer);
    StoreOfferViewModel& banner = gift ? *gifts.emplace_back(std::make_unique<StoreOfferGiftNViewModel>(*gift, _store))
                                       : *offers.emplace_back(std::make_unique<StoreOfferNViewModel>(offer, _store));
    co_await banner.Load();
    if (banner.Look->Type != OfferType::Store) gift ? gifts.pop_back() : offers.pop_back();
  }
  Banners = std::move(offers);
  for (auto& gift : gifts) {
    _gifts.push_back(gift.get());
    Banners.push_back(std::move(gift));
  }
  Filled.Call();
  Sort();
}

void StoreBannersViewModel::Sort() {
  std::ranges::stable_sort(Banners.begin(), Banners.end() - std::ssize(_gifts), {}, &StoreOfferViewModel::Cost);
  Sorted.Call();
}

int StoreBannersViewModel::TickGifts() {
  return static_cast<int>(std::ranges::count_if(_gifts, [](StoreOfferGiftNViewModel* gift) { return gift->Tick(); }));
}

void StoreBannersViewModel::Update() {
  std::vector<const StoreOfferViewModel*> pages;
  std::vector<OfferDotType> dots;
  for (const auto& banner : Banners) {
    banner->ShowIfOffered();
    if (!banner->IsShown().Value()) continue;
    const auto* const gift = dynamic_cast<const StoreOfferGiftNViewModel*>(banner.get());
    pages.push_back(banner.get());
    dots.push_back(gift && !gift->IsActiveTimerField.Value() ? OfferDotType::Gift : OfferDotType::Off);
  }
  const int current = std::max(std::min(CurrentIndexField.Value(), static_cast<int>(pages.size()) - 1), 0);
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
  CreateCards();
  Listen(ViewModel().Filled, [this] { CreateCards(); });
  Listen(ViewModel().Sorted, [this] {
    std::size_t place = 0;
    for (const auto& banner : ViewModel().Banners) {
      Instance().OfferContent->FindChild(banner->Model().Id())->SetSiblingIndex(place++);
    }
  });
  Follow(ViewModel().Dots, [this](const std::vector<OfferDotType>& dots) { ShowDots(dots); });
  Keep(Instance().Scroll->ChangeBannerIndex.Listen(
      Hold<int>([this](int page) { ViewModel().CurrentIndexField.SetValue(page); })));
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

void StoreBannersView::ShowDots(const std::vector<OfferDotType>& dots) const {
  Engine::Object& row = *Instance().DotsContent;
  while (row.Children().size() < dots.size()) row.AddChild(Instance().Dot->Clone());
  for (std::size_t i = 0; i < row.Children().size(); ++i) {
    Engine::Object& dot = *row.Children()[i];
    dot.SetActive(i < dots.size());
    if (i < dots.size()) dot.Find<DataBinding::StateElementBase>()->SetState(static_cast<int>(dots[i]));
  }
}

}  // namespace Zendrik::Game
