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

ClipState* Prepare(Animation& animation, std::string_view clip, float speed, bool atEnd) {
  ClipState* const state = animation.State(clip);
  if (!state) return nullptr;
  state->Speed = speed;
  state->SetNormalizedTime(atEnd ? 1 : 0);
  return state;
}

// A negative speed plays the clip backwards. Returns how many seconds the whole clip takes.
float PlayAt(Animation& animation, std::string_view clip, float speed, bool atEnd) {
  const ClipState* const state = Prepare(animation, clip, speed, atEnd);
  if (!state) return 0;
  animation.Play(state->Name);
  return state->Length() / std::abs(speed);
}

// Plays the default clip from where it is; a negative speed plays it backwards. Returns how many seconds are left.
float GoOn(Animation& animation, float speed) {
  ClipState* const state = animation.State();
  if (!state) return 0;
  state->Speed = speed;
  animation.Play();
  const float clipLeft = speed < 0 ? state->Time : state->Length() - state->Time;
  return clipLeft / std::abs(speed);
}

// Waits until the animation plays nothing any more; a negative speed plays the clip backwards. If `immediately` is set,
// shows only the last moment, and doesn't wait.
Awaiter<float> PlayToEnd(Ref<Animation> animation, std::string clip, bool immediately, float speed,
                         CancellationToken token) {
  if (!animation || !animation->State(clip)) co_return 0;

  // The last moment of a clip that is played backwards is its beginning.
  const bool isForwards = speed > 0;
  const bool atEnd = isForwards ? immediately : !immediately;
  const float duration = PlayAt(*animation, clip, speed, atEnd);
  if (immediately) co_return duration;

  while (animation && animation->IsPlaying() && !token.IsCancelled()) co_await Engine::NextFrame(token);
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

// Starts a clip while others are playing, and lets it mix with them little by little. If `immediately` is set, only the
// clip's last moment is seen. Always returns how many seconds the whole clip takes, whatever part of it is seen.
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
  Reset(animation, clip, /*invert=*/true);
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

// Skips the rest of the default clip.
Awaiter<> Complete(Ref<Animation> animation, CancellationToken token) {
  if (!animation || !animation->State() || token.IsCancelled()) co_return;
  constexpr float fastestSpeed = 999;
  const float usualSpeed = std::exchange(animation->State()->Speed, fastestSpeed);
  animation->Play();

  // Wait until the clip has ended, which takes one frame or two. A clip that loops never ends, so stop waiting after
  // two frames.
  auto hasEnded = [animation, frames = 0]() mutable {
    if (!animation || !animation->IsPlaying()) return true;
    ++frames;
    return frames == 2;
  };
  const bool wasCancelled = co_await Engine::WasCancelled(Engine::Until(hasEnded, token));

  if (animation && animation->State()) animation->State()->Speed = usualSpeed;
  if (wasCancelled) throw Framework::CancelledError();
}

void ScheduleCompletionAction(const Engine::AnimationClip& clip, std::function<void()> onComplete,
                              CancellationToken token, int endDelayMs) {
  const double endDelay = std::max(endDelayMs, 0) / 1000.0;
  Framework::Forget(CallAfter(clip.Length + endDelay, std::move(onComplete), std::move(token)));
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
