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

// The usual ways to play a clip. No name means the default clip. Those that play give the seconds that it takes;
// without such a clip they do nothing and give 0. Immediately means that it is at its end already.
namespace DataBinding::AnimationExtension {

using Engine::Animation;
using Framework::CancellationToken;

float PlayFromStart(Animation& animation, std::string_view clip = {}, bool immediately = false, float speed = 1);
// Backwards from its end.
float PlayInvert(Animation& animation, std::string_view clip = {}, bool immediately = false, float speed = 1);
float BlendFromStart(Animation& animation, std::string_view clip, float targetWeight, float fadeLength,
                     bool immediately = false, float speed = 1);
float PlayFromCurrentTime(Animation& animation, float speed = 1);
float PlayInvertFromCurrentTime(Animation& animation, float speed = 1);
// Forwards again.
void ResetAnimationSpeed(Animation& animation, std::string_view clip);

// Stops all clips and shows the first frame of this one, or, inverted, its last.
void Reset(Animation& animation, std::string_view clip = {}, bool invert = false);
void SetLastFrame(Animation& animation, std::string_view clip = {});
std::vector<std::string> GetAnimations(Animation& animation);

// They end when the animation plays nothing any more, or has gone.
Framework::Awaiter<float> PlayFromStartAsync(Engine::Ref<Animation> animation, std::string clip = {},
                                             bool immediately = false, float speed = 1, CancellationToken token = {});
Framework::Awaiter<float> PlayInvertAsync(Engine::Ref<Animation> animation, std::string clip = {},
                                          bool immediately = false, float speed = 1, CancellationToken token = {});
// Runs the default clip to its end within a frame, with its events.
Framework::Awaiter<> Complete(Engine::Ref<Animation> animation, CancellationToken token = {});

// Calls back after the clip's length and the delay, in game time, unless it is called off.
void ScheduleCompletionAction(const Engine::AnimationClip& clip, std::function<void()> onComplete,
                              CancellationToken token = {}, int endDelayMs = 0);
// At the animator's speed. 0 without an animator or a controller, and with a warning without such a clip.
float GetAnimationLength(const Engine::Animator* animator, std::string_view animationName);

}  // namespace DataBinding::AnimationExtension
