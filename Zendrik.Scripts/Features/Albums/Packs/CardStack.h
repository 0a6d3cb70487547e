#pragma once

#include <vector>

#include "Engine/Geometry/Curve.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"

namespace Engine {
class Animation;
}

// The cards of one pack on a row of slots. One number, the scroll position, places them all: at 0 the last card lies on
// the middle slot, and each step up brings the one before it there.
namespace Zendrik::Game {

struct DrawnCard {
  const Shared::CollectionItemData* Item;
  bool IsDuplicate;
};

class CollectionCardsCardHolderMono : public Engine::InterfaceComponent {
 public:
  Ref<CollectionItemCardInformationUIView> Face;
  Ref<Engine::Image> Shade;      // darkens it away from the middle
  Ref<Engine::Rectangle> Shine;  // a stripe that wanders over it as it moves

  const Shared::CollectionItemData* ItemData = nullptr;
  bool IsDuplicate = false;
  int InitIndex = 0;  // its slot at the scroll position 0
  int CardIndex = 0;  // 0 in the middle, and one less for each slot further out
  Vector2 RestPosition;
  float RestScale = 1;

  void InitCard(const DrawnCard& card);
  void Place(Vector2 position, Vector2 scale) const;
  // In widths of the card, from its middle.
  void SetHoloOffset(float offset) const;

  static void DeclareFields(Framework::Fields<CollectionCardsCardHolderMono> fields);
};

// How the cards come out of the pack.
struct CollectionCardsInitAnimationActionMono : Engine::Component {
  float UpOffsetValue = 0;
  Curve LineAnimationUpOffset;

  // The top card is the first; each leaves later than the one before, the more so the greater the stagger.
  void UpdateCardInitAnimationView(const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from,
                                   float stagger, float time) const;

  using Self = CollectionCardsInitAnimationActionMono;
  static constexpr Members<&Self::UpOffsetValue, &Self::LineAnimationUpOffset> DeclareFields{};
};

// How they fly away: new ones to one target, duplicates to another. They stay there until the next pack.
class CollectionCardsCardCollectActionMono : public Engine::Component {
 public:
  Ref<Engine::Rectangle> CollectCardTarget, DuplicateCardTarget;  // one with a clip plays it as a card arrives
  Curve LineMoveAnimationCurve = Curve::Ease(), CardPathCurve, RotationCurve, SizeAnimationCurve,
        AdditionalSizeAnimationCurve;
  float PathCurveRangeValue = 0, RotationAngle = 0;

  void AnimateCardCollect(CollectionCardsCardHolderMono& card);
  void AnimateCard(float time);

  using Self = CollectionCardsCardCollectActionMono;
  static constexpr Members<&Self::CollectCardTarget, &Self::DuplicateCardTarget, &Self::LineMoveAnimationCurve,
                           &Self::CardPathCurve, &Self::RotationCurve, &Self::SizeAnimationCurve,
                           &Self::AdditionalSizeAnimationCurve, &Self::PathCurveRangeValue, &Self::RotationAngle>
      DeclareFields{};

 private:
  Ref<CollectionCardsCardHolderMono> _card;
  float _swing = 0;  // from -1 to 1
};

// The player drags through the cards, between their coming out and their collecting.
class CollectionCardsHolderMono : public Engine::InterfaceComponent {
 public:
  using Card = CollectionCardsCardHolderMono;

  Engine::Signal<Card&> CardSelected;  // for one in the middle, whenever the cards are moved
  Engine::Signal<> OnCardCollected;

  // The last is shown first. All are hidden.
  void Init(const std::vector<DrawnCard>& items);
  Framework::Awaiter<> PlayCardsAnimation();
  Framework::Awaiter<> CollectCards();

  void Update() override;

  static void DeclareFields(Framework::Fields<CollectionCardsHolderMono> fields);

 private:
  void MoveCards();
  // Scrolls there, and tells the share of the way in each frame.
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

  std::vector<Ref<Card>> _cards, _deactivatedCards;
  float _currentPositionValue = 0, _holoOffset = 0;
  bool _takesInput = false;
  std::optional<float> _touchedAt;
  Framework::Tasks _snap;
};

}  // namespace Zendrik::Game
