#pragma once

#include <vector>

#include "Engine/Geometry/Curve.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"

namespace Engine {
class Animation;
}

// Shows the cards of a pack as a row through which the player can scroll. The row has five places, called slots, and
// the card on the middle slot is the largest. The scroll position tells which card that is: 0 for the last card of the
// pack, 1 for the one before it, and so on.
namespace Zendrik::Game {

// A card that came out of a pack.
struct DrawnCard {
  const Shared::CollectionItemData* Item;
  bool IsDuplicate;  // the player had this card before
};

// One card in the row.
class CollectionCardsCardHolderMono : public Engine::InterfaceComponent {
 public:
  Ref<CollectionItemCardInformationUIView> Face;
  Ref<Engine::Image> Shade;      // makes the card darker the further it is from the middle
  Ref<Engine::Rectangle> Shine;  // a bright stripe that moves across the card while the player scrolls

  const Shared::CollectionItemData* ItemData = nullptr;
  bool IsDuplicate = false;
  int InitIndex = 0;  // the slot on which the card lies at the scroll position 0; below 0 if it is left of all slots
  int CardIndex = 0;  // 0 on the middle slot, -1 on the slots beside it, and so on
  // Where the card lies in the row, and how large it is there. Animations of the card begin or end there.
  Vector2 RestPosition;
  float RestScale = 1;

  void InitCard(const DrawnCard& card);
  void Place(Vector2 position, Vector2 scale) const;
  // 0 is the middle of the card, and 1 is a whole width of the card to the right.
  void SetHoloOffset(float offset) const;

  static void DeclareFields(Framework::Fields<CollectionCardsCardHolderMono> fields);
};

// The animation in which the cards fly out of the pack.
struct CollectionCardsInitAnimationActionMono : Engine::Component {
  float UpOffsetValue = 0;
  Curve LineAnimationUpOffset;

  // The larger `stagger` is, the larger is the distance between the cards.
  void UpdateCardInitAnimationView(const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from,
                                   float stagger, float time) const;

  using Self = CollectionCardsInitAnimationActionMono;
  static constexpr Members<&Self::UpOffsetValue, &Self::LineAnimationUpOffset> DeclareFields{};
};

// The animation in which the cards fly away when the player collects them. Each card stays at its target until the next
// pack is opened.
class CollectionCardsCardCollectActionMono : public Engine::Component {
 public:
  // Each target can have an animation, which is played whenever a card arrives there.
  Ref<Engine::Rectangle> CollectCardTarget, DuplicateCardTarget;
  Curve LineMoveAnimationCurve = Curve::Ease(), CardPathCurve, RotationCurve, SizeAnimationCurve,
        AdditionalSizeAnimationCurve;
  float PathCurveRangeValue = 0, RotationAngle = 0;

  // Chooses the card that AnimateCard moves.
  void AnimateCardCollect(CollectionCardsCardHolderMono& card);
  // `time` is 0 when the card still lies in the row, and 1 when it arrives at its target.
  void AnimateCard(float time);

  using Self = CollectionCardsCardCollectActionMono;
  static constexpr Members<&Self::CollectCardTarget, &Self::DuplicateCardTarget, &Self::LineMoveAnimationCurve,
                           &Self::CardPathCurve, &Self::RotationCurve, &Self::SizeAnimationCurve,
                           &Self::AdditionalSizeAnimationCurve, &Self::PathCurveRangeValue, &Self::RotationAngle>
      DeclareFields{};

 private:
  void MoveTo(const Engine::Rectangle& target, float time) const;
  void Turn(float time) const;

  Ref<CollectionCardsCardHolderMono> _card;
  float _swing = 0;  // how far the card leaves the straight line, and to which side: a random number from -1 to 1
};

// The cards fly out of the pack, then the player can scroll through them, and at last the cards fly away.
class CollectionCardsHolderMono : public Engine::InterfaceComponent {
 public:
  using Card = CollectionCardsCardHolderMono;

  // Raised with the card in the middle whenever the cards have moved, even if the card is still the same.
  Engine::Signal<Card&> CardSelected;
  // Raised for each card when it begins to fly away.
  Engine::Signal<> OnCardCollected;

  // Prepares the cards of the next pack, and hides them. The last card will lie in the middle.
  void Init(const std::vector<DrawnCard>& items);
  // Lets the cards fly out of the pack. Completes when the player can scroll.
  Framework::Awaiter<> PlayCardsAnimation();
  // Lets the cards fly away one after the other. Completes when the last one has arrived.
  Framework::Awaiter<> CollectCards();

  void Update() override;

  static void DeclareFields(Framework::Fields<CollectionCardsHolderMono> fields);

 private:
  Card& AddCard();
  void MoveCards();
  void DrawMiddleOnTop() const;
  void MoveToSlot(Card& card, float slot) const;
  Vector2 PositionOfSlot(float slot) const;
  std::vector<Ref<Card>> FlyingCards() const;
  void MoveStripeAcrossCards(float time);
  void Drag(float distance);
  float PositionOfFirstCard() const;
  float PositionOfNearestCard() const;
  Framework::Awaiter<> Align(float target, float seconds, std::function<void(float)> onStep = {});

  Ref<Card> _template;
  std::vector<Ref<Engine::Rectangle>> _cardPositions;
  Ref<Engine::Rectangle> _initAnimationPoint;
  Ref<CollectionCardsInitAnimationActionMono> _entry;
  Ref<CollectionCardsCardCollectActionMono> _collectController;
  Curve _cardAnimationCurve, _firstHoloEffectAnimationCurve = Curve::Ease();
  Vector2 _firstHoloEffectFromTo{-1, 1};
  float _initAnimationActionTime = 0.5f, _initAnimationCardOffsetTime = 0.1f, _firstHoloEffectAnimationTime = 0.4f;
  float _cardMinSize = 0.6f, _cardMinBrightness = 0.5f, _sensMult = 0.004f;
  float _finalizeAnimationTime = 0.15f, _collectAnimationTime = 0.4f, _collectSpeedUp = 0.04f, _fastAlignTime = 0.15f;

  std::vector<Ref<Card>> _cards;             // those in the row
  std::vector<Ref<Card>> _deactivatedCards;  // those that have flown away, and can be used for the next pack
  float _currentPositionValue = 0;           // the scroll position
  float _holoOffset = 0;                     // where the bright stripe is on the card in the middle
  bool _takesInput = false;
  std::optional<float> _touchedAt;  // where the player's finger was in the last frame, if it touched the screen
  Framework::Tasks _snap;           // moves the nearest card to the middle after the player has let go
};

}  // namespace Zendrik::Game
