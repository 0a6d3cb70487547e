#include "Orvane.DataBinding/Clips/AnimationExtension.h"

#include <fmt/format.h>

#include <cmath>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"

namespace DataBinding::AnimationExtension {
namespace {

using Engine::ClipState;
using Engine::Ref;
using Framework::Awaiter;

// Null without such a clip.
ClipState* Prepare(Animation& animation, std::string_view clip, float speed, bool atEnd) {
  ClipState* const state = animation.State(clip);
  if (!state) return nullptr;
  state->Speed = speed;
  state->SetNormalizedTime(atEnd ? 1 : 0);
  return state;
}

float PlayAt(Animation& animation, std::string_view clip, float speed, bool atEnd) {
  const ClipState* const state = Prepare(animation, clip, speed, atEnd);
  if (!state) return 0;
  animation.Play(state->Name);
  return state->Length() / std::abs(speed);
}

float GoOn(Animation& animation, float speed) {
  ClipState* const state = animation.State();
  if (!state) return 0;
  state->Speed = speed;
  animation.Play();
  return (speed < 0 ? state->Time : state->Length() - state->Time) / std::abs(speed);
}

Awaiter<float> PlayToEnd(Ref<Animation> animation, std::string clip, bool immediately, float speed,
                         CancellationToken token) {
  if (!animation || !animation->State(clip)) co_return 0;
  const float duration = PlayAt(*animation, clip, speed, immediately == (speed > 0));
  while (!immediately && animation && animation->IsPlaying() && !token.IsCancelled()) co_await Engine::NextFrame(token);
  co_return duration;
}

Awaiter<> CallAfter(double seconds, std::function<void()> onComplete, CancellationToken token) {
  if (seconds > 0) co_await Engine::Seconds(seconds, token);
  if (onComplete && !token.IsCancelled()) onComplete();
}

}  // namespace

float PlayFromStart(Animation& animation, std::string_view clip, bool immediately, float speed) {
  return PlayAt(animation, clip, speed, immediately);
}

float PlayInvert(Animation& animation, std::string_view clip, bool immediately, float speed) {
  return PlayAt(animation, clip, -speed, !immediately);
}

float BlendFromStart(Animation& animation, std::string_view clip, float targetWeight, float fadeLength,
                     bool immediately, float speed) {
  const ClipState* const state = Prepare(animation, clip, speed, immediately);
  if (!state) return 0;
  animation.Blend(clip, targetWeight, fadeLength);
  return state->Length() / speed;
}

float PlayFromCurrentTime(Animation& animation, float speed) {
  return GoOn(animation, speed);
}

float PlayInvertFromCurrentTime(Animation& animation, float speed) {
  return GoOn(animation, -speed);
}

void ResetAnimationSpeed(Animation& animation, std::string_view clip) {
  if (ClipState* const state = animation.State(clip)) state->Speed = std::abs(state->Speed);
}

void Reset(Animation& animation, std::string_view clip, bool invert) {
  animation.Show(clip, invert ? 1 : 0);
}

void SetLastFrame(Animation& animation, std::string_view clip) {
  Reset(animation, clip, true);
}

std::vector<std::string> GetAnimations(Animation& animation) {
  std::vector<std::string> names;
  for (const ClipState& state : animation.States()) names.push_back(state.Name);
  return names;
}

Awaiter<float> PlayFromStartAsync(Ref<Animation> animation, std::string clip, bool immediately, float speed,
                                  CancellationToken token) {
  return PlayToEnd(animation, std::move(clip), immediately, std::abs(speed), std::move(token));
}

Awaiter<float> PlayInvertAsync(Ref<Animation> animation, std::string clip, bool immediately, float speed,
                               CancellationToken token) {
  return PlayToEnd(animation, std::move(clip), immediately, -std::abs(speed), std::move(token));
}

Awaiter<> Complete(Ref<Animation> animation, CancellationToken token) {
  if (!animation || !animation->State() || token.IsCancelled()) co_return;
  const float speed = std::exchange(animation->State()->Speed, 999);
  animation->Play();
  // Called late in a frame, the clip has its turn only after the next update.
  const bool wasCancelled = co_await Engine::WasCancelled(Engine::Until(
      [animation, frames = 0]() mutable { return !animation || !animation->IsPlaying() || ++frames == 2; }, token));
  if (animation && animation->State()) animation->State()->Speed = speed;
  if (wasCancelled) throw Framework::CancelledError();
}

void ScheduleCompletionAction(const Engine::AnimationClip& clip, std::function<void()> onComplete,
                              CancellationToken token, int endDelayMs) {
  Framework::Forget(CallAfter(clip.Length + std::max(endDelayMs, 0) / 1000.0, std::move(onComplete), std::move(token)));
}

float GetAnimationLength(const Engine::Animator* animator, std::string_view animationName) {
  if (!animator || !animator->Controller()) return 0;
  for (const Engine::AnimationClip* clip : animator->Controller()->Clips()) {
    if (clip->Name() == animationName) return clip->Length / animator->Speed;
  }
  Engine::Logger::LogWarning(fmt::format("Animation '{}' not found in {}", animationName, animator->Name()));
  return 0;
}

}  // namespace DataBinding::AnimationExtension
