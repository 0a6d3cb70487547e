#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferList.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"

namespace Zendrik::Game {
namespace {

const Register<ProductItemUIComponent, StoreOfferListUIComponent> classes;

struct ProductItemView : ActivationView<ProductItemViewModel, ProductItemUIComponent> {
  using ActivationView::ActivationView;

  void BindViewModel() override {
    ProductItemViewModel& item = ViewModel();
    ProductItemUIComponent& tile = Instance();
    tile.Owner().SetName(item.Model().Id());
    tile.Owner().SetActive(item.IsShown().Value());
    tile.ProductType->SetState(static_cast<int>(item.Category));
    tile.ProductIcon->SetSprite(item.ProductIcon);
    Follow(item.FormattedCost, tile.ButtonTxt);
    Follow(item.Description, [&tile](const std::string& text) {
      tile.DescriptionTxt->SetText(text);
      tile.DescriptionTxt->Owner().SetActive(!text.empty());
    });
    Follow(item.Rewards, [&tile](const RewardUIDataList& rewards) {
      if (rewards.empty()) return;
      tile.CounterIcon->SetSprite(rewards.front()->Icon);
      tile.CounterTxt->SetText(rewards.front()->FormattedValue());
    });
    Follow(item.IsFirstPurchase, [&tile](bool isFirst) { tile.FirstPurchaseStateGroup->SetState(isFirst ? 0 : 1); });
    Follow(item.DealCounter, tile.FirstPurchaseCounterTxt, [](std::int64_t bonus) { return std::to_string(bonus); });
    OnClick(tile.BuyButton, [&item] { Forget(item.Purchase()); });

    Engine::Animation& highlight = *tile.Owner().Find<Engine::Animation>();
    Listen(item.PlayAnimation, [&](const bool& isSecond) {
      DataBinding::AnimationExtension::PlayFromStart(
          highlight, isSecond ? tile.PurchaseAnimationEnd : tile.PurchaseAnimationStart);
    });
    Listen(item.ResetAnimationEvent,
           [&] { DataBinding::AnimationExtension::Reset(highlight, tile.PurchaseAnimationStart); });
    Keep(tile.OnNextItemAnimateEvent.Listen(Hold<>([&item] { item.NextAnimationEvent.Call(); })));
  }
};

}  // namespace

ProductItemViewModel::ProductItemViewModel(const Shared::OfferDescription& offer, const StoreServices& store)
    : StoreOfferViewModel(offer, store),
      Category(FirstCounterOfProduct(store.User, offer.Product).CounterId == "energy" ? CategoryType::Energy
                                                                                      : CategoryType::Resource) {}

bool ProductItemViewModel::IsOffered() const {
  return _store.User.GetProduct(Model().Product).IsAvailable.Value() && StoreOfferViewModel::IsOffered();
}

void ProductItemViewModel::UpdateView() {
  StoreOfferViewModel::UpdateView();
  Shared::IUser& user = _store.User;
  const std::string& first = Model().FirstTimePurchaseProduct;
  IsFirstPurchase.SetValue(!first.empty() && user.GetProduct(first).IsAvailable.Value());
  if (!IsFirstPurchase.Value()) return;
  const std::int64_t usual = FirstCounterOfProduct(user, Model().Product).Value;
  DealCounter.SetValue(FirstCounterOfProduct(user, first).Value - usual);
}

Awaiter<> StoreOfferListViewModel::SetCategoryData(const std::vector<std::string>& offerIds) {
  std::vector<std::unique_ptr<ProductItemViewModel>> items;
  std::vector<Awaiter<>> loads;
  for (const std::string& id : offerIds) {
    loads.push_back(
        items.emplace_back(std::make_unique<ProductItemViewModel>(_store.User.Metadata().Offers.Get(id), _store))
            ->Load());
  }
  for (const Awaiter<>& load : loads) co_await load;
  ProductItemViewModels = std::move(items);
  for (std::size_t i = 0; i < ProductItemViewModels.size(); ++i) {
    ProductItemViewModel& item = *ProductItemViewModels[i];
    Listen(item.NextAnimationEvent, [this, i, &item] { PlayAnimation(i + 1, item.IsRevertedAnimation); });
  }
  Filled.Call();
}

Awaiter<> StoreOfferListViewModel::Activate() {
  co_await ViewModel::Activate();
  _remainingIntervalTime = FirstPurchaseAnimationInterval;
  for (const auto& item : ProductItemViewModels) item->ShowIfOffered();
  if (!ProductItemViewModels.empty()) PlayAnimation(0, ProductItemViewModels.front()->IsRevertedAnimation);
}

Awaiter<> StoreOfferListViewModel::Deactivate() {
  for (const auto& item : ProductItemViewModels) item->ResetAnimationEvent.Call();
  return ViewModel::Deactivate();
}

void StoreOfferListViewModel::Update(float elapsed) {
  for (const auto& item : ProductItemViewModels) item->ShowIfOffered();
  if ((_remainingIntervalTime -= elapsed) > 0) return;
  _remainingIntervalTime = FirstPurchaseAnimationInterval;
  if (!ProductItemViewModels.empty()) PlayAnimation(0, !ProductItemViewModels.front()->IsRevertedAnimation);
}

void StoreOfferListViewModel::PlayAnimation(std::size_t from, bool isReverted) {
  for (std::size_t i = from; i < ProductItemViewModels.size() && IsShown().Value(); ++i) {
    ProductItemViewModel& item = *ProductItemViewModels[i];
    if (!item.IsFirstPurchase.Value() || !item.IsShown().Value()) continue;
    item.IsRevertedAnimation = isReverted;
    return item.PlayAnimation.Call(isReverted);
  }
}

void ProductItemUIComponent::DeclareFields(Framework::Fields<ProductItemUIComponent> fields) {
  using Self = ProductItemUIComponent;
  Members<&Self::FirstPurchaseStateGroup, &Self::ProductType, &Self::FirstPurchaseCounterTxt, &Self::CounterTxt,
          &Self::DescriptionTxt, &Self::ButtonTxt, &Self::CounterIcon, &Self::ProductIcon, &Self::BuyButton,
          &Self::PurchaseAnimationStart, &Self::PurchaseAnimationEnd>()(fields);
}

void ProductItemUIComponent::DeclareMethods(Engine::Methods<ProductItemUIComponent> methods) {
  methods("NextItemAnimateEvent", &ProductItemUIComponent::NextItemAnimateEvent);
}

void StoreOfferListUIComponent::DeclareFields(Framework::Fields<StoreOfferListUIComponent> fields) {
  using Self = StoreOfferListUIComponent;
  Members<&Self::EnergyContent, &Self::ResourceContent, &Self::Item, &Self::ScrollRect,
          &Self::FirstPurchaseAnimationInterval>()(fields);
}

void StoreOfferListView::BindViewModel() {
  ViewModel().FirstPurchaseAnimationInterval = Instance().FirstPurchaseAnimationInterval;
  CreateItems();
  Listen(ViewModel().Filled, [this] { CreateItems(); });
  Keep(Instance().ScrollRect->Changed.Listen(Hold<Vector2>([this](Vector2 position) {
    constexpr float Margin = 1e-4f;
    if (position.Y > Margin && position.Y < 1 - Margin) ViewModel().OnScroll.Call();
  })));
}

void StoreOfferListView::CreateItems() {
  for (const auto& item : ViewModel().ProductItemViewModels) {
    Engine::Object& list =
        *(item->Category == CategoryType::Energy ? Instance().EnergyContent : Instance().ResourceContent);
    AddView<ProductItemView>(*item, *list.AddChild(Instance().Item->Clone()).Find<ProductItemUIComponent>());
  }
}

}  // namespace Zendrik::Game
