#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

namespace Zendrik::Shared {
struct GiftOfferDescription;
}
namespace DataBinding {
class StateElementBase;
}

// The banners at the top of the store. One banner is in view at a time, and the player swipes to see the others. Below
// the banners is a row of dots, one for each banner.
namespace Zendrik::Game {

class BannerScrollMonoComponent;

// A banner that sells an offer.
class StoreOfferNViewModel : public StoreOfferViewModel {
 public:
  StoreOfferNViewModel(const Shared::OfferDescription& offer, const StoreServices& store)
      : StoreOfferViewModel(offer, store) {
    AudioContainerKey = "store_offer_audio";
  }

 private:
  bool IsOffered() const override;
};

// A banner with a free gift. When the player has taken the gift, a countdown begins, and then they can take it again.
class StoreOfferGiftNViewModel : public StoreOfferViewModel {
 public:
  StoreOfferGiftNViewModel(const Shared::GiftOfferDescription& offer, const StoreServices& store);

  TimerCounterModel Timer;
  // True while the player still has to wait for the gift.
  Property<bool> IsActiveTimerField;

  // Updates the countdown, and returns whether the player can take the gift now.
  bool Tick();
  Awaiter<> Purchase() override;
};

// How the dot of a banner is drawn: On for the banner in view, Gift for a gift that the player can take, or Off.
enum class OfferDotType { On, Off, Gift };

class StoreBannersViewModel : public ViewModel<> {
 public:
  explicit StoreBannersViewModel(const StoreServices& store) : _store(store) {}

  // All banners: first those that cost money, from the cheapest to the most expensive, then the gifts. Some may be
  // hidden, because their offers can't be bought now.
  std::vector<std::unique_ptr<StoreOfferViewModel>> Banners;
  Trigger Filled, Sorted;
  // Which banner is in view. Hidden banners don't count.
  Property<int> CurrentIndexField;
  // A dot for each banner that isn't hidden.
  Property<std::vector<OfferDotType>> Dots;
  // Null if all banners are hidden.
  Property<const Shared::OfferDescription*> OfferInView;

  // Leaves out the offers that aren't meant for the store (OfferType).
  Awaiter<> Fill(const std::vector<std::string>& offerIds);
  // Call this when the shop's prices may have changed.
  void Sort();
  // Updates the countdowns of the gifts, and returns how many gifts the player can take now. Call this in each frame,
  // even while the store is closed.
  int TickGifts();
  // Shows only the banners whose offers can be bought now. Call this in each frame while the store is open.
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
  Ref<DataBinding::StateElementBase> OfferState;  // 1 while the player has to wait for the gift, otherwise 0

  static void DeclareFields(Framework::Fields<StoreOfferGiftUIComponent> fields);
};

struct StoreBannersUIComponent : ViewComponent {
  Ref<Engine::Object> OfferContent, DotsContent;
  Ref<BannerScrollMonoComponent> Scroll;
  // Templates for the banners and the dots. A dot has a state for each OfferDotType.
  Ref<Engine::Object> Offer, Gift, Dot;

  static void DeclareFields(Framework::Fields<StoreBannersUIComponent> fields);
};

class StoreBannersView : public View<StoreBannersViewModel, StoreBannersUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void CreateCards();
  void ArrangeCards() const;
  void ShowDots(const std::vector<OfferDotType>& dots) const;
};

}  // namespace Zendrik::Game
