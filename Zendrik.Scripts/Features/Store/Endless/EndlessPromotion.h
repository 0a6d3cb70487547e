#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionItem.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentsManager.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class AnalyticsModel;
class OfferCollectionModel;
enum class OfferOpenSource;
class PaymentFacade;
class UICommander;

struct EndlessPromotionModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Title;
  SpriteReactivePropertyAsset Banner;
  TimeSpanReactivePropertyAsset Timer;
  RectTransformGroupReactivePropertyAsset ParentGroup;  // a slot for each card, in the order of the chain
  VoidCommandAsset Close;
  // Seconds: from one card's move to the next one's, and from the hiding of the arrows to that of the window.
  float MotionInterval = 0.08f, BeforeCloseInterval = 0;

  using Self = EndlessPromotionModel;
  static constexpr Members<&Self::IsActive, &Self::Title, &Self::Banner, &Self::Timer, &Self::ParentGroup, &Self::Close,
                           &Self::MotionInterval, &Self::BeforeCloseInterval>
      DeclareFields;
};

// Sells the offers of a collection strictly one after the other. Its cards follow the collection's index, once the
// reward screen of a purchase has gone; it closes when the collection is used up or over.
class EndlessPromotionViewModel : public BlurSingletonViewModel<EndlessPromotionModel> {
 public:
  EndlessPromotionViewModel(PaymentFacade& payments, UICommander& commander, Shared::IUser& user, BlurController& blur,
                            AnalyticsModel& analytics)
      : BlurSingletonViewModel(blur), _payments(payments), _commander(commander), _user(user), _analytics(analytics) {}
  ~EndlessPromotionViewModel() override { ClearBindings(); }

  // Loads the offers, and begins to show them if any is left.
  Awaiter<> Setup(OfferCollectionModel& collection, OfferOpenSource openSource);

 protected:
  using Card = EndlessPromotionItemViewModel;

  // Of the card at a place in the chain: its arrow, and the clip with which it gets to the place before.
  struct Place {
    int Arrow;
    Card::AnimationType Move;
  };

  virtual std::span<const Place> Places() const = 0;
  virtual std::unique_ptr<Card> CreateViewModelInstance(Engine::Rectangle& slot) const = 0;
  // Whether the cards come in one after the other, or are there with the window.
  virtual bool JumpsIn() const = 0;

 private:
  bool ReleaseInstanceOnHide() const final { return true; }
  void HandleInstanceCreation() final;
  void HandleInstanceRelease() final { _cards.clear(); }
  int CurrentIndex() const;
  Engine::Rectangle& Slot(std::size_t place) const { return *Model().ParentGroup.Value().at(place); }
  // Called off when the view is released, which takes the cards away.
  Awaiter<> Wait(float seconds) const;

  Awaiter<> FollowChain();
  Awaiter<> ShowPrices();
  Awaiter<> CreatePromotionItems();
  Awaiter<> OnPromotionCollected();
  Awaiter<> ShowArrows();
  Awaiter<> OnCloseClick();
  void Purchase(const Card& card);

  PaymentFacade& _payments;
  UICommander& _commander;
  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  OfferCollectionModel* _collection = nullptr;
  OfferOpenSource _openSource{};
  std::vector<OfferData> _offers;
  std::vector<std::unique_ptr<Card>> _cards;
  int _firstIndex = 0;  // of the first card's offer
  std::optional<Awaiter<PurchaseResult>> _purchase;
};

}  // namespace Zendrik::Game
