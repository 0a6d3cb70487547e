#pragma once

#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Animation;
class ScrollView;
}  // namespace Engine

// The store's lists of energy and of supplies.
namespace Zendrik::Game {

enum class CategoryType { Resource, Energy };

class ProductItemViewModel : public StoreOfferViewModel {
 public:
  ProductItemViewModel(const Shared::OfferDescription& offer, const StoreServices& store);

  const CategoryType Category;
  // While the offer's product for the first time is there, and what that gives more.
  Property<bool> IsFirstPurchase;
  Property<std::int64_t> DealCounter;

  // With true, the second of its two highlights.
  Trigger1<bool> PlayAnimation;
  Trigger ResetAnimationEvent;
  // The highlight is far enough for the next item to begin its own.
  Trigger NextAnimationEvent;
  bool IsRevertedAnimation = false;

  void UpdateView() override;

 private:
  bool IsOffered() const override;
};

// A highlight runs down the items that still have their bonus, again and again.
class StoreOfferListViewModel : public ViewModel<> {
 public:
  explicit StoreOfferListViewModel(const StoreServices& store) : _store(store) {}

  std::vector<std::unique_ptr<ProductItemViewModel>> ProductItemViewModels;
  Trigger Filled;
  // Between the ends of the list.
  Trigger OnScroll;
  float FirstPurchaseAnimationInterval = 0;

  Awaiter<> SetCategoryData(const std::vector<std::string>& offerIds);
  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Update(float elapsed);

 private:
  // That of the first such item from this one on.
  void PlayAnimation(std::size_t from, bool isReverted);

  const StoreServices _store;
  float _remainingIntervalTime = 0;
};

// The clips of the highlight play on its object, and call it.
struct ProductItemUIComponent : ViewComponent {
  Ref<DataBinding::StateElementBase> FirstPurchaseStateGroup;  // 0 with the bonus
  Ref<DataBinding::StateElementBase> ProductType;
  Ref<Engine::Text> FirstPurchaseCounterTxt, CounterTxt, DescriptionTxt, ButtonTxt;
  Ref<Engine::Image> CounterIcon, ProductIcon;
  Ref<Engine::Button> BuyButton;
  std::string PurchaseAnimationStart = "Start", PurchaseAnimationEnd = "End";

  Engine::Signal<> OnNextItemAnimateEvent;
  void NextItemAnimateEvent() { OnNextItemAnimateEvent.Raise(); }

  static void DeclareFields(Framework::Fields<ProductItemUIComponent> fields);
  static void DeclareMethods(Engine::Methods<ProductItemUIComponent> methods);
};

struct StoreOfferListUIComponent : ViewComponent {
  Ref<Engine::Object> EnergyContent, ResourceContent;
  Ref<Engine::Object> Item;  // a template
  Ref<Engine::ScrollView> ScrollRect;
  float FirstPurchaseAnimationInterval = 4;

  static void DeclareFields(Framework::Fields<StoreOfferListUIComponent> fields);
};

class StoreOfferListView : public View<StoreOfferListViewModel, StoreOfferListUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void CreateItems();
};

}  // namespace Zendrik::Game
