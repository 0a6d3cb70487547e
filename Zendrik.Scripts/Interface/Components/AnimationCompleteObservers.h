#pragma once

#include "Engine/Animation/Animator.h"
#include "Orvane.Tools/Reactive/Property.h"

// Components that find out when an animation clip has ended. Whoever waits for it has to call Tick in each frame:
//
//   auto* observer = panel.FindInParents<UIBaseAnimationCompleteObserverComponent>();
//   for (; !observer->AnimationComplete().Value(); observer->Tick()) co_await NextFrame();
namespace Zendrik::Game {

class UIBaseAnimationCompleteObserverComponent : public Engine::Component {
 public:
  std::string AnimationClipName;

  const Tools::Property<bool>& AnimationComplete() const { return _animationComplete; }  // never becomes false again
  virtual void Tick() = 0;

 protected:
  void CallComplete() { _animationComplete.SetValue(true); }

 private:
  Tools::Property<bool> _animationComplete;
};

// If the clip isn't started, it counts as ended after the time that it would have taken.
class UIAnimationCompleteObserverComponent : public UIBaseAnimationCompleteObserverComponent {
 public:
  void OnCreated() override;
  void Tick() override;

  static void DeclareFields(Framework::Fields<UIAnimationCompleteObserverComponent> fields);

 private:
  bool HasClipEnded(const Engine::ClipState* playing) const;

  Engine::Ref<Engine::Animation> _animation;
  Engine::Ref<Engine::AnimationClip> _clip;
  bool _animationStarted = false;
  float _stuckTimer = 0;  // the seconds since the first Tick
};

class UIAnimatorCompleteObserverComponent : public UIBaseAnimationCompleteObserverComponent {
 public:
  int AnimationClipLayerIndex = 0;

  void Tick() override;

  static void DeclareFields(Framework::Fields<UIAnimatorCompleteObserverComponent> fields);

 private:
  Engine::Ref<Engine::Animator> _animator;
};

}  // namespace Zendrik::Game
