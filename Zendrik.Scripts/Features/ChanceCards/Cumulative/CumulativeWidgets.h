#pragma once

#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"
#include "Zendrik.Scripts/Interface/Animations/AnimatedLayoutGroup.h"
#include "Zendrik.Scripts/Interface/Animations/LargeCounterAnimation.h"

// Parts of the screen on which the player picks cards again and again.
namespace Zendrik::Game {

class TooltipInstancer;

// A mark for one of the player's picks. It shows whether this pick comes next (Select), was good, or was bad.
struct ChanceProgressCardUIComponent : Engine::Component {
  Awaiter<float> PlaySelect() const { return PlayOwnClip(*this, "Select"); }
  Awaiter<float> PlaySuccess() const { return PlayOwnClip(*this, "Success"); }
  Awaiter<float> PlayFail() const { return PlayOwnClip(*this, "Fail"); }
  void SetSuccessState() const;  // without an animation
};

// Shows how much the player has collected of one counter, such as energy.
class CumulativeRewardUIComponent : public Engine::Component, public IAnimatedLayoutItem {
 public:
  Ref<Engine::Image> Icon;
  Ref<LargeCounterAnimation> Amount;

  void Init(Ref<Engine::Sprite> icon, std::int64_t amount) const;
  // Fades the prize in, and counts its amount up from 0.
  Awaiter<> Play() const;
  void ShowInstantly() const;
  Awaiter<> AddToCounter(std::int64_t amount) const;
  void PlayComplete() const { Forget(PlayOwnClip(*this, "Success")); }
  void PlayFail() const { Forget(PlayOwnClip(*this, "Fail")); }
  // Called when an icon has arrived at the prize.
  void PlayHit() const;
  // Asks the list of prizes to make room for this prize.
  void RequestStart() { Started.Raise(*this); }

  Engine::Object& Transform() const override { return Owner(); }
  bool State() const override { return Owner().IsActiveInScene(); }
  void SetState(bool isShown) override { Owner().SetActive(isShown); }
  Awaiter<> Move(Vector3 destination) override;

  using Self = CumulativeRewardUIComponent;
  static constexpr Members<&Self::Icon, &Self::Amount> DeclareFields{};
};

class CumulativeRewardsContainerUIComponent : public Engine::Component {
 public:
  Ref<Engine::Object> Hint;  // shown while the list is empty
  Ref<AnimatedLayoutGroup> Layout;
  std::vector<Ref<CumulativeRewardUIComponent>> Rewards;

  Awaiter<float> PlayComplete();
  Awaiter<float> PlayFail();
  void PlayAnimation(int index);

  using Self = CumulativeRewardsContainerUIComponent;
  static constexpr Members<&Self::Hint, &Self::Layout, &Self::Rewards> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods) { methods("PlayAnimation", &Self::PlayAnimation); }

 private:
  bool _isPositive = false;  // whether the clip "Complete" was played last
};

// The button with which the player takes the prizes and leaves. At the beginning, its tooltip explains that there is
// nothing to take yet.
struct CumulativeChoiceCardCloseButton : Engine::Component {
  Ref<Engine::Button> Button() const;
  void Show() const;
  Awaiter<> Hide() const;
  void SetTooltipActiveStatus(bool isActive) const;
};

}  // namespace Zendrik::Game
