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
  RectTransformGroupReactivePropertyAsset ParentGroup;  // the places for the cards, from the first to the last
  VoidCommandAsset Close;
  // MotionInterval is how many seconds pass between two cards that move up. If BeforeCloseInterval isn't 0, the window
  // closes this many seconds after its arrows.
  float MotionInterval = 0.08f, BeforeCloseInterval = 0;

  using Self = EndlessPromotionModel;
  static constexpr Members<&Self::IsActive, &Self::Title, &Self::Banner, &Self::Timer, &Self::ParentGroup, &Self::Close,
                           &Self::MotionInterval, &Self::BeforeCloseInterval>
      DeclareFields;
};

// A window with a chain of offers, some of them free, that the player can only take one after the other. Each of the
// next few offers has a card, and only the first card is unlocked. When the player has taken the first card's offer and
// closed the reward screen, the other cards move up.
class EndlessPromotionViewModel : public BlurSingletonViewModel<EndlessPromotionModel> {
 public:
  EndlessPromotionViewModel(PaymentFacade& payments, UICommander& commander, Shared::IUser& user, BlurController& blur,
                            AnalyticsModel& analytics)
      : BlurSingletonViewModel(blur), _payments(payments), _commander(commander), _user(user), _analytics(analytics) {}
  ~EndlessPromotionViewModel() override { ClearBindings(); }

  // Opens the window, unless no offer is left or the time for them is over. Returns before the player has closed it.
  // `openSource` tells the analytics how the window was opened.
  Awaiter<> Setup(OfferCollectionModel& collection, OfferOpenSource openSource);

 protected:
  using Card = EndlessPromotionItemViewModel;

  struct Place {
    int Arrow;                 // the state of the arrow that leads from this card to the one before
    Card::AnimationType Move;  // the clip that moves a card from this place to the one before
  };

  virtual std::span<const Place> Places() const = 0;
  virtual std::unique_ptr<Card> CreateViewModelInstance(Engine::Rectangle& slot) const = 0;
  // Returns true if the cards jump in one after the other when the window opens.
  virtual bool JumpsIn() const = 0;

 private:
  bool ReleaseInstanceOnHide() const final { return true; }
  void HandleInstanceCreation() final;
  void HandleInstanceRelease() final { _cards.clear(); }
  int CurrentIndex() const;
  Engine::Rectangle& Slot(std::size_t place) const { return *Model().ParentGroup.Value().at(place); }
  // If the window closes, the coroutine that waits is cancelled, because the cards no longer exist.
  Awaiter<> Wait(float seconds) const;

  Awaiter<> FollowChain();
  Awaiter<> ShowPrices();
  Awaiter<> CreatePromotionItems();
  void ShowCard(Card& card, std::size_t place);
  Awaiter<> LetCardsJumpIn();
  Awaiter<> OnPromotionCollected();
  Awaiter<> BringBack(Card& card, std::size_t place);
  Awaiter<> MoveCardsUp(std::size_t count);
  Awaiter<> ShowArrows();
  Awaiter<> UnlockFirstCard();
  Awaiter<> OnCloseClick();
  bool CanPurchase(const Card& card) const;
  void Purchase(const Card& card);

  PaymentFacade& _payments;
  UICommander& _commander;
  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  OfferCollectionModel* _collection = nullptr;
  OfferOpenSource _openSource{};
  std::vector<OfferData> _offers;  // all offers of the collection
  std::vector<std::unique_ptr<Card>> _cards;
  int _firstIndex = 0;  // the index in _offers of the offer that the first card shows
  std::optional<Awaiter<PurchaseResult>> _purchase;
};

}  // namespace Zendrik::Game
