#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

// One item of an award.
struct RewardUIMono : Engine::Component {
  Ref<DataBinding::LocalPositionAnimation> PositionAnimation;
  Ref<DataBinding::TweenAnimationGroup> AlphaAnimation;  // fades the item in; Group must list all tweens
  Ref<Engine::Text> AmountResourcesText;
  Ref<Engine::Image> IconImage;
  Ref<DataBinding::StateGroup> Rarity;  // only for a card

  using Self = RewardUIMono;
  static constexpr Members<&Self::PositionAnimation, &Self::AlphaAnimation, &Self::AmountResourcesText,
                           &Self::IconImage, &Self::Rarity>
      DeclareFields{};
};

// Shows above a chest what the player gets. The items appear one after the other, each pushes the earlier ones up, and
// in the end all fade out.
class RewardsAnimationMono : public Engine::Component {
 public:
  static constexpr float RewardScale = 0.166f;  // how much of the screen's width one unit should take

  Ref<RewardUIMono> ItemPrefab;
  Ref<Engine::Object> RootTransform;
  Vector2 StartAnchoredPosition;   // where an item appears; it then moves to (0, 0)
  Vector2 HeightAnchoredPosition;  // from one item to the next one above it
  float Duration = 0;              // seconds between two items; after the first item, twice as long
  float Delay = 0;                 // seconds before the first item
  float OffsetRotationY = -5;      // in degrees, from the direction towards the camera

  // Each item of the award is made as soon as its icon has been loaded.
  void AddItem(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections);
  // Waits for `Delay` seconds, and then shows all items that have been made by then.
  void Play(Engine::Camera* camera);
  bool IsAnimating() const { return _routine.IsRunning(); }
  // Puts all items back into their first place, and makes them invisible.
  void Reset() const;
  void ClearItems();
  void SetLocalPosition(const Vector3& offset) const { RootTransform->SetLocalPosition(offset); }

  void LateUpdate() override;
  void OnDisabled() override { ClearItems(); }
  void OnDestroyed() override { _iconLoading.reset(); }
  using Self = RewardsAnimationMono;
  static constexpr Members<&Self::ItemPrefab, &Self::RootTransform, &Self::StartAnchoredPosition,
                           &Self::HeightAnchoredPosition, &Self::Duration, &Self::Delay, &Self::OffsetRotationY>
      DeclareFields{};

 private:
  // Destroying this struct stops the loading.
  struct IconLoading {
    AssetManagement::AssetLoader<Engine::Sprite> Sprites;
    Framework::Tasks Tasks;
  };

  Framework::Awaiter<> CreateCounterRewardView(std::string counterId, double diff);
  Framework::Awaiter<> CreateCollectionItemRewardView(std::string itemId, std::string collectionId, int rarity,
                                                      std::int64_t amount);
  RewardUIMono& ShowRewardView(std::string_view text, Engine::Sprite* icon);
  Framework::Awaiter<> TweenAnimation();
  void AdjustSize(Engine::Object& root) const;
  void PushUp(std::span<const Ref<RewardUIMono>> items) const;

  std::vector<Ref<RewardUIMono>> _itemRewards;  // all items whose icons have been loaded
  std::unique_ptr<IconLoading> _iconLoading;
  Engine::Routine _routine;
  Ref<Engine::Camera> _camera;
};

}  // namespace Zendrik::Game
