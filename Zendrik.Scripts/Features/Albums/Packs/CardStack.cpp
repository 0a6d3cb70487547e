#include "Zendrik.Scripts/Features/Albums/Packs/CardStack.h"

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {

namespace {

using Stack = CollectionCardsHolderMono;
using Framework::Awaiter;

const Engine::Register<CollectionCardsCardHolderMono, CollectionCardsInitAnimationActionMono,
                       CollectionCardsCardCollectActionMono, Stack>
    classes;

float Clamp01(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}

Awaiter<> OverSeconds(float seconds, std::function<void(float)> onStep) {
  for (float elapsed = Engine::Time::Delta(); elapsed < seconds; elapsed += Engine::Time::Delta()) {
    onStep(elapsed / seconds);
    co_await Engine::NextFrame();
  }
  onStep(1);
}

// The cards fly out of the pack one behind the other. Returns how far a card has come on its way from the pack (0) to
// the row (1). `timeOfCardBefore` says the same about the card that flies in front of it. The larger `stagger` is, the
// further the card lags behind.
float TimeOfNextCard(float timeOfCardBefore, int cardsAhead, float stagger) {
  const float delay = stagger * static_cast<float>(2 + cardsAhead);
  const float speed = 3 * stagger + 1;  // above 1: each card is faster than the one before it
  return Clamp01(timeOfCardBefore * speed - delay);
}

}  // namespace

void CollectionCardsCardHolderMono::InitCard(const DrawnCard& card) {
  ItemData = card.Item;
  IsDuplicate = card.IsDuplicate;
  Face->SetCard(card.Item->Description);
  Face->SetCollectedCount(1);    // so the card has no badge with the number of duplicates
  Owner().SetLocalRotation({});  // it may have turned when it flew away from an earlier pack
  Owner().SetActive(false);      // until it flies out of the pack
}

void CollectionCardsCardHolderMono::Place(Vector2 position, Vector2 scale) const {
  Rectangle().SetPosition(position);
  Owner().SetLocalScale({scale.X, scale.Y, 1});
}

void CollectionCardsCardHolderMono::SetHoloOffset(float offset) const {
  Shine->SetPosition({offset * Rectangle().Size().X, 0});
}

void CollectionCardsCardHolderMono::DeclareFields(Framework::Fields<CollectionCardsCardHolderMono> fields) {
  using Self = CollectionCardsCardHolderMono;
  Members<&Self::Face, &Self::Shade, &Self::Shine>()(fields);
}

// Places the cards on their way from the pack (`from`) to the row. `time` goes from 0 to 1. At 1, the last cards may
// still lag behind. PlayCardsAnimation then puts them into the row.
void CollectionCardsInitAnimationActionMono::UpdateCardInitAnimationView(
    const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from, float stagger, float time) const {
  float cardTime = time;  // how far a card has come: 0 is in the pack, and 1 in the row
  for (const auto& card : cards) {
    const int cardsAhead = -card->CardIndex;  // CardIndex is 0 for the first card, -1 for the second one, and so on

    // Each card is a little behind the one in front of it. The more cards are ahead, the greater is this distance.
    cardTime = TimeOfNextCard(cardTime, cardsAhead, stagger);

    const Vector2 onStraightLine = Engine::Lerp(from, card->RestPosition, cardTime);
    const Vector2 up{0, LineAnimationUpOffset.At(cardTime) * UpOffsetValue};
    const float scale = std::max(card->RestScale * cardTime, 0.01f);
    card->Place(onStraightLine + up, {scale, scale});
  }
}

// Called when the player collects a card, before it flies away. AnimateCard then chooses where it flies.
void CollectionCardsCardCollectActionMono::AnimateCardCollect(CollectionCardsCardHolderMono& card) {
  _card = card;                                 // AnimateCard moves it in each frame
  _swing = Engine::Random::Range(-1.0f, 1.0f);  // each card flies in another arc

  // While the card turns in flight, the bright stripe on it would stick out beyond its edges. So move the stripe far
  // away, where the player can't see it.
  constexpr float cardWidthsAway = 4;
  card.SetHoloOffset(cardWidthsAway);
}

void CollectionCardsCardCollectActionMono::AnimateCard(float time) {
  const Engine::Rectangle& target = _card->IsDuplicate ? *DuplicateCardTarget : *CollectCardTarget;
  MoveTo(target, time);
  Turn(time);

  const bool hasArrived = time == 1;
  auto* const targetAnimation = target.Owner().Find<Engine::Animation>();
  if (hasArrived && targetAnimation) {
    targetAnimation->Stop();
    targetAnimation->Play();
  }
}

// `time` is 0 in the row, and 1 at the target.
void CollectionCardsCardCollectActionMono::MoveTo(const Engine::Rectangle& target, float time) const {
  const Vector2 onStraightLine = Engine::Lerp(_card->RestPosition, target.Position(), LineMoveAnimationCurve.At(time));

  // The card flies in an arc beside the straight line: a duplicate to the left or right of it, and a new card above or
  // below it. _swing, a random number from -1 to 1, makes each arc different.
  const float distance = _swing * PathCurveRangeValue * CardPathCurve.At(time);
  const Vector2 aside = _card->IsDuplicate ? Vector2{distance, 0} : Vector2{0, distance};

  const float height = _card->RestScale * SizeAnimationCurve.At(time);
  const float width = height * (1 + AdditionalSizeAnimationCurve.At(time));
  _card->Place(onStraightLine + aside, {width, height});
}

// The further a card leaves the straight line, the more it turns.
void CollectionCardsCardCollectActionMono::Turn(float time) const {
  const float turn = _card->IsDuplicate ? _swing : -_swing;
  const float angle = turn * RotationAngle * RotationCurve.At(time);
  _card->Owner().SetLocalRotation(Engine::Rotation::FromEuler({0, 0, angle}));
}

// PlayCardsAnimation shows the cards later.
void Stack::Init(const std::vector<DrawnCard>& items) {
  _snap.Stop();
  _takesInput = false;                     // the player can't scroll until the cards have come out of the pack
  _currentPositionValue = 0;               // scrolls to the last card
  _holoOffset = _firstHoloEffectFromTo.X;  // the bright stripe, which later moves across the cards, is beside them

  // AddCard uses the cards of the previous pack again.
  for (const Ref<Card>& card : std::exchange(_cards, {})) _deactivatedCards.push_back(card);
  for (const Ref<Card>& card : _deactivatedCards) card->Owner().SetActive(false);

  // The row has five slots, from 0 to 4. The last card lies in the middle, on slot 2, and the others to the left of it.
  // Slots below 0 don't exist: cards with such a number are hidden behind the card on slot 0.
  const int middleSlot = (static_cast<int>(_cardPositions.size()) - 1) / 2;
  const int cardsBeforeLast = static_cast<int>(items.size()) - 1;
  int slot = middleSlot - cardsBeforeLast;
  for (const DrawnCard& item : items) {
    Card& card = AddCard();
    card.InitCard(item);
    card.InitIndex = slot;
    ++slot;
  }
}

Stack::Card& Stack::AddCard() {
  Ref<Card> card;
  if (!_deactivatedCards.empty()) {
    card = _deactivatedCards.back();  // left from an earlier pack
    _deactivatedCards.pop_back();
  } else {
    Engine::Object& row = *_template->Owner().Parent();
    card = row.AddChild(_template->Owner().Clone()).Find<Card>();
  }
  _cards.push_back(card);
  return *card;
}

void Stack::MoveCards() {
  for (const Ref<Card>& card : _cards) {
    // The scroll position is the number of slots by which the row has moved to the right since Init.
    const float slot = static_cast<float>(card->InitIndex) + _currentPositionValue;
    MoveToSlot(*card, slot);
    const bool isInMiddle = card->CardIndex == 0;  // MoveToSlot has set CardIndex
    if (isInMiddle) CardSelected.Raise(*card);     // the screen shows the name of this card
  }
  DrawMiddleOnTop();
}

void Stack::DrawMiddleOnTop() const {
  // CardIndex is 0 in the middle, -1 beside it, -2 further out.
  std::vector<Ref<Card>> inDrawingOrder = _cards;
  std::ranges::stable_sort(inDrawingOrder, {}, [](const Ref<Card>& card) { return card->CardIndex; });
  for (std::size_t i = 0; i < inDrawingOrder.size(); ++i) inDrawingOrder[i]->Owner().SetSiblingIndex(i);
}

// The slot 1.5 is halfway from slot 1 to slot 2.
Vector2 Stack::PositionOfSlot(float slot) const {
  const auto positionOfWhole = [this](float wholeSlot) {
    const float lastSlot = static_cast<float>(_cardPositions.size() - 1);
    return _cardPositions[static_cast<std::size_t>(std::clamp(wholeSlot, 0.0f, lastSlot))]->Position();
  };
  const float slotBefore = std::floor(slot);
  return Engine::Lerp(positionOfWhole(slotBefore), positionOfWhole(slotBefore + 1), slot - slotBefore);
}

// The row has five slots: 0 is on the left, 2 in the middle, and 4 on the right. While the row scrolls, cards lie
// between two slots.
void Stack::MoveToSlot(Card& card, float slot) const {
  card.RestPosition = PositionOfSlot(slot);

  // The curve is 1 in the middle of the row.
  const float lastSlot = static_cast<float>(_cardPositions.size() - 1);
  const float nearness = Clamp01(_cardAnimationCurve.At(slot / lastSlot));
  card.RestScale = std::lerp(_cardMinSize, 1.0f, nearness);
  card.Place(card.RestPosition, {card.RestScale, card.RestScale});
  card.Shade->SetAlpha(1 - std::lerp(_cardMinBrightness, 1.0f, nearness));

  const float slotsFromMiddle = slot - lastSlot / 2;
  // DrawMiddleOnTop draws cards with a higher CardIndex on top: 0 in the middle, -1 beside it, and so on.
  card.CardIndex = -static_cast<int>(std::nearbyint(std::abs(slotsFromMiddle)));

  // While the row scrolls, a bright stripe moves across each card, so that the card seems to shine.
  card.SetHoloOffset(_holoOffset + 2 * slotsFromMiddle);
}

// Only the last four cards can be seen to fly out of the pack. The others lie behind them.
std::vector<Ref<Stack::Card>> Stack::FlyingCards() const {
  constexpr std::size_t maxFlyingCards = 4;
  const auto count = static_cast<std::ptrdiff_t>(std::min(maxFlyingCards, _cards.size()));
  return std::vector<Ref<Card>>(_cards.rbegin(), _cards.rbegin() + count);
}

void Stack::MoveStripeAcrossCards(float time) {
  const float progress = Clamp01(_firstHoloEffectAnimationCurve.At(time));
  _holoOffset = std::lerp(_firstHoloEffectFromTo.X, _firstHoloEffectFromTo.Y, progress);
  MoveCards();  // also moves the stripe on each card to _holoOffset
}

Awaiter<> Stack::PlayCardsAnimation() {
  MoveCards();  // finds out where each card will lie

  const std::vector<Ref<Card>> flying = FlyingCards();
  for (const Ref<Card>& card : flying) card->Owner().SetActive(true);
  Framework::Tasks steps;  // stops the animations if this function is stopped
  co_await steps.Own(OverSeconds(_initAnimationActionTime, [&](float time) {
    if (IsDestroyed()) return;
    _entry->UpdateCardInitAnimationView(flying, _initAnimationPoint->Position(), _initAnimationCardOffsetTime, time);
  }));

  // The flying cards lie in the row now. Show the other cards behind them too.
  for (const Ref<Card>& card : _cards) card->Owner().SetActive(true);
  co_await steps.Own(OverSeconds(_firstHoloEffectAnimationTime, [this](float time) { MoveStripeAcrossCards(time); }));
  _takesInput = true;  // from now on, Update lets the player scroll
}

// `target` says which card lies in the middle at the end: 0 is the last card of the pack, 1 the one before it, and so
// on. Calls `onStep` in each frame with how much of the time is over, from 0 to 1.
Awaiter<> Stack::Align(float target, float seconds, std::function<void(float)> onStep) {
  const float origin = _currentPositionValue;
  const bool isThere = origin == target;
  const float duration = isThere ? 0 : seconds;
  Framework::Tasks steps;  // stops the animation if this function is stopped
  co_await steps.Own(OverSeconds(duration, [&](float time) {
    _currentPositionValue = std::lerp(origin, target, time);
    MoveCards();
    if (onStep) onStep(time);
  }));
}

// Lets the cards fly away one after the other, always the one in the middle of the row.
Awaiter<> Stack::CollectCards() {
  _snap.Stop();
  _takesInput = false;
  Framework::Tasks steps;  // stops the animations if this function is stopped

  // The last card of the pack flies away first. At the scroll position 0, it lies in the middle.
  co_await steps.Own(Align(/*target=*/0, _fastAlignTime));

  float seconds = _collectAnimationTime;
  while (!_cards.empty()) {
    const Ref<Card> card = _cards.back();
    _cards.pop_back();
    _deactivatedCards.push_back(card);
    _collectController->AnimateCardCollect(*card);  // chooses the card that AnimateCard moves
    OnCardCollected.Raise();                        // the screen plays a sound

    // While the row scrolls by one card, the collected card flies away.
    co_await steps.Own(
        Align(_currentPositionValue + 1, seconds, [this](float time) { _collectController->AnimateCard(time); }));
    seconds -= _collectSpeedUp;  // each card flies faster than the one before
  }
}

void Stack::Update() {
  const InputService* const input = GameManager::InputService;
  const std::optional<float> touchedBefore = std::exchange(_touchedAt, std::nullopt);  // in the last frame
  const bool canScroll = _takesInput && input;  // not while the cards fly into the row, or away
  if (!canScroll) return;

  if (input->IsTouching()) {
    _snap.Stop();
    _touchedAt = Rectangle().ScreenToLocal(input->GetTouchPosition()).X;
    if (touchedBefore) Drag(*_touchedAt - *touchedBefore);
  } else if (touchedBefore) {
    // The player has let go.
    _snap.Start(Align(PositionOfNearestCard(), _finalizeAnimationTime));
  }
}

// Returns the scroll position at which the first card lies in the middle. The last card does at 0, so with five cards,
// this is 4.
float Stack::PositionOfFirstCard() const {
  return static_cast<float>(_cards.size()) - 1;
}

float Stack::PositionOfNearestCard() const {
  return std::clamp(std::nearbyint(_currentPositionValue), 0.0f, PositionOfFirstCard());
}

// The player can scroll a little beyond the first and the last card. When the finger lets go, Update scrolls back.
void Stack::Drag(float distance) {
  // The scroll position is the number of slots by which the cards have moved to the right. At 0, the last card lies on
  // the middle one of the five slots. At PositionOfFirstCard(), the first card does.
  constexpr float lowest = -3;  // the last card comes to the left end at -2, and stays there
  const auto slotsFromMiddleToEnd = static_cast<float>((_cardPositions.size() - 1) / 2);
  const float highest = PositionOfFirstCard() + slotsFromMiddleToEnd;  // the first card has come to the right end
  _currentPositionValue = std::clamp(_currentPositionValue + distance * _sensMult, lowest, highest);
  MoveCards();
}

void Stack::DeclareFields(Framework::Fields<Stack> fields) {
  fields("Template", &Stack::_template);
  fields("CardPositions", &Stack::_cardPositions);
  fields("InitAnimationPoint", &Stack::_initAnimationPoint);
  fields("InitAnimationActionMono", &Stack::_entry);
  fields("CollectController", &Stack::_collectController);
  fields("CardAnimationCurve", &Stack::_cardAnimationCurve);
  fields("FirstHoloEffectAnimationCurve", &Stack::_firstHoloEffectAnimationCurve);
  fields("FirstHoloEffectFromTo", &Stack::_firstHoloEffectFromTo);
  fields("InitAnimationActionTime", &Stack::_initAnimationActionTime);
  fields("InitAnimationCardOffsetTime", &Stack::_initAnimationCardOffsetTime);
  fields("FirstHoloEffectAnimationTime", &Stack::_firstHoloEffectAnimationTime);
  fields("CardMinSize", &Stack::_cardMinSize);
  fields("CardMinBrightness", &Stack::_cardMinBrightness);
  fields("SensMult", &Stack::_sensMult);
  fields("FinalizeAnimationTime", &Stack::_finalizeAnimationTime);
  fields("CollectAnimationTime", &Stack::_collectAnimationTime);
  fields("CollectSpeedUp", &Stack::_collectSpeedUp);
  fields("FastAlignTime", &Stack::_fastAlignTime);
}

}  // namespace Zendrik::Game
