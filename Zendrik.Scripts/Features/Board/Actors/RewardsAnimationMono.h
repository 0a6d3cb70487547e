#pragma once

#include <memory>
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

// An icon and an amount.
struct RewardUIMono : Engine::Component {
  Ref<DataBinding::LocalPositionAnimation> PositionAnimation;
  Ref<DataBinding::TweenAnimationGroup> AlphaAnimation;  // from unseen to seen; it lists its members
  Ref<Engine::Text> AmountResourcesText;
  Ref<Engine::Image> IconImage;
  Ref<DataBinding::StateGroup> Rarity;  // of a card

  using Self = RewardUIMono;
  static constexpr Members<&Self::PositionAnimation, &Self::AlphaAnimation, &Self::AmountResourcesText,
                           &Self::IconImage, &Self::Rarity>
      DeclareFields{};
};

// What the player gets, floating above a chest: the items come one after the other, push each other up, and fade. They
// stay until the component is disabled or cleared.
class RewardsAnimationMono : public Engine::Component {
 public:
  static constexpr float RewardScale = 0.166f;  // the share of the view's width that one unit should take

  Ref<RewardUIMono> ItemPrefab;
  Ref<Engine::Object> RootTransform;
  Vector2 StartAnchoredPosition;   // where an item comes from
  Vector2 HeightAnchoredPosition;  // from one to the next
  float Duration = 0;              // between two items, and twice after the first
  float Delay = 0;                 // before the first
  float OffsetRotationY = -5;

  // Counters that have grown, and cards of repeatable collections; each is there once its icon is loaded.
  void AddItem(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections);
  // Shows those that are there after the delay. Ignored while its object is inactive.
  void Play(Engine::Camera* camera);
  bool IsAnimating() const { return _routine.IsRunning(); }
  void Reset() const;
  void ClearItems();
  void SetLocalPosition(const Vector3& offset) const { RootTransform->SetLocalPosition(offset); }

  void LateUpdate() override;
  void OnDisabled() override { ClearItems(); }
  void OnDestroyed() override { _building.reset(); }
  using Self = RewardsAnimationMono;
  static constexpr Members<&Self::ItemPrefab, &Self::RootTransform, &Self::StartAnchoredPosition,
                           &Self::HeightAnchoredPosition, &Self::Duration, &Self::Delay, &Self::OffsetRotationY>
      DeclareFields{};

 private:
  struct Building {
    AssetManagement::AssetLoader<Engine::Sprite> Sprites;
    Framework::Tasks Tasks;
  };

  Framework::Awaiter<> CreateCounterRewardView(std::string counterId, double diff);
  Framework::Awaiter<> CreateCollectionItemRewardView(std::string itemId, std::string collectionId, int rarity,
                                                      std::int64_t amount);
  RewardUIMono& ShowRewardView(std::string_view text, Engine::Sprite* icon);
  Framework::Awaiter<> TweenAnimation();

  std::vector<Ref<RewardUIMono>> _itemRewards;
  std::unique_ptr<Building> _building;
  Engine::Routine _routine;
  Ref<Engine::Camera> _camera;
};

}  // namespace Zendrik::Game
