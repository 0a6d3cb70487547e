#include "Zendrik.Scripts/Interface/Components/AnimationCompleteObservers.h"

#include <fmt/format.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIAnimationCompleteObserverComponent, UIAnimatorCompleteObserverComponent> classes;

constexpr float AlmostOver = 0.99f;

}  // namespace

void UIAnimationCompleteObserverComponent::DeclareFields(
    Framework::Fields<UIAnimationCompleteObserverComponent> fields) {
  using Self = UIAnimationCompleteObserverComponent;
  Framework::Members<&Self::AnimationClipName, &Self::_animation>()(fields);
}

void UIAnimationCompleteObserverComponent::OnCreated() {
  if (!_animation) {
    return Engine::Logger::LogError("[UIAnimationCompleteObserverComponent]: Animation field is null!", this);
  }
  _clip = _animation->Find(AnimationClipName);
  if (!_clip) {
    Engine::Logger::LogError(fmt::format("[UIAnimationCompleteObserverComponent]: Animation clip - `{}` not found in "
                                         "Animation Component!",
                                         AnimationClipName),
                             this);
  }
}

void UIAnimationCompleteObserverComponent::Tick() {
  if (!_animation || !_clip) {
    Engine::Logger::LogError(fmt::format("[UIAnimationCompleteObserverComponent]: Animation clip - `{}` cannot be "
                                         "proceed! Check for fields in component!",
                                         AnimationClipName),
                             this);
    return CallComplete();
  }
  const Engine::ClipState* const playing = _animation->Playing();
  _stuckTimer += Engine::Time::Delta();
  if (playing && playing->Name == AnimationClipName) {
    _animationStarted = playing->NormalizedTime() < AlmostOver;
    if (!_animationStarted) CallComplete();
  } else if ((_animationStarted && !playing) || (!_animationStarted && _stuckTimer >= _clip->Length)) {
    _animationStarted = false;
    CallComplete();
  }
}

void UIAnimatorCompleteObserverComponent::DeclareFields(Framework::Fields<UIAnimatorCompleteObserverComponent> fields) {
  using Self = UIAnimatorCompleteObserverComponent;
  Framework::Members<&Self::AnimationClipName, &Self::_animator, &Self::AnimationClipLayerIndex>()(fields);
}

void UIAnimatorCompleteObserverComponent::Tick() {
  if (!_animator) return;
  const Engine::AnimatorStateInfo state = _animator->CurrentState(AnimationClipLayerIndex);
  if (state.Clip && state.Clip->Name() == AnimationClipName && state.NormalizedTime > AlmostOver) CallComplete();
}

}  // namespace Zendrik::Game
