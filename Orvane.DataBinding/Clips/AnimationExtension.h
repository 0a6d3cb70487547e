#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Animation/Animation.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Animator;
}

// The usual ways to play the clips of an Animation:
//
//   co_await AnimationExtension::PlayFromStartAsync(_door, "Open");
//
// An empty name stands for the default clip. Functions that return a number return how many seconds the clip takes, or
// 0 if there is no such clip. With `immediately` set, the clip begins at its end, so that only its last frame is seen.
namespace DataBinding::AnimationExtension {

using Engine::Animation;
using Framework::CancellationToken;

float PlayFromStart(Animation& animation, std::string_view clip = {}, bool immediately = false, float speed = 1);
// Plays the clip backwards from its end.
float PlayInvert(Animation& animation, std::string_view clip = {}, bool immediately = false, float speed = 1);
float BlendFromStart(Animation& animation, std::string_view clip, float targetWeight, float fadeLength,
                     bool immediately = false, float speed = 1);
// These let the default clip go on from where it is, forwards or backwards, and return how many seconds are left.
float PlayFromCurrentTime(Animation& animation, float speed = 1);
float PlayInvertFromCurrentTime(Animation& animation, float speed = 1);
// After a clip was played backwards, lets it run forwards again.
void ResetAnimationSpeed(Animation& animation, std::string_view clip);

// Stops all clips, and shows the first frame of `clip`, or its last frame if `invert` is set.
void Reset(Animation& animation, std::string_view clip = {}, bool invert = false);
void SetLastFrame(Animation& animation, std::string_view clip = {});
std::vector<std::string> GetAnimations(Animation& animation);

// Both functions complete when the animation plays nothing any more or is destroyed.
Framework::Awaiter<float> PlayFromStartAsync(Engine::Ref<Animation> animation, std::string clip = {},
                                             bool immediately = false, float speed = 1, CancellationToken token = {});
Framework::Awaiter<float> PlayInvertAsync(Engine::Ref<Animation> animation, std::string clip = {},
                                          bool immediately = false, float speed = 1, CancellationToken token = {});
// Skips the rest of the default clip: plays it so fast that it ends within a frame. Its events are still raised.
Framework::Awaiter<> Complete(Engine::Ref<Animation> animation, CancellationToken token = {});

// Calls `onComplete` when the clip's length and the delay have passed in game time. Cancel the token to prevent that.
void ScheduleCompletionAction(const Engine::AnimationClip& clip, std::function<void()> onComplete,
                              CancellationToken token = {}, int endDelayMs = 0);
// Returns how many seconds the clip takes at the animator's present speed, or 0 if anything is missing.
float GetAnimationLength(const Engine::Animator* animator, std::string_view animationName);

}  // namespace DataBinding::AnimationExtension
