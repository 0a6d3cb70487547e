#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RewardUIMono, RewardsAnimationMono> classes;

constexpr float FadeOutStagger = 0.15f;

void Slide(const RewardUIMono& item, Vector2 from, Vector2 to) {
  item.PositionAnimation->FromPosition = {from.X, from.Y, 0};
  item.PositionAnimation->ToPosition = {to.X, to.Y, 0};
  item.PositionAnimation->Play();
}

void Fade(const RewardUIMono& item, bool fadesIn, float delay) {
  for (const auto& tween : item.AlphaAnimation->Group) tween->Delay = delay;
  item.AlphaAnimation->Play(fadesIn, false);
}

}  // namespace

void RewardsAnimationMono::AddItem(const Shared::IAwardResult& awardResult,
                                   const Shared::CollectionsService& collections) {
  if (!_building) _building = std::make_unique<Building>();
  const auto addCard = [&](const Shared::CollectionItemDescription& item, std::int64_t amount) {
    _building->Tasks.Start(CreateCollectionItemRewardView(
        std::string(item.Id()), std::string(collections.GetCollectionByItemId(item.Id()).Id()),
        static_cast<int>(item.Rarity), amount));
  };
  if (const auto* counter = dynamic_cast<const Shared::ICounterAwardResult*>(&awardResult)) {
    const double diff = counter->GetDoubleDiff();
    if (diff > 0) _building->Tasks.Start(CreateCounterRewardView(std::string(counter->Counter.Id()), diff));
  } else if (const auto* card = dynamic_cast<const Shared::CollectionItemReward::Result*>(&awardResult)) {
    addCard(card->Item, 1);
  } else if (const auto* cards = dynamic_cast<const Shared::CollectionItemsReward::Result*>(&awardResult)) {
    for (const auto& [item, copies] : cards->Items) addCard(*item, copies);
  }
}

Framework::Awaiter<> RewardsAnimationMono::CreateCounterRewardView(std::string counterId, double diff) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counterId);
  ShowRewardView(NumberFormatter::AsLargeReward(diff), icon.Get());
}

Framework::Awaiter<> RewardsAnimationMono::CreateCollectionItemRewardView(std::string itemId, std::string collectionId,
                                                                          int rarity, std::int64_t amount) {
  const auto collection =
      co_await ViewDescriptionManager::RequireViewDescription<CollectionViewDescription>(collectionId);
  if (collection->Type == CollectionType::Permanent) co_return;
  const auto card = co_await ViewDescriptionManager::RequireViewDescription<CollectionItemViewDescription>(itemId);
  Engine::Sprite* const icon = co_await _building->Sprites.LoadAssetAsync(card->Icon);
  const RewardUIMono& item = ShowRewardView(fmt::format("x{0}", amount), icon);
  if (item.Rarity) item.Rarity->SetState(rarity);
}

RewardUIMono& RewardsAnimationMono::ShowRewardView(std::string_view text, Engine::Sprite* icon) {
  RewardUIMono& item = *RootTransform->AddChild(ItemPrefab->Owner().Clone()).Find<RewardUIMono>();
  _itemRewards.push_back(item);
  item.IconImage->SetSprite(icon);
  item.AmountResourcesText->SetText(text);
  item.AlphaAnimation->StopAndReset();
  return item;
}

void RewardsAnimationMono::Play(Engine::Camera* camera) {
  if (!Owner().IsActiveInScene()) return;
  Reset();
  _routine.Stop();
  _camera = camera;
  _routine = StartRoutine(TweenAnimation());
}

Framework::Awaiter<> RewardsAnimationMono::TweenAnimation() {
  co_await Engine::Seconds(Delay);
  const std::vector<Ref<RewardUIMono>> items = _itemRewards;
  const auto slot = [this](std::size_t index) { return HeightAnchoredPosition * static_cast<float>(index); };
  for (std::size_t next = 0; next < items.size(); ++next) {
    Slide(*items[next], StartAnchoredPosition, {});
    Fade(*items[next], true, 0);
    for (std::size_t older = 0; older < next; ++older) Slide(*items[older], slot(next - 1 - older), slot(next - older));
    co_await Engine::Seconds(next == 0 ? 2 * Duration : Duration);
  }
  for (std::size_t i = 0; i < items.size(); ++i) Fade(*items[i], false, static_cast<float>(i + 1) * FadeOutStagger);
  co_await Engine::Seconds(static_cast<float>(items.size()) * FadeOutStagger);
}

void RewardsAnimationMono::LateUpdate() {
  if (!IsAnimating() || !_camera) return;
  Engine::Object& root = *RootTransform;
  const Vector3 position = root.Position(), direction = position - _camera->Owner().Position();
  if (direction == Vector3()) return;
  Vector3 degrees = root.Rotation().ToEuler();
  degrees.Y = Engine::Rotation::Looking(direction).ToEuler().Y - OffsetRotationY;
  root.SetRotation(Engine::Rotation::FromEuler(degrees));

  const Vector3 unit = _camera->WorldToViewportPoint(position + root.Rotation() * Vector3{1, 0, 0}) -
                       _camera->WorldToViewportPoint(position);
  const float factor = std::clamp(RewardScale / std::max(Length(Vector2{unit.X, unit.Y}), 1e-6f), 0.95f, 1.1f);
  root.SetLocalScale({factor, factor, factor});
}

void RewardsAnimationMono::Reset() const {
  for (const auto& item : _itemRewards) {
    item->PositionAnimation->StopAndReset();
    item->AlphaAnimation->StopAndReset();
  }
}

void RewardsAnimationMono::ClearItems() {
  _routine.Stop();
  _building.reset();
  for (const auto& item : std::exchange(_itemRewards, {})) {
    if (!item) continue;
    item->Owner().SetActive(false);
    Engine::Destroy(item->Owner());
  }
}

}  // namespace Zendrik::Game
