#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

namespace Zendrik::Shared {
struct GiftOfferDescription;
}
namespace DataBinding {
class StateElementBase;
}

// The strip of banners at the top of the store, with a dot for each.
namespace Zendrik::Game {

class BannerScrollMonoComponent;

class StoreOfferNViewModel : public StoreOfferViewModel {
 public:
  StoreOfferNViewModel(const Shared::OfferDescription& offer, const StoreServices& store)
      : StoreOfferViewModel(offer, store) {
    AudioContainerKey = "store_offer_audio";
  }

 private:
  bool IsOffered() const override;
};

class StoreOfferGiftNViewModel : public StoreOfferViewModel {
 public:
  StoreOfferGiftNViewModel(const Shared::GiftOfferDescription& offer, const StoreServices& store);

  TimerCounterModel Timer;
  // While it is waited for.
  Property<bool> IsActiveTimerField;

  // Whether it can be taken.
  bool Tick();
  Awaiter<> Purchase() override;

 private:
  bool _isTaking = false;
};

enum class OfferDotType { On, Off, Gift };

class StoreBannersViewModel : public ViewModel<> {
 public:
  explicit StoreBannersViewModel(const StoreServices& store) : _store(store) {}

  // From the cheapest up, then the gifts. Those that are shown are the pages.
  std::vector<std::unique_ptr<StoreOfferViewModel>> Banners;
  Trigger Filled, Sorted;
  Property<int> CurrentIndexField;
  Property<std::vector<OfferDotType>> Dots;
  // Null without pages.
  Property<const Shared::OfferDescription*> OfferInView;

  // Leaves out the offers whose looks are not meant for the store.
  Awaiter<> Fill(const std::vector<std::string>& offerIds);
  // For prices that have come since the fill.
  void Sort();
  // In each frame, also of the closed store: how many gifts can be taken.
  int TickGifts();
  void Update();

 private:
  const StoreServices _store;
  std::vector<StoreOfferGiftNViewModel*> _gifts;
};

struct OfferBaseUIComponent : ViewComponent {
  Ref<Engine::Image> Picture;
  Ref<Engine::Text> Title, Description;
  Ref<Engine::Object> ItemsContent;
  Ref<Engine::Button> PayButton;

  static void DeclareFields(Framework::Fields<OfferBaseUIComponent> fields);
};

struct OfferUIComponent : OfferBaseUIComponent {
  Ref<Engine::Text> Price, Limit;

  static void DeclareFields(Framework::Fields<OfferUIComponent> fields);
};

struct StoreOfferGiftUIComponent : OfferBaseUIComponent {
  Ref<TimerView> Timer;
  Ref<DataBinding::StateElementBase> OfferState;  // 1 while it is waited for

  static void DeclareFields(Framework::Fields<StoreOfferGiftUIComponent> fields);
};

struct StoreBannersUIComponent : ViewComponent {
  Ref<Engine::Object> OfferContent, DotsContent;
  Ref<BannerScrollMonoComponent> Scroll;
  // Templates. The states of a dot are those of OfferDotType.
  Ref<Engine::Object> Offer, Gift, Dot;

  static void DeclareFields(Framework::Fields<StoreBannersUIComponent> fields);
};

class StoreBannersView : public View<StoreBannersViewModel, StoreBannersUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void CreateCards();
  void ShowDots(const std::vector<OfferDotType>& dots) const;
};

}  // namespace Zendrik::Game
