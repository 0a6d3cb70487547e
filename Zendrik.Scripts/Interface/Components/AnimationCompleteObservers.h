#pragma once

#include "Engine/Animation/Animator.h"
#include "Orvane.Tools/Reactive/Property.h"

// Components that tell when a clip of the interface has been played. Whoever waits for that lets them look once in
// every frame:
//
//   auto* observer = panel.FindInParents<UIBaseAnimationCompleteObserverComponent>();
//   for (; !observer->AnimationComplete().Value(); observer->Tick()) co_await NextFrame();
namespace Zendrik::Game {

class UIBaseAnimationCompleteObserverComponent : public Engine::Component {
 public:
  std::string AnimationClipName;

  // Stays true from the first time on.
  const Tools::Property<bool>& AnimationComplete() const { return _animationComplete; }
  virtual void Tick() = 0;

 protected:
  void CallComplete() { _animationComplete.SetValue(true); }

 private:
  Tools::Property<bool> _animationComplete;
};

// A clip that does not start counts as played once somebody has waited for as long as it lasts.
class UIAnimationCompleteObserverComponent : public UIBaseAnimationCompleteObserverComponent {
 public:
  void OnCreated() override;
  void Tick() override;

  static void DeclareFields(Framework::Fields<UIAnimationCompleteObserverComponent> fields);

 private:
  Engine::Ref<Engine::Animation> _animation;
  Engine::Ref<Engine::AnimationClip> _clip;
  bool _animationStarted = false;
  float _stuckTimer = 0;  // in seconds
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
