#pragma once

#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"
#include "Zendrik.Scripts/Interface/Animations/AnimatedLayoutGroup.h"
#include "Zendrik.Scripts/Interface/Animations/LargeCounterAnimation.h"

// The marks of the picks, the strip of prizes and the way out, of the cumulative card. Each stands beside an Animation
// that has the clips which it names.
namespace Zendrik::Game {

class TooltipInstancer;

// The mark of one pick.
struct ChanceProgressCardUIComponent : Engine::Component {
  Awaiter<float> PlaySelect() const { return PlayOwnClip(*this, "Select"); }
  Awaiter<float> PlaySuccess() const { return PlayOwnClip(*this, "Success"); }
  Awaiter<float> PlayFail() const { return PlayOwnClip(*this, "Fail"); }
  void SetSuccessState() const;
};

// What has been won of one counter. Its tweens are on its own object.
class CumulativeRewardUIComponent : public Engine::Component, public IAnimatedLayoutItem {
 public:
  Ref<Engine::Image> Icon;
  Ref<LargeCounterAnimation> Amount;

  void Init(Ref<Engine::Sprite> icon, std::int64_t amount) const;
  // Fades in, and counts up from 0.
  Awaiter<> Play() const;
  void ShowInstantly() const;
  Awaiter<> AddToCounter(std::int64_t amount) const;
  void PlayComplete() const { Forget(PlayOwnClip(*this, "Success")); }
  void PlayFail() const { Forget(PlayOwnClip(*this, "Fail")); }
  // Not while a clip plays.
  void PlayHit() const;
  // Asks the strip for room.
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
  Ref<Engine::Object> Hint;  // while it is empty
  Ref<AnimatedLayoutGroup> Layout;
  std::vector<Ref<CumulativeRewardUIComponent>> Rewards;

  Awaiter<float> PlayComplete();
  Awaiter<float> PlayFail();
  // Those two clips call it for each of the rewards.
  void PlayAnimation(int index);

  using Self = CumulativeRewardsContainerUIComponent;
  static constexpr Members<&Self::Hint, &Self::Layout, &Self::Rewards> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods) { methods("PlayAnimation", &Self::PlayAnimation); }

 private:
  bool _isPositive = false;
};

// Beside its Button, and the tooltip that says why there is nothing to leave with yet.
struct CumulativeChoiceCardCloseButton : Engine::Component {
  Ref<Engine::Button> Button() const;
  void Show() const;
  Awaiter<> Hide() const;
  void SetTooltipActiveStatus(bool isActive) const;
};

}  // namespace Zendrik::Game
