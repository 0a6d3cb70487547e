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

// How the rewards leave the lunch box. Each flies from StartPoint to CenterPoint, and then to its own place, where it
// disappears at the end. The last key of a curve tells how long that movement takes.
struct LunchBoxSettingsMono : Engine::Component {
  Ref<Engine::Rectangle> StartPoint, CenterPoint;
  Curve CurveToCenterPosition, CurveToCenterScale, CurveToFinalPosition, CurveToFinalScale, CurveHideScale;
  float DelayPauseAfterCenter = 0.1f, DelaySpawnNextReward = 0.1f, DelayStartHideReward = 0.5f,
        DelayHideBetweenReward = 0.5f;
  // The smallest size of a reward (X) and the largest (Y). On the scale curves, 0 stands for the smallest size, and 1
  // for the largest.
  Vector2 StartFinalScale{0, 1};

  using Self = LunchBoxSettingsMono;
  static constexpr Members<&Self::StartPoint, &Self::CenterPoint, &Self::CurveToCenterPosition,
                           &Self::CurveToCenterScale, &Self::CurveToFinalPosition, &Self::CurveToFinalScale,
                           &Self::CurveHideScale, &Self::DelayPauseAfterCenter, &Self::DelaySpawnNextReward,
                           &Self::DelayStartHideReward, &Self::DelayHideBetweenReward, &Self::StartFinalScale>
      DeclareFields{};
};

// A reward from the lunch box: an amount of energy, or several equal packs of cards.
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

  // Puts the reward into the lunch box, at `startPoint`. There it has the size 0, so it can't be seen yet.
  void Setup(Ref<Engine::Sprite> icon, Vector2 startPoint, std::int64_t amount, bool isPack);
  Engine::Rectangle& Root() const { return Engine::Rectangle::Of(*TemplateInstance()); }
};

struct LunchBoxModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimatorReactivePropertyAsset ScreenAnimator;  // has the triggers "Show", "SpawnReward" and "Hide"
  SpriteReactivePropertyAsset LunchBoxBody, LunchBoxCover;
  Int32ReactivePropertyAsset Grade;
  UIBindingBrainPropertyAsset RewardFirst, RewardSecond, RewardThird, RewardFourth;
  RectTransformArrayReactivePropertyAsset PlaceholdersGrade1, PlaceholdersGrade2, PlaceholdersGrade3;
  ReferenceProperty<LunchBoxSettingsMono> Settings;
  AnimationReactivePropertyAsset VFXEnergy, VFXSpark1, VFXSpark2, VFXSpark3;
  VoidCommandAsset OnReleaseReward;  // raised by the animation each time that a reward has to leave the lunch box

  using Self = LunchBoxModel;
  static constexpr Members<&Self::IsActive, &Self::ScreenAnimator, &Self::LunchBoxBody, &Self::LunchBoxCover,
                           &Self::Grade, &Self::RewardFirst, &Self::RewardSecond, &Self::RewardThird,
                           &Self::RewardFourth, &Self::PlaceholdersGrade1, &Self::PlaceholdersGrade2,
                           &Self::PlaceholdersGrade3, &Self::Settings, &Self::VFXEnergy, &Self::VFXSpark1,
                           &Self::VFXSpark2, &Self::VFXSpark3, &Self::OnReleaseReward>
      DeclareFields{};
};

// Trades the player's points and duplicates for a lunch box, and opens it. Energy and packs of cards fly out, and then
// the packs are opened.
class LunchBoxViewModel : public BlurSingletonViewModel<LunchBoxModel> {
 public:
  LunchBoxViewModel(BlurController& blur, Shared::IUser& user, PopupManager& popups, ICollectionPackScreen& packScreen)
      : BlurSingletonViewModel(blur), _user(user), _popupManager(popups), _packScreen(packScreen) {}

  // `gradeIndex` is 0 for the cheapest lunch box. `duplicates` are ids of cards, such as A, A, B for two copies of A.
  // Does nothing if the screen is already shown.
  void ShowExchange(int gradeIndex, const Shared::CollectionsExchangerDescription& exchanger,
                    std::vector<std::string> duplicates);

 private:
  struct Reward {
    LunchBoxRewardViewModel RewardViewModel;
    const AnimationReactivePropertyAsset& HideReward;  // played where the reward disappears
  };

  void HandleInstanceCreation() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> Setup(int gradeIndex, const Shared::CollectionsExchangerDescription* exchanger,
                  std::vector<std::string> duplicates);
  void HandOverPacks(const Shared::IAwardResult& award);
  Awaiter<std::size_t> CollectRewards(const Shared::IAwardResult& award);
  Awaiter<> Reveal(std::vector<Ref<Engine::Rectangle>> places);
  Awaiter<> LetOut(std::size_t index, Ref<Engine::Rectangle> place);
  Awaiter<> HideRewards(std::size_t count);
  Awaiter<> FlyToPlace(Reward& reward, Vector2 place);
  Awaiter<> Animate(Engine::Rectangle& reward, const Curve* moveCurve, const Curve& sizeCurve, Vector2 to);

  Shared::IUser& _user;
  PopupManager& _popupManager;
  ICollectionPackScreen& _packScreen;
  std::array<Reward, 4> _rewards{{{LunchBoxRewardViewModel(Model().RewardFirst), Model().VFXEnergy},
                                  {LunchBoxRewardViewModel(Model().RewardSecond), Model().VFXSpark1},
                                  {LunchBoxRewardViewModel(Model().RewardThird), Model().VFXSpark2},
                                  {LunchBoxRewardViewModel(Model().RewardFourth), Model().VFXSpark3}}};
  std::size_t _released = 0;  // how many rewards the animation has let out so far
  AssetManagement::AssetLoader<Engine::Sprite> _spriteAssetLoader;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&LunchBoxViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

}  // namespace Zendrik::Game
