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

// Returns the value, but at least 0 and at most 1.
float Clamp01(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}

// Runs an animation for this many seconds. Calls `onStep` in each frame with how much of the time is over, from 0 to 1.
// The last call always gets 1.
Awaiter<> OverSeconds(float seconds, std::function<void(float)> onStep) {
  for (float elapsed = Engine::Time::Delta(); elapsed < seconds; elapsed += Engine::Time::Delta()) {
    onStep(elapsed / seconds);
    co_await Engine::NextFrame();
  }
  onStep(1);
}

// The cards fly out of the pack one behind the other. Returns how far the next card has come, from 0 (still in the
// pack) to 1 (in the row), if the card before it has come as far as `timeOfCardBefore`. `cardsAhead` is how many cards
// fly before the next one. The larger `stagger` is, the later the next card follows. For example, with a `stagger` of
// 0.1, the second card leaves the pack when the first one has come as far as 0.23.
float TimeOfNextCard(float timeOfCardBefore, int cardsAhead, float stagger) {
  const float speed = 3 * stagger + 1;
  const float delay = stagger * static_cast<float>(2 + cardsAhead);
  return Clamp01(timeOfCardBefore * speed - delay);
}

}  // namespace

// Prepares the card for a new pack. It stays hidden until it flies out of the pack.
void CollectionCardsCardHolderMono::InitCard(const DrawnCard& card) {
  ItemData = card.Item;
  IsDuplicate = card.IsDuplicate;
  Face->SetCard(card.Item->Description);
  Face->SetCollectedCount(1);  // so the card has no badge with the number of duplicates
  Owner().SetLocalRotation({});
  Owner().SetActive(false);
}

void CollectionCardsCardHolderMono::Place(Vector2 position, Vector2 scale) const {
  Rectangle().SetPosition(position);
  Owner().SetLocalScale({scale.X, scale.Y, 1});
}

// Moves the bright stripe on the card: 0 is the middle of the card, and 1 is a whole width of the card to the right.
void CollectionCardsCardHolderMono::SetHoloOffset(float offset) const {
  Shine->SetPosition({offset * Rectangle().Size().X, 0});
}

void CollectionCardsCardHolderMono::DeclareFields(Framework::Fields<CollectionCardsCardHolderMono> fields) {
  using Self = CollectionCardsCardHolderMono;
  Members<&Self::Face, &Self::Shade, &Self::Shine>()(fields);
}

// Called in each frame while the cards fly one behind the other from the pack (`from`) to their places in the row.
// Places them as they are at this moment: `time` goes from 0 to 1. The larger `stagger` is, the later each card follows
// the one before it.
void CollectionCardsInitAnimationActionMono::UpdateCardInitAnimationView(
    const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from, float stagger, float time) const {
  float cardTime = time;  // how far this card has come: 0 in the pack, and 1 in the row
  for (const auto& card : cards) {
    const int cardsAhead = -card->CardIndex;  // CardIndex is 0 for the first card, -1 for the second one, and so on
    cardTime = TimeOfNextCard(cardTime, cardsAhead, stagger);

    // The card doesn't fly in a straight line, but in an arc, which leads `up`. It grows on the way.
    const Vector2 onStraightLine = Engine::Lerp(from, card->RestPosition, cardTime);
    const Vector2 up{0, LineAnimationUpOffset.At(cardTime) * UpOffsetValue};
    const float scale = std::max(card->RestScale * cardTime, 0.01f);
    card->Place(onStraightLine + up, {scale, scale});
  }
}

// Called before a card flies away because the player collects it. AnimateCard then moves this card, and lets it swing
// by a random distance to one side.
void CollectionCardsCardCollectActionMono::AnimateCardCollect(CollectionCardsCardHolderMono& card) {
  _card = card;
  _swing = Engine::Random::Range(-1.0f, 1.0f);

  // The card turns while it flies, and then the part of the bright stripe that lies beside the card is no longer
  // hidden. So move the stripe far away from the card: by four times the card's width.
  constexpr float farAway = 4;
  card.SetHoloOffset(farAway);
}

// Called in each frame while a card flies away. Shows the card as it is at this moment of its flight: `time` goes from
// 0, when the card still lies in the row, to 1, when it arrives at its target.
void CollectionCardsCardCollectActionMono::AnimateCard(float time) {
  const Engine::Rectangle& target = _card->IsDuplicate ? *DuplicateCardTarget : *CollectCardTarget;
  MoveTo(target, time);
  Turn(time);

  // A target can have an animation, which shows that a card has arrived.
  const bool hasArrived = time == 1;
  auto* const targetAnimation = target.Owner().Find<Engine::Animation>();
  if (hasArrived && targetAnimation) {
    targetAnimation->Stop();
    targetAnimation->Play();
  }
}

// Places the card on its way from the row (`time` is 0) to the target (`time` is 1).
void CollectionCardsCardCollectActionMono::MoveTo(const Engine::Rectangle& target, float time) const {
  const Vector2 onStraightLine = Engine::Lerp(_card->RestPosition, target.Position(), LineMoveAnimationCurve.At(time));

  // The card leaves the straight line by a random distance. Duplicates do so to the left or right, and new cards up or
  // down.
  const float distance = _swing * PathCurveRangeValue * CardPathCurve.At(time);
  const Vector2 aside = _card->IsDuplicate ? Vector2{distance, 0} : Vector2{0, distance};

  // On the way, the card changes its size, and its width more than its height.
  const float height = _card->RestScale * SizeAnimationCurve.At(time);
  const float width = height * (1 + AdditionalSizeAnimationCurve.At(time));
  _card->Place(onStraightLine + aside, {width, height});
}

// Turns the card a little while it flies. The further a card leaves the straight line, the more it turns. New cards
// turn the other way than duplicates.
void CollectionCardsCardCollectActionMono::Turn(float time) const {
  const float turn = _card->IsDuplicate ? _swing : -_swing;
  const float angle = turn * RotationAngle * RotationCurve.At(time);
  _card->Owner().SetLocalRotation(Engine::Rotation::FromEuler({0, 0, angle}));
}

// Prepares the row for the cards of the next pack (`items`). PlayCardsAnimation shows them later.
void Stack::Init(const std::vector<DrawnCard>& items) {
  _snap.Stop();
  _takesInput = false;                     // the player can't scroll until the cards have come out of the pack
  _currentPositionValue = 0;               // at this scroll position, the last card lies in the middle
  _holoOffset = _firstHoloEffectFromTo.X;  // puts the bright stripe beside the cards

  // The cards of the previous pack can be used again.
  for (const Ref<Card>& card : std::exchange(_cards, {})) _deactivatedCards.push_back(card);
  for (const Ref<Card>& card : _deactivatedCards) card->Owner().SetActive(false);

  // The row has five places, the slots 0 to 4. The last card lies on the middle slot, and the others to the left of it:
  // four cards get the slots -1, 0, 1 and 2. A card on a slot below 0 is hidden until the player scrolls to it.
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

// Adds a card to the end of the row: one from an earlier pack, or a new one if there is none left.
Stack::Card& Stack::AddCard() {
  if (_deactivatedCards.empty()) {
    _deactivatedCards.push_back(_template->Owner().Parent()->AddChild(_template->Owner().Clone()).Find<Card>());
  }
  _cards.push_back(_deactivatedCards.back());
  _deactivatedCards.pop_back();
  return *_cards.back();
}

// Called whenever the row of cards has scrolled. Places the cards where they belong now.
void Stack::MoveCards() {
  for (const Ref<Card>& card : _cards) {
    // InitIndex is the slot on which the card lay before anybody scrolled. Since then, the row has moved to the right
    // by _currentPositionValue slots.
    MoveToSlot(*card, static_cast<float>(card->InitIndex) + _currentPositionValue);
    const bool isInMiddle = card->CardIndex == 0;
    if (isInMiddle) CardSelected.Raise(*card);  // the screen shows its name
  }

  // The card in the middle covers its neighbours, and these cover the cards further out.
  std::vector<Ref<Card>> byDepth = _cards;
  std::ranges::stable_sort(byDepth, {}, [](const Ref<Card>& card) { return card->CardIndex; });
  for (std::size_t i = 0; i < byDepth.size(); ++i) byDepth[i]->Owner().SetSiblingIndex(i);
}

// Returns where a card on this slot lies. 1.5 is halfway from slot 1 to slot 2.
Vector2 Stack::PositionOfSlot(float slot) const {
  // A card beyond the left or right end of the row lies on the first or last slot.
  const auto positionOfWhole = [this](float wholeSlot) {
    const float lastSlot = static_cast<float>(_cardPositions.size() - 1);
    return _cardPositions[static_cast<std::size_t>(std::clamp(wholeSlot, 0.0f, lastSlot))]->Position();
  };
  const float slotBefore = std::floor(slot);
  return Engine::Lerp(positionOfWhole(slotBefore), positionOfWhole(slotBefore + 1), slot - slotBefore);
}

// Places a card on one of the five slots of the row, which are counted from 0 on the left to 4 on the right. While the
// player scrolls, cards lie between two slots: 1.5 is halfway from slot 1 to slot 2.
void Stack::MoveToSlot(Card& card, float slot) const {
  card.RestPosition = PositionOfSlot(slot);

  // The nearer a card is to the middle, the larger and brighter it is. The curve is 1 in the middle of the row.
  const float lastSlot = static_cast<float>(_cardPositions.size() - 1);
  const float nearness = Clamp01(_cardAnimationCurve.At(slot / lastSlot));
  card.RestScale = std::lerp(_cardMinSize, 1.0f, nearness);
  card.Place(card.RestPosition, {card.RestScale, card.RestScale});
  card.Shade->SetAlpha(1 - std::lerp(_cardMinBrightness, 1.0f, nearness));

  // CardIndex is 0 in the middle, -1 on the slots beside it, and so on.
  const float slotsFromMiddle = slot - lastSlot / 2;
  card.CardIndex = -static_cast<int>(std::nearbyint(std::abs(slotsFromMiddle)));

  // While a card moves by one slot, the bright stripe moves across it by twice the width of the card.
  card.SetHoloOffset(_holoOffset + 2 * slotsFromMiddle);
}

// Returns the cards that are seen to fly out of the pack: the last four of the row, beginning with the last one. The
// others lie hidden behind them.
std::vector<Ref<Stack::Card>> Stack::FlyingCards() const {
  constexpr std::size_t maxFlyingCards = 4;
  const auto count = static_cast<std::ptrdiff_t>(std::min(maxFlyingCards, _cards.size()));
  return std::vector<Ref<Card>>(_cards.rbegin(), _cards.rbegin() + count);
}

// Called in each frame while a bright stripe moves across the new cards. `time` goes from 0 to 1.
void Stack::MoveStripeAcrossCards(float time) {
  const float progress = Clamp01(_firstHoloEffectAnimationCurve.At(time));
  _holoOffset = std::lerp(_firstHoloEffectFromTo.X, _firstHoloEffectFromTo.Y, progress);
  MoveCards();  // also moves the stripe on each card to _holoOffset
}

// Lets the cards fly out of the pack. Completes when the player can scroll through them.
Awaiter<> Stack::PlayCardsAnimation() {
  MoveCards();  // finds out where each card will lie
  const std::vector<Ref<Card>> flying = FlyingCards();
  for (const Ref<Card>& card : flying) card->Owner().SetActive(true);
  Framework::Tasks steps;  // stops the animations if this function is stopped
  co_await steps.Own(OverSeconds(_initAnimationActionTime, [&](float time) {
    if (IsDestroyed()) return;
    _entry->UpdateCardInitAnimationView(flying, _initAnimationPoint->Position(), _initAnimationCardOffsetTime, time);
  }));

  // The cards lie in the row now. Show those behind them too, and let a bright stripe move across them all.
  for (const Ref<Card>& card : _cards) card->Owner().SetActive(true);
  co_await steps.Own(OverSeconds(_firstHoloEffectAnimationTime, [this](float time) { MoveStripeAcrossCards(time); }));
  _takesInput = true;  // from now on, Update lets the player scroll
}

// Scrolls the row of cards to the position `target`, which takes this many seconds. At the position 0, the last card of
// the pack lies in the middle. At the position 1, the card before it does, and so on. Calls `onStep` in each frame with
// how much of the time is over: from 0 to 1.
Awaiter<> Stack::Align(float target, float seconds, std::function<void(float)> onStep) {
  const float origin = _currentPositionValue;
  const float duration = origin == target ? 0 : seconds;  // there is nothing to wait for if it is there already
  Framework::Tasks steps;                                 // stops the animation if this function is stopped
  co_await steps.Own(OverSeconds(duration, [&](float time) {
    _currentPositionValue = std::lerp(origin, target, time);
    MoveCards();
    if (onStep) onStep(time);
  }));
}

// Called when the player collects the cards. Lets them fly away, the last one first. Each time, the row scrolls on, so
// that the next card lies in the middle.
Awaiter<> Stack::CollectCards() {
  _snap.Stop();
  _takesInput = false;
  Framework::Tasks steps;                                   // stops the animations if this function is stopped
  co_await steps.Own(Align(/*target=*/0, _fastAlignTime));  // first, scroll to the last card

  float seconds = _collectAnimationTime;
  while (!_cards.empty()) {
    const Ref<Card> card = _cards.back();
    _cards.pop_back();
    _deactivatedCards.push_back(card);
    _collectController->AnimateCardCollect(*card);  // from now on, AnimateCard moves this card
    OnCardCollected.Raise();                        // the screen plays a sound

    // While the row scrolls by one card, AnimateCard moves the collected card.
    co_await steps.Own(
        Align(_currentPositionValue + 1, seconds, [this](float time) { _collectController->AnimateCard(time); }));
    seconds -= _collectSpeedUp;  // each card flies faster than the one before
  }
}

// Called in each frame. Lets the player scroll through the cards with a finger.
void Stack::Update() {
  const InputService* const input = GameManager::InputService;
  const std::optional<float> touchedBefore = std::exchange(_touchedAt, std::nullopt);  // in the last frame
  if (!_takesInput || !input) return;  // the cards are flying into the row, or away

  if (input->IsTouching()) {
    _snap.Stop();
    _touchedAt = Rectangle().ScreenToLocal(input->GetTouchPosition()).X;
    if (touchedBefore) Drag(*_touchedAt - *touchedBefore);
  } else if (touchedBefore) {
    // The player has let go, so the nearest card moves to the middle.
    const float positionOfFirstCard = static_cast<float>(_cards.size()) - 1;
    const float nearestCard = std::clamp(std::nearbyint(_currentPositionValue), 0.0f, positionOfFirstCard);
    _snap.Start(Align(nearestCard, _finalizeAnimationTime));
  }
}

// Called when the player's finger has moved by this distance to the right. Scrolls the row of cards.
void Stack::Drag(float distance) {
  // At the scroll position 0, the last card of the pack lies in the middle. With five cards, the first one lies there
  // at the position 4.
  constexpr float positionOfLastCard = 0;
  const float positionOfFirstCard = static_cast<float>(_cards.size()) - 1;

  // The player can scroll beyond both cards: by 3 beyond the last one, and by 2 beyond the first one, because there are
  // two slots beside the middle one. When the player lets go, Update moves the nearest card back to the middle.
  const float lowest = positionOfLastCard - 3;
  const auto slotsBesideMiddle = static_cast<float>((_cardPositions.size() - 1) / 2);
  const float highest = positionOfFirstCard + slotsBesideMiddle;
  _currentPositionValue = std::clamp(_currentPositionValue + distance * _sensMult, lowest, highest);
  MoveCards();
}

// Lists the members that the game's JSON files can set.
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
