#include "Zendrik.Scripts/Interface/Components/AnimationCompleteObservers.h"

#include <fmt/format.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIAnimationCompleteObserverComponent, UIAnimatorCompleteObserverComponent> classes;

constexpr float AlmostOver = 0.99f;  // a clip that has been played so far counts as ended; 1 is the whole clip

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
  _clip = _animation->Find(AnimationClipName);  // Tick finds out when this clip has ended
  if (!_clip) {
    Engine::Logger::LogError(fmt::format("[UIAnimationCompleteObserverComponent]: Animation clip - `{}` not found in "
                                         "Animation Component!",
                                         AnimationClipName),
                             this);
  }
}

void UIAnimationCompleteObserverComponent::Tick() {
  // Without a clip, there is nothing to wait for.
  if (!_animation || !_clip) {
    Engine::Logger::LogError(fmt::format("[UIAnimationCompleteObserverComponent]: Animation clip - `{}` cannot be "
                                         "proceed! Check for fields in component!",
                                         AnimationClipName),
                             this);
    return CallComplete();
  }

  _stuckTimer += Engine::Time::Delta();  // if the clip never starts, HasClipEnded returns true after some time
  const Engine::ClipState* const playing = _animation->Playing();
  if (HasClipEnded(playing)) {
    _animationStarted = false;
    CallComplete();
  } else if (playing && playing->Name == AnimationClipName) {
    _animationStarted = true;  // so that HasClipEnded knows later that the clip was playing
  }
}

// `playing` may be another clip, or null.
bool UIAnimationCompleteObserverComponent::HasClipEnded(const Engine::ClipState* playing) const {
  const bool isClipPlaying = playing && playing->Name == AnimationClipName;
  if (isClipPlaying) {
    const bool isStillRunning = playing->NormalizedTime() < AlmostOver;
    return !isStillRunning;  // in its last moments, the clip counts as ended already
  }

  // The clip was playing in an earlier frame, and has ended since. If another clip has followed it at once, wait until
  // that one has ended too.
  if (_animationStarted) return !playing;

  // The clip may never start, so it counts as ended after the time that it would have taken.
  return _stuckTimer >= _clip->Length;
}

void UIAnimatorCompleteObserverComponent::DeclareFields(Framework::Fields<UIAnimatorCompleteObserverComponent> fields) {
  using Self = UIAnimatorCompleteObserverComponent;
  Framework::Members<&Self::AnimationClipName, &Self::_animator, &Self::AnimationClipLayerIndex>()(fields);
}

void UIAnimatorCompleteObserverComponent::Tick() {
  if (!_animator) return;
  const Engine::AnimatorStateInfo state = _animator->CurrentState(AnimationClipLayerIndex);
  const bool isClipPlaying = state.Clip && state.Clip->Name() == AnimationClipName;
  if (isClipPlaying && state.NormalizedTime > AlmostOver) CallComplete();
}

}  // namespace Zendrik::Game
