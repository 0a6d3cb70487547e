#pragma once

#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Animation;
class ScrollView;
}  // namespace Engine

// The store's two lists of offers: one sells energy, and the other supplies. The player gets a bonus when they buy such
// an offer for the first time.
namespace Zendrik::Game {

enum class CategoryType { Resource, Energy };  // Resource means supplies

// An offer of energy or supplies in the store.
class ProductItemViewModel : public StoreOfferViewModel {
 public:
  ProductItemViewModel(const Shared::OfferDescription& offer, const StoreServices& store);

  const CategoryType Category;
  // IsFirstPurchase is true if the player would get the bonus for a first purchase now. DealCounter is how much more
  // energy or supplies the bonus gives.
  Property<bool> IsFirstPurchase;
  Property<std::int64_t> DealCounter;

  // Plays a highlight, which is a short animation of the item. For example, its icon sways. If the value is true, it
  // sways the other way round.
  Trigger1<bool> PlayAnimation;
  // Ends the highlight, and shows the item as usual.
  Trigger ResetAnimationEvent;
  // Called when the next item in the list should begin to play its highlight.
  Trigger NextAnimationEvent;
  bool IsRevertedAnimation = false;  // whether the last highlight was the one the other way round

  void UpdateView() override;

 private:
  bool IsOffered() const override;
};

// Every few seconds, a short animation (the highlight) runs from item to item, to show where the player would get the
// bonus for a first purchase.
class StoreOfferListViewModel : public ViewModel<> {
 public:
  explicit StoreOfferListViewModel(const StoreServices& store) : _store(store) {}

  std::vector<std::unique_ptr<ProductItemViewModel>> ProductItemViewModels;
  Trigger Filled;  // called when ProductItemViewModels has been filled
  Trigger OnScroll;
  float FirstPurchaseAnimationInterval = 0;  // the seconds between two runs of the highlight

  // Creates and loads the items for these offers.
  Awaiter<> SetCategoryData(const std::vector<std::string>& offerIds);
  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  // Call this in each frame while the store is open.
  void Update(float elapsed);

 private:
  void PlayAnimation(std::size_t from, bool isReverted);
  void ChainHighlights();
  void PlayOtherHighlight();

  const StoreServices _store;
  float _remainingIntervalTime = 0;  // the seconds until the highlight runs again
};

// How an offer of energy or supplies looks on the screen. Its object has a clip for each of the two highlights, named
// by PurchaseAnimationStart and PurchaseAnimationEnd. In the middle of these clips, NextItemAnimateEvent is called, so
// that the next offer begins to play its highlight.
struct ProductItemUIComponent : ViewComponent {
  Ref<DataBinding::StateElementBase> FirstPurchaseStateGroup;  // 0 if there is a bonus, otherwise 1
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
  Ref<Engine::Object> Item;  // the template for the items of both lists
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
