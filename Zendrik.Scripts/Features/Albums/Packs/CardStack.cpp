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

// Called in each frame while the cards fly out of the pack, which is at `from`. Places them as they are at this moment:
// `time` goes from 0 to 1. The larger `stagger` is, the later each card follows the one before it.
void CollectionCardsInitAnimationActionMono::UpdateCardInitAnimationView(
    const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from, float stagger, float time) const {
  // Each card has a time of its own (cardTime): 0 while the card is in the pack, and 1 when it has reached its place in
  // the row. It is calculated from the time of the previous card. With a `stagger` of 0.1, the first card begins to fly
  // when `time` is 0.15, and the second one when it is 0.33. CardIndex is 0 for the first card, -1 for the second one,
  // and so on, so `delay` grows from card to card.
  const float speed = 3 * stagger + 1;
  float cardTime = time;
  for (const auto& card : cards) {
    const float delay = stagger * static_cast<float>(2 - card->CardIndex);
    cardTime = Clamp01(cardTime * speed - delay);

    // The card flies to its place in the row in an arc, and grows on the way.
    const Vector2 up{0, LineAnimationUpOffset.At(cardTime) * UpOffsetValue};
    const float scale = std::max(card->RestScale * cardTime, 0.01f);
    card->Place(Engine::Lerp(from, card->RestPosition, cardTime) + up, {scale, scale});
  }
}

// Called before a card flies away because the player collects it. AnimateCard then moves this card, and lets it swing
// by a random distance to one side.
void CollectionCardsCardCollectActionMono::AnimateCardCollect(CollectionCardsCardHolderMono& card) {
  _card = card;
  _swing = Engine::Random::Range(-1.0f, 1.0f);

  // Moves the bright stripe off the card. The frame that hides the rest of the stripe stays upright while the card
  // turns, so the stripe would look wrong during the flight.
  constexpr float outsideOfCard = 4;
  card.SetHoloOffset(outsideOfCard);
}

// Called in each frame while a card flies away. Places the card as it is at this moment: `time` goes from 0, where it
// lies in the row, to 1, where it has arrived at its target.
void CollectionCardsCardCollectActionMono::AnimateCard(float time) {
  const bool isDuplicate = _card->IsDuplicate;
  const Engine::Rectangle& target = isDuplicate ? *DuplicateCardTarget : *CollectCardTarget;

  // The card doesn't fly in a straight line. Duplicates swing to the left or right, and new cards up or down.
  const Vector2 onLine = Engine::Lerp(_card->RestPosition, target.Position(), LineMoveAnimationCurve.At(time));
  const float distance = _swing * PathCurveRangeValue * CardPathCurve.At(time);
  const Vector2 aside = isDuplicate ? Vector2{distance, 0} : Vector2{0, distance};

  // On the way, the card changes its size, and its width more than its height.
  const float height = _card->RestScale * SizeAnimationCurve.At(time);
  const float width = height * (1 + AdditionalSizeAnimationCurve.At(time));
  _card->Place(onLine + aside, {width, height});

  // The card also turns while it flies. The further it swings aside, the more it turns.
  const float direction = isDuplicate ? _swing : -_swing;
  const float angle = direction * RotationAngle * RotationCurve.At(time);
  _card->Owner().SetLocalRotation(Engine::Rotation::FromEuler({0, 0, angle}));

  // A target can have an animation, which shows that a card has arrived.
  const bool hasArrived = time == 1;
  auto* const targetAnimation = target.Owner().Find<Engine::Animation>();
  if (hasArrived && targetAnimation) {
    targetAnimation->Stop();
    targetAnimation->Play();
  }
}

// Prepares the row for the cards of the next pack (`items`). They are hidden until PlayCardsAnimation.
void Stack::Init(const std::vector<DrawnCard>& items) {
  _snap.Stop();
  _takesInput = false;
  _currentPositionValue = 0;
  _holoOffset = _firstHoloEffectFromTo.X;

  // The cards of the previous pack can be used again.
  for (const Ref<Card>& card : std::exchange(_cards, {})) _deactivatedCards.push_back(card);
  for (const Ref<Card>& card : _deactivatedCards) card->Owner().SetActive(false);

  // The row has five places, called slots. The last card lies on the middle one, and the others to the left of it.
  // Slots below 0 are beyond the left end of the row: cards are hidden there until the player scrolls to them.
  const int middleSlot = (static_cast<int>(_cardPositions.size()) - 1) / 2;
  int slot = middleSlot - static_cast<int>(items.size()) + 1;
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

// Called whenever the row of cards has scrolled. Places the cards where they belong now. The row has five places for
// cards, called slots, which are counted from the left: 0 to 4. The card on the middle slot is the largest.
void Stack::MoveCards() {
  const float lastSlot = static_cast<float>(_cardPositions.size() - 1);
  const float middleSlot = lastSlot / 2;
  const auto positionOf = [&](float slot) {
    // Cards beyond the ends of the row lie on its first or last slot.
    return _cardPositions[static_cast<std::size_t>(std::clamp(slot, 0.0f, lastSlot))]->Position();
  };

  for (const Ref<Card>& card : _cards) {
    // InitIndex is the slot on which the card lay before anybody scrolled, and _currentPositionValue tells by how many
    // slots the row has moved to the right since then. While the player scrolls, a card is between two slots. For
    // example, 1.5 is halfway from slot 1 to slot 2.
    const float slot = static_cast<float>(card->InitIndex) + _currentPositionValue;
    const float slotBefore = std::floor(slot);
    card->RestPosition = Engine::Lerp(positionOf(slotBefore), positionOf(slotBefore + 1), slot - slotBefore);

    // The nearer a card is to the middle, the larger and brighter it is.
    const float nearness = Clamp01(_cardAnimationCurve.At(slot / lastSlot));
    card->RestScale = std::lerp(_cardMinSize, 1.0f, nearness);
    card->CardIndex = -static_cast<int>(std::nearbyint(std::abs(slot - middleSlot)));  // 0 in the middle, -1 beside it
    card->Place(card->RestPosition, {card->RestScale, card->RestScale});
    card->Shade->SetAlpha(1 - std::lerp(_cardMinBrightness, 1.0f, nearness));
    card->SetHoloOffset(_holoOffset + 2 * (slot - middleSlot));  // the bright stripe on the card moves with the scroll
    if (card->CardIndex == 0) CardSelected.Raise(*card);         // the screen shows the name of the card in the middle
  }

  // The card in the middle covers its neighbours, and these cover the cards further out.
  std::vector<Ref<Card>> byDepth = _cards;
  std::ranges::stable_sort(byDepth, {}, [](const Ref<Card>& card) { return card->CardIndex; });
  for (std::size_t i = 0; i < byDepth.size(); ++i) byDepth[i]->Owner().SetSiblingIndex(i);
}

// Lets the cards fly out of the pack. Completes when the player can scroll through them.
Awaiter<> Stack::PlayCardsAnimation() {
  MoveCards();  // finds out where each card will lie

  // Only the last cards fly out of the pack. The others lie hidden behind them.
  constexpr std::size_t maxFlyingCards = 4;
  const auto flyingCount = static_cast<std::ptrdiff_t>(std::min(maxFlyingCards, _cards.size()));
  const std::vector<Ref<Card>> flying(_cards.rbegin(), _cards.rbegin() + flyingCount);
  for (const Ref<Card>& card : flying) card->Owner().SetActive(true);
  Framework::Tasks steps;
  co_await steps.Own(OverSeconds(_initAnimationActionTime, [&](float time) {
    if (IsDestroyed()) return;
    _entry->UpdateCardInitAnimationView(flying, _initAnimationPoint->Position(), _initAnimationCardOffsetTime, time);
  }));

  // Then a bright stripe moves across the cards.
  for (const Ref<Card>& card : _cards) card->Owner().SetActive(true);
  co_await steps.Own(OverSeconds(_firstHoloEffectAnimationTime, [this](float time) {
    const float progress = Clamp01(_firstHoloEffectAnimationCurve.At(time));
    _holoOffset = std::lerp(_firstHoloEffectFromTo.X, _firstHoloEffectFromTo.Y, progress);
    MoveCards();
  }));
  _takesInput = true;
}

// Scrolls the row of cards to the position `target` within this many seconds. At the position 0, the last card of the
// pack lies in the middle, at 1 the last but one, and so on. Calls `onStep` in each frame with how much of the time is
// over: from 0 to 1.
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
    const float lastCard = static_cast<float>(_cards.size()) - 1;
    const float nearestCard = std::clamp(std::nearbyint(_currentPositionValue), 0.0f, lastCard);
    _snap.Start(Align(nearestCard, _finalizeAnimationTime));
  }
}

// Called when the player's finger has moved by this distance to the right. Scrolls the row of cards.
void Stack::Drag(float distance) {
  // The position tells by how many places the row has moved to the right. At the position 0, the last card of the pack
  // lies in the middle. The other cards lie to the left of it, so at the position `lastCard`, the first card lies in
  // the middle. The player can scroll a little beyond both: on one side by three places (`lowest`), and on the other
  // side until the first card lies at the right end of the row (`highest`). When they let go, the cards come back.
  constexpr float lowest = -3;
  const float lastCard = static_cast<float>(_cards.size()) - 1;
  const auto slotsBesideMiddle = static_cast<float>((_cardPositions.size() - 1) / 2);
  const float highest = lastCard + slotsBesideMiddle;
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
