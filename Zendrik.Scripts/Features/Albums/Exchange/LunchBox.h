#pragma once

#include <array>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Animation/Animation.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Geometry/Curve.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class ICollectionPackScreen;
class PopupManager;

// A curve's last key says how long its movement takes.
struct LunchBoxSettingsMono : Engine::Component {
  Ref<Engine::Rectangle> StartPoint, CenterPoint;
  Curve CurveToCenterPosition, CurveToCenterScale, CurveToFinalPosition, CurveToFinalScale, CurveHideScale;
  float DelayPauseAfterCenter = 0.1f, DelaySpawnNextReward = 0.1f, DelayStartHideReward = 0.5f,
        DelayHideBetweenReward = 0.5f;
  Vector2 StartFinalScale{0, 1};  // of a reward, where a curve of scale is 0 and where it is 1

  using Self = LunchBoxSettingsMono;
  static constexpr Members<&Self::StartPoint, &Self::CenterPoint, &Self::CurveToCenterPosition,
                           &Self::CurveToCenterScale, &Self::CurveToFinalPosition, &Self::CurveToFinalScale,
                           &Self::CurveHideScale, &Self::DelayPauseAfterCenter, &Self::DelaySpawnNextReward,
                           &Self::DelayStartHideReward, &Self::DelayHideBetweenReward, &Self::StartFinalScale>
      DeclareFields{};
};

struct LunchBoxRewardModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, AmountVisible, IsCardCounterVisible;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Amount, CardsAmount;
  AnimationReactivePropertyAsset ShowSlot;

  using Self = LunchBoxRewardModel;
  static constexpr Members<&Self::IsActive, &Self::AmountVisible, &Self::IsCardCounterVisible, &Self::Icon,
                           &Self::Amount, &Self::CardsAmount, &Self::ShowSlot>
      DeclareFields{};
};

struct LunchBoxRewardViewModel : ChildMultipleViewModel<LunchBoxRewardModel> {
  using ChildMultipleViewModel::ChildMultipleViewModel;

  // It lies at the start, too small to be seen.
  void Setup(Ref<Engine::Sprite> icon, Vector2 startPoint, std::int64_t amount, bool isPack);
  Engine::Rectangle& Root() const { return Engine::Rectangle::Of(*TemplateInstance()); }
};

struct LunchBoxModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimatorReactivePropertyAsset ScreenAnimator;  // with the triggers "Show", "SpawnReward" and "Hide"
  SpriteReactivePropertyAsset LunchBoxBody, LunchBoxCover;
  Int32ReactivePropertyAsset Grade;
  UIBindingBrainPropertyAsset RewardFirst, RewardSecond, RewardThird, RewardFourth;
  RectTransformArrayReactivePropertyAsset PlaceholdersGrade1, PlaceholdersGrade2, PlaceholdersGrade3;
  ReferenceProperty<LunchBoxSettingsMono> Settings;
  AnimationReactivePropertyAsset VFXEnergy, VFXSpark1, VFXSpark2, VFXSpark3;
  VoidCommandAsset OnReleaseReward;  // raised by the animator's clips each time that a reward is to leave the box

  using Self = LunchBoxModel;
  static constexpr Members<&Self::IsActive, &Self::ScreenAnimator, &Self::LunchBoxBody, &Self::LunchBoxCover,
                           &Self::Grade, &Self::RewardFirst, &Self::RewardSecond, &Self::RewardThird,
                           &Self::RewardFourth, &Self::PlaceholdersGrade1, &Self::PlaceholdersGrade2,
                           &Self::PlaceholdersGrade3, &Self::Settings, &Self::VFXEnergy, &Self::VFXSpark1,
                           &Self::VFXSpark2, &Self::VFXSpark3, &Self::OnReleaseReward>
      DeclareFields{};
};

// Makes an exchange, lets its energy and its packs jump out of the box, and has the packs opened.
class LunchBoxViewModel : public BlurSingletonViewModel<LunchBoxModel> {
 public:
  LunchBoxViewModel(BlurController& blur, Shared::IUser& user, PopupManager& popups, ICollectionPackScreen& packScreen)
      : BlurSingletonViewModel(blur), _user(user), _popupManager(popups), _packScreen(packScreen) {}

  // Does nothing while it is shown or about to be. An exchange that is refused is logged, and the screen closes.
  void ShowExchange(int gradeIndex, const Shared::CollectionsExchangerDescription& exchanger,
                    std::vector<std::string> duplicates);

 private:
  struct Reward {
    LunchBoxRewardViewModel RewardViewModel;
    const AnimationReactivePropertyAsset& HideReward;
  };

  void HandleInstanceCreation() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> Setup(int gradeIndex, const Shared::CollectionsExchangerDescription* exchanger,
                  std::vector<std::string> duplicates);
  // How many slots it has filled.
  Awaiter<std::size_t> CollectRewards(const Shared::IAwardResult& award);
  Awaiter<> Reveal(std::vector<Ref<Engine::Rectangle>> places);
  Awaiter<> FlyToPlace(Reward& reward, Vector2 place);
  Awaiter<> Animate(Engine::Rectangle& slot, const Curve* position, const Curve& scale, Vector2 to);

  Shared::IUser& _user;
  PopupManager& _popupManager;
  ICollectionPackScreen& _packScreen;
  std::array<Reward, 4> _rewards{{{LunchBoxRewardViewModel(Model().RewardFirst), Model().VFXEnergy},
                                  {LunchBoxRewardViewModel(Model().RewardSecond), Model().VFXSpark1},
                                  {LunchBoxRewardViewModel(Model().RewardThird), Model().VFXSpark2},
                                  {LunchBoxRewardViewModel(Model().RewardFourth), Model().VFXSpark3}}};
  std::size_t _released = 0;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteAssetLoader;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&LunchBoxViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

}  // namespace Zendrik::Game
