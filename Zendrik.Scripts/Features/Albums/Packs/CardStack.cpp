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

float Share(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}

// Tells the share of the time in each frame, and 1 at the end.
Awaiter<> OverSeconds(float seconds, std::function<void(float)> onStep) {
  for (float elapsed = Engine::Time::Delta(); elapsed < seconds; elapsed += Engine::Time::Delta()) {
    onStep(elapsed / seconds);
    co_await Engine::NextFrame();
  }
  onStep(1);
}

}  // namespace

void CollectionCardsCardHolderMono::InitCard(const DrawnCard& card) {
  ItemData = card.Item;
  IsDuplicate = card.IsDuplicate;
  Face->SetCard(card.Item->Description);
  Face->SetCollectedCount(1);
  Owner().SetLocalRotation({});
  Owner().SetActive(false);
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

void CollectionCardsInitAnimationActionMono::UpdateCardInitAnimationView(
    const std::vector<Ref<CollectionCardsCardHolderMono>>& cards, Vector2 from, float stagger, float time) const {
  for (const auto& card : cards) {
    time = Share(time * (3 * stagger + 1) - stagger * static_cast<float>(2 - card->CardIndex));
    const float scale = std::max(card->RestScale * time, 0.01f);
    card->Place(
        Engine::Lerp(from, card->RestPosition, time) + Vector2{0, LineAnimationUpOffset.At(time) * UpOffsetValue},
        {scale, scale});
  }
}

void CollectionCardsCardCollectActionMono::AnimateCardCollect(CollectionCardsCardHolderMono& card) {
  _card = card;
  _swing = Engine::Random::Range(-1.0f, 1.0f);
  // The shine is cut off upright, however the card turns.
  card.SetHoloOffset(4);
}

void CollectionCardsCardCollectActionMono::AnimateCard(float time) {
  const bool isDuplicate = _card->IsDuplicate;
  const Engine::Rectangle& target = isDuplicate ? *DuplicateCardTarget : *CollectCardTarget;
  const float aside = _swing * PathCurveRangeValue * CardPathCurve.At(time),
              scale = _card->RestScale * SizeAnimationCurve.At(time);
  _card->Place(Engine::Lerp(_card->RestPosition, target.Position(), LineMoveAnimationCurve.At(time)) +
                   (isDuplicate ? Vector2{aside, 0} : Vector2{0, aside}),
               {scale * (1 + AdditionalSizeAnimationCurve.At(time)), scale});
  const float angle = (isDuplicate ? _swing : -_swing) * RotationAngle * RotationCurve.At(time);
  _card->Owner().SetLocalRotation(Engine::Rotation::FromEuler({0, 0, angle}));
  if (auto* const animation = target.Owner().Find<Engine::Animation>(); animation && time == 1) {
    animation->Stop();
    animation->Play();
  }
}

void Stack::Init(const std::vector<DrawnCard>& items) {
  _snap.Stop();
  _takesInput = false;
  _currentPositionValue = 0;
  _holoOffset = _firstHoloEffectFromTo.X;
  for (const Ref<Card>& card : std::exchange(_cards, {})) _deactivatedCards.push_back(card);
  for (const Ref<Card>& card : _deactivatedCards) card->Owner().SetActive(false);

  int index = (static_cast<int>(_cardPositions.size()) - 1) / 2 - static_cast<int>(items.size());
  for (const DrawnCard& item : items) {
    if (_deactivatedCards.empty())
      _deactivatedCards.push_back(_template->Owner().Parent()->AddChild(_template->Owner().Clone()).Find<Card>());
    Card& card = *_cards.emplace_back(_deactivatedCards.back());
    _deactivatedCards.pop_back();
    card.InitCard(item);
    card.InitIndex = ++index;
  }
}

void Stack::MoveCards() {
  const float last = static_cast<float>(_cardPositions.size() - 1);
  const auto slot = [&](float at) {
    return _cardPositions[static_cast<std::size_t>(std::clamp(at, 0.0f, last))]->Position();
  };
  for (const Ref<Card>& card : _cards) {
    const float at = static_cast<float>(card->InitIndex) + _currentPositionValue, before = std::floor(at);
    const float nearness = Share(_cardAnimationCurve.At(at / last));
    card->RestPosition = Engine::Lerp(slot(before), slot(before + 1), at - before);
    card->RestScale = std::lerp(_cardMinSize, 1.0f, nearness);
    card->CardIndex = -static_cast<int>(std::nearbyint(std::abs(at - last / 2)));
    card->Place(card->RestPosition, {card->RestScale, card->RestScale});
    card->Shade->SetAlpha(1 - std::lerp(_cardMinBrightness, 1.0f, nearness));
    card->SetHoloOffset(_holoOffset + 2 * (at - last / 2));
    if (card->CardIndex == 0) CardSelected.Raise(*card);
  }
  std::vector<Ref<Card>> byDepth = _cards;
  std::ranges::stable_sort(byDepth, {}, [](const Ref<Card>& card) { return card->CardIndex; });
  for (std::size_t i = 0; i < byDepth.size(); ++i) byDepth[i]->Owner().SetSiblingIndex(i);
}

Awaiter<> Stack::PlayCardsAnimation() {
  constexpr std::size_t FlyingCards = 4;
  MoveCards();
  const std::vector<Ref<Card>> flying(
      _cards.rbegin(), _cards.rbegin() + static_cast<std::ptrdiff_t>(std::min(FlyingCards, _cards.size())));
  for (const Ref<Card>& card : flying) card->Owner().SetActive(true);
  Framework::Tasks steps;
  co_await steps.Own(OverSeconds(_initAnimationActionTime, [&](float time) {
    if (!IsDestroyed())
      _entry->UpdateCardInitAnimationView(flying, _initAnimationPoint->Position(), _initAnimationCardOffsetTime, time);
  }));

  for (const Ref<Card>& card : _cards) card->Owner().SetActive(true);
  co_await steps.Own(OverSeconds(_firstHoloEffectAnimationTime, [this](float time) {
    _holoOffset =
        std::lerp(_firstHoloEffectFromTo.X, _firstHoloEffectFromTo.Y, Share(_firstHoloEffectAnimationCurve.At(time)));
    MoveCards();
  }));
  _takesInput = true;
}

Awaiter<> Stack::Align(float target, float seconds, std::function<void(float)> onStep) {
  const float origin = _currentPositionValue;
  Framework::Tasks steps;
  co_await steps.Own(OverSeconds(origin == target ? 0 : seconds, [&](float time) {
    _currentPositionValue = std::lerp(origin, target, time);
    MoveCards();
    if (onStep) onStep(time);
  }));
}

Awaiter<> Stack::CollectCards() {
  _snap.Stop();
  _takesInput = false;
  Framework::Tasks steps;
  co_await steps.Own(Align(0, _fastAlignTime));
  for (float seconds = _collectAnimationTime; !_cards.empty(); seconds -= _collectSpeedUp) {
    _collectController->AnimateCardCollect(*_deactivatedCards.emplace_back(_cards.back()));
    _cards.pop_back();
    OnCardCollected.Raise();
    co_await steps.Own(
        Align(_currentPositionValue + 1, seconds, [this](float time) { _collectController->AnimateCard(time); }));
  }
}

void Stack::Update() {
  const InputService* const input = GameManager::InputService;
  const std::optional<float> before = std::exchange(_touchedAt, std::nullopt);
  if (!_takesInput || !input) return;

  const float lastCard = static_cast<float>(_cards.size()) - 1;
  if (input->IsTouching()) {
    _snap.Stop();
    _touchedAt = Rectangle().ScreenToLocal(input->GetTouchPosition()).X;
    if (!before) return;
    // The cards can be dragged aside at either end, and come back.
    constexpr float first = -3;
    const auto slotsAhead = static_cast<float>((_cardPositions.size() - 1) / 2);
    _currentPositionValue =
        std::clamp(_currentPositionValue + (*_touchedAt - *before) * _sensMult, first, lastCard + slotsAhead);
    MoveCards();
  } else if (before) {
    _snap.Start(Align(std::clamp(std::nearbyint(_currentPositionValue), 0.0f, lastCard), _finalizeAnimationTime));
  }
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
