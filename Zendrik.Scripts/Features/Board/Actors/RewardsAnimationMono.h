#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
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
// stay until the component is disabled or cleared. Whoever walks on takes them along: on the screen they never sink, or
// the last ones would come below the buttons. What is found next pushes them up too.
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
  // How far from the middle it may float, as a share of the view's width: what lies along the edges would cover it.
  float MostAside = 1;

  // Counters that have grown, and cards of repeatable collections; each is there once its icon is loaded.
  void AddItem(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections);
  // Shows those that are there after the delay. Ignored while its object is inactive.
  void Play(Engine::Camera* camera);
  // Null while there is no item.
  Engine::Sprite* FirstIcon() const;
  bool IsAnimating() const { return _routine.IsRunning(); }
  void Reset() const;
  void ClearItems();
  void SetLocalPosition(const Vector3& offset) { _place = offset; }

  void OnCreated() override { _place = RootTransform->Local().Position; }
  void LateUpdate() override;
  void OnDisabled() override { ClearItems(); }
  void OnDestroyed() override { _building.reset(); }
  using Self = RewardsAnimationMono;
  static constexpr Members<&Self::ItemPrefab, &Self::RootTransform, &Self::StartAnchoredPosition,
                           &Self::HeightAnchoredPosition, &Self::Duration, &Self::Delay, &Self::OffsetRotationY,
                           &Self::MostAside>
      DeclareFields{};

 private:
  struct Building {
    struct Gain {
      double Amount = 0;
      Ref<RewardUIMono> Item;
    };

    AssetManagement::AssetLoader<Engine::Sprite> Sprites;
    std::map<std::string, Gain, std::less<>> Gains;  // by counter: what comes in parts is shown as one
    Framework::Tasks Tasks;
  };

  Framework::Awaiter<> CreateCounterRewardView(std::string counterId);
  Framework::Awaiter<> CreateCollectionItemRewardView(std::string itemId, std::string collectionId, int rarity,
                                                      std::int64_t amount);
  RewardUIMono& ShowRewardView(std::string_view text, Engine::Sprite* icon);
  Framework::Awaiter<> TweenAnimation();
  void KeepUpOnScreen();
  void MakeRoomForNewer();

  std::vector<Ref<RewardUIMono>> _itemRewards;
  std::unique_ptr<Building> _building;
  Engine::Routine _routine;
  Ref<Engine::Camera> _camera;
  Vector3 _place;                   // of the items' root, above the chest
  std::optional<Vector3> _highest;  // in the camera's viewport, since they play
  std::size_t _shown = 0;           // of the items
};

}  // namespace Zendrik::Game
