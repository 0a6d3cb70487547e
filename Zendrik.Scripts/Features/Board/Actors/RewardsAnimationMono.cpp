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

constexpr float FadeOutStagger = 0.15f;  // seconds between two items that fade out

void Slide(const RewardUIMono& item, Vector2 from, Vector2 to) {
  item.PositionAnimation->FromPosition = {from.X, from.Y, 0};
  item.PositionAnimation->ToPosition = {to.X, to.Y, 0};
  item.PositionAnimation->Play();
}

void Fade(const RewardUIMono& item, bool fadesIn, float delay) {
  for (const auto& tween : item.AlphaAnimation->Group) tween->Delay = delay;
  item.AlphaAnimation->Play(fadesIn, /*immediately=*/false);
}

// Returns how much of the screen's width an object of size 1 takes at this place, if it is turned to the camera.
float PartOfScreenWidth(const Engine::Object& place, const Engine::Camera& camera) {
  const Vector3 left = camera.WorldToViewportPoint(place.Position());
  const Vector3 right = camera.WorldToViewportPoint(place.Position() + place.Rotation() * Vector3{1, 0, 0});
  return Length(Vector2{right.X - left.X, right.Y - left.Y});
}

}  // namespace

// An item consists of an icon and an amount. Play will show it above the chest.
void RewardsAnimationMono::AddItem(const Shared::IAwardResult& awardResult,
                                   const Shared::CollectionsService& collections) {
  // The functions Create... load the item's icon in the background, and then add the item.
  if (!_iconLoading) _iconLoading = std::make_unique<IconLoading>();
  const auto addCard = [&](const Shared::CollectionItemDescription& item, std::int64_t amount) {
    const std::string_view collectionId = collections.GetCollectionByItemId(item.Id()).Id();
    _iconLoading->Tasks.Start(CreateCollectionItemRewardView(std::string(item.Id()), std::string(collectionId),
                                                             static_cast<int>(item.Rarity), amount));
  };

  if (const auto* counter = dynamic_cast<const Shared::ICounterAwardResult*>(&awardResult)) {
    const double gain = counter->GetDoubleDiff();
    if (gain > 0) _iconLoading->Tasks.Start(CreateCounterRewardView(std::string(counter->Counter.Id()), gain));
  } else if (const auto* card = dynamic_cast<const Shared::CollectionItemReward::Result*>(&awardResult)) {
    addCard(card->Item, 1);
  } else if (const auto* cards = dynamic_cast<const Shared::CollectionItemsReward::Result*>(&awardResult)) {
    for (const auto& [item, copies] : cards->Items) addCard(*item, copies);
  }
}

// `diff` is how much the player has got, for example of energy.
Framework::Awaiter<> RewardsAnimationMono::CreateCounterRewardView(std::string counterId, double diff) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counterId);
  ShowRewardView(NumberFormatter::AsLargeReward(diff), icon.Get());
}

// The player has found a card in a chest. Shows above the chest the card's icon and how many copies there were.
Framework::Awaiter<> RewardsAnimationMono::CreateCollectionItemRewardView(std::string itemId, std::string collectionId,
                                                                          int rarity, std::int64_t amount) {
  const auto collection =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionViewDescription>(collectionId);
  if (collection->Type == CollectionType::Permanent) co_return;  // its cards come in packs instead

  const auto card = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemViewDescription>(itemId);
  Engine::Sprite* const icon = co_await _iconLoading->Sprites.LoadAssetAsync(card->Icon);
  const RewardUIMono& item = ShowRewardView(fmt::format("x{0}", amount), icon);
  if (item.Rarity) item.Rarity->SetState(rarity);
}

RewardUIMono& RewardsAnimationMono::ShowRewardView(std::string_view text, Engine::Sprite* icon) {
  RewardUIMono& item = *RootTransform->AddChild(ItemPrefab->Owner().Clone()).Find<RewardUIMono>();
  _itemRewards.push_back(item);
  item.IconImage->SetSprite(icon);
  item.AmountResourcesText->SetText(text);
  item.AlphaAnimation->StopAndReset();  // makes the item invisible, until TweenAnimation shows it
  return item;
}

// LateUpdate turns the items towards this camera.
void RewardsAnimationMono::Play(Engine::Camera* camera) {
  if (!Owner().IsActiveInScene()) return;
  Reset();  // makes all items invisible, until TweenAnimation shows them
  _routine.Stop();
  _camera = camera;
  _routine = StartRoutine(TweenAnimation());
}

// Shows the items one after the other above the chest, and then lets them all disappear.
Framework::Awaiter<> RewardsAnimationMono::TweenAnimation() {
  co_await Engine::Seconds(Delay);
  // AddItem may add more items during the animation, but these aren't shown.
  const std::vector<Ref<RewardUIMono>> items = _itemRewards;

  const Vector2 lowestPlace{};
  for (std::size_t next = 0; next < items.size(); ++next) {
    Slide(*items[next], StartAnchoredPosition, lowestPlace);
    Fade(*items[next], /*fadesIn=*/true, /*delay=*/0);
    PushUp(std::span(items).first(next));
    const bool isFirst = next == 0;
    co_await Engine::Seconds(isFirst ? 2 * Duration : Duration);  // the first item stands alone for longer
  }

  for (std::size_t i = 0; i < items.size(); ++i) {
    Fade(*items[i], /*fadesIn=*/false, /*delay=*/static_cast<float>(i + 1) * FadeOutStagger);
  }
  co_await Engine::Seconds(static_cast<float>(items.size()) * FadeOutStagger);  // until the last one begins to fade
}

void RewardsAnimationMono::PushUp(std::span<const Ref<RewardUIMono>> items) const {
  for (std::size_t i = 0; i < items.size(); ++i) {
    const auto itemsBelow = static_cast<float>(items.size() - 1 - i);
    Slide(*items[i], HeightAnchoredPosition * itemsBelow, HeightAnchoredPosition * (itemsBelow + 1));
  }
}

// Turns the items above the chest towards the camera, which may have moved, and keeps their size on the screen about
// the same.
void RewardsAnimationMono::LateUpdate() {
  if (!IsAnimating() || !_camera) return;
  const Vector3 fromCamera = RootTransform->Position() - _camera->Owner().Position();
  if (fromCamera == Vector3()) return;  // there is no direction to turn to

  Vector3 degrees = RootTransform->Rotation().ToEuler();
  degrees.Y = Engine::Rotation::Looking(fromCamera).ToEuler().Y - OffsetRotationY;
  RootTransform->SetRotation(Engine::Rotation::FromEuler(degrees));
  AdjustSize(*RootTransform);
}

// Makes the items above the chest a little larger if the camera is far away, and a little smaller if it is near.
void RewardsAnimationMono::AdjustSize(Engine::Object& root) const {
  // An object of size 1 takes this part of the screen's width now. It should take RewardScale.
  const float part = std::max(PartOfScreenWidth(root, *_camera), 1e-6f);  // never 0, because we divide by it
  const float scaleForSameSize = RewardScale / part;
  const float scale = std::clamp(scaleForSameSize, 0.95f, 1.1f);  // only a little, so that distance can still be seen
  root.SetLocalScale({scale, scale, scale});
}

void RewardsAnimationMono::Reset() const {
  for (const auto& item : _itemRewards) {
    item->PositionAnimation->StopAndReset();
    item->AlphaAnimation->StopAndReset();
  }
}

void RewardsAnimationMono::ClearItems() {
  _routine.Stop();
  _iconLoading.reset();  // stops the loading of items that don't exist yet
  for (const auto& item : std::exchange(_itemRewards, {})) {
    if (!item) continue;
    item->Owner().SetActive(false);  // because Destroy takes effect only at the end of the frame
    Engine::Destroy(item->Owner());
  }
}

}  // namespace Zendrik::Game
