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
    ShowOffer();
    ShowBonus();
    FollowHighlight();
  }

 private:
  void ShowOffer() {
    ProductItemViewModel& item = ViewModel();
    ProductItemUIComponent& tile = Instance();
    tile.Owner().SetName(item.Model().Id());
    tile.Owner().SetActive(item.IsShown().Value());
    tile.ProductType->SetState(static_cast<int>(item.Category));  // energy looks different from supplies
    tile.ProductIcon->SetSprite(item.ProductIcon);
    Follow(item.FormattedCost, tile.ButtonTxt);
    Follow(item.Description, [&tile](const std::string& text) {
      tile.DescriptionTxt->SetText(text);
      tile.DescriptionTxt->Owner().SetActive(!text.empty());
    });
    Follow(item.Rewards, [&tile](const RewardUIDataList& rewards) {
      if (rewards.empty()) return;  // there is nothing to show
      tile.CounterIcon->SetSprite(rewards.front()->Icon);
      tile.CounterTxt->SetText(rewards.front()->FormattedValue());
    });
    OnClick(tile.BuyButton, [&item] { Forget(item.Purchase()); });
  }

  // Who buys the offer for the first time gets a bonus, such as 50 more supplies. DealCounter is this 50.
  void ShowBonus() {
    ProductItemUIComponent& tile = Instance();
    Follow(ViewModel().IsFirstPurchase, [&tile](bool isFirst) {
      constexpr int showsBonus = 0, hidesBonus = 1;  // the states in the template
      tile.FirstPurchaseStateGroup->SetState(isFirst ? showsBonus : hidesBonus);
    });
    Follow(ViewModel().DealCounter, tile.FirstPurchaseCounterTxt,
           [](std::int64_t bonus) { return std::to_string(bonus); });
  }

  // A highlight is a short animation of the item. For example, its icon sways. Despite its name, PurchaseAnimationEnd
  // is the same animation the other way round.
  void FollowHighlight() {
    ProductItemViewModel& item = ViewModel();
    ProductItemUIComponent& tile = Instance();
    Engine::Animation& highlight = *tile.Owner().Find<Engine::Animation>();
    Listen(item.PlayAnimation, [&](const bool& isReverted) {
      DataBinding::AnimationExtension::PlayFromStart(
          highlight, isReverted ? tile.PurchaseAnimationEnd : tile.PurchaseAnimationStart);
    });

    // When the store closes, go back to the first frame of the clip. There, the item looks as usual.
    Listen(item.ResetAnimationEvent,
           [&] { DataBinding::AnimationExtension::Reset(highlight, tile.PurchaseAnimationStart); });

    // The clip raises this in its middle. The next item with a bonus then plays its highlight.
    Listen(tile.OnNextItemAnimateEvent, [&item] { item.NextAnimationEvent.Call(); });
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

  // The first time that the player buys this offer, they get the product FirstTimePurchaseProduct, which gives more
  // than the usual one. After that, this product is no longer available.
  Shared::IUser& user = _store.User;
  const std::string& firstProduct = Model().FirstTimePurchaseProduct;
  IsFirstPurchase.SetValue(!firstProduct.empty() && user.GetProduct(firstProduct).IsAvailable.Value());
  if (!IsFirstPurchase.Value()) return;
  const std::int64_t usualAmount = FirstCounterOfProduct(user, Model().Product).Value;
  DealCounter.SetValue(FirstCounterOfProduct(user, firstProduct).Value - usualAmount);
}

Awaiter<> StoreOfferListViewModel::SetCategoryData(const std::vector<std::string>& offerIds) {
  std::vector<std::unique_ptr<ProductItemViewModel>> items;
  std::vector<Awaiter<>> loads;
  for (const std::string& id : offerIds) {
    const Shared::OfferDescription& offer = _store.User.Metadata().Offers.Get(id);
    items.push_back(std::make_unique<ProductItemViewModel>(offer, _store));
    loads.push_back(items.back()->Load());
  }
  for (const Awaiter<>& load : loads) co_await load;
  std::erase_if(items, [](const auto& item) { return !item->Look; });

  ProductItemViewModels = std::move(items);
  ChainHighlights();  // lets a short animation run from item to item
  Filled.Call();
}

// Every few seconds, the items with a bonus sway one after the other (the highlight). This lets each item follow the
// one before it, in the same direction: IsRevertedAnimation is true if they sway the other way round this time.
void StoreOfferListViewModel::ChainHighlights() {
  for (std::size_t i = 0; i < ProductItemViewModels.size(); ++i) {
    ProductItemViewModel& item = *ProductItemViewModels[i];
    Listen(item.NextAnimationEvent, [this, i, &item] { PlayAnimation(/*from=*/i + 1, item.IsRevertedAnimation); });
  }
}

// PlayAnimation lets a short animation run over the items that have a bonus for the first purchase.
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

  _remainingIntervalTime -= elapsed;
  if (_remainingIntervalTime > 0) return;
  _remainingIntervalTime = FirstPurchaseAnimationInterval;
  PlayOtherHighlight();  // highlights are short animations of the items
}

void StoreOfferListViewModel::PlayOtherHighlight() {
  if (ProductItemViewModels.empty()) return;
  // The items sway to the left and to the right in turn.
  const bool wasReverted = ProductItemViewModels.front()->IsRevertedAnimation;
  PlayAnimation(/*from=*/0, /*isReverted=*/!wasReverted);
}

// Lets a highlight, which is a short animation, run over the items that have a bonus for the first purchase, beginning
// with the item `from`. `isReverted` plays it the other way round.
void StoreOfferListViewModel::PlayAnimation(std::size_t from, bool isReverted) {
  if (!IsShown().Value()) return;  // the store has been closed meanwhile
  for (std::size_t i = from; i < ProductItemViewModels.size(); ++i) {
    ProductItemViewModel& item = *ProductItemViewModels[i];
    const bool hasBonus = item.IsFirstPurchase.Value();
    if (!hasBonus || !item.IsShown().Value()) continue;
    item.IsRevertedAnimation = isReverted;
    item.PlayAnimation.Call(isReverted);
    return;  // in the middle of this animation, the item calls this function again, for the items after it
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

  // The offers may have been loaded already. Otherwise, there are no items yet, and Filled is called later.
  CreateItems();
  Listen(ViewModel().Filled, [this] { CreateItems(); });

  // The analytics report that the player has scrolled. `Changed` is also raised when the list has just been shown, and
  // still lies at one of its ends, 0 or 1. So the ends don't count.
  Listen(Instance().ScrollRect->Changed, [this](Vector2 position) {
    constexpr float tolerance = 1e-4f;  // for rounding errors
    const bool isBetweenEnds = position.Y > tolerance && position.Y < 1 - tolerance;
    if (isBetweenEnds) ViewModel().OnScroll.Call();
  });
}

void StoreOfferListView::CreateItems() {
  for (const auto& item : ViewModel().ProductItemViewModels) {
    const bool isEnergy = item->Category == CategoryType::Energy;
    Engine::Object& list = isEnergy ? *Instance().EnergyContent : *Instance().ResourceContent;
    Engine::Object& tile = list.AddChild(Instance().Item->Clone());
    AddView<ProductItemView>(*item, *tile.Find<ProductItemUIComponent>());
  }
}

}  // namespace Zendrik::Game
