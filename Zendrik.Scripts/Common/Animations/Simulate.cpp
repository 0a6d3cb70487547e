/*
 * Stands in for playing an animation by running a coroutine on a component that just waits as long
 * as the clip lasts.
 */
#include "Zendrik.Scripts/Common/Animations/Simulate.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {
namespace {

// Takes its arguments by value, since the coroutine outlives the call that starts it. A clip of
// 1.5 seconds with a delay of 0.5 completes after 2 seconds; if both are 0, it completes without
// waiting.
Framework::Awaiter<> WaitOut(float length, float endDelay, std::function<void()> onComplete) {
  if (length > 0) co_await Engine::Seconds(length);
  if (endDelay > 0) co_await Engine::Seconds(endDelay);
  if (onComplete) onComplete();
}

}  // namespace

Engine::Routine Simulate(const Engine::AnimationClip& clip, Engine::Component& behaviour,
                         std::function<void()> onComplete, float endDelay) {
  return behaviour.StartRoutine(WaitOut(clip.Length, endDelay, std::move(onComplete)));
}

// Uses the default delay of 0.
Engine::Routine Simulate(Engine::Animation& animation, Engine::Component& behaviour, std::function<void()> onComplete) {
  return Simulate(*Engine::Ref(animation.Find()), behaviour, std::move(onComplete));
}

}  // namespace Zendrik::Game
