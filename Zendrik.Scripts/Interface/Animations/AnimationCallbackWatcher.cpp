/*
 * Lets an animation's event race a timer that starts in the constructor, with _invoked recording
 * that one of the two has already come.
 */
#include "Zendrik.Scripts/Interface/Animations/AnimationCallbackWatcher.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

AnimationCallbackWatcher::AnimationCallbackWatcher(float seconds, std::function<void()> callback, std::string label)
    : _label(std::move(label)) {
  _tasks.Start(Watch(seconds, std::move(callback)));
}

bool AnimationCallbackWatcher::CompleteFromAnimation() {
  _tasks.Stop();
  // The exchange also marks the event as handled, so a second call returns false even if the timer
  // never ran out.
  if (!std::exchange(_invoked, true)) return true;
  Engine::Logger::LogWarning("AnimationCallbackWatcher: Animation Callback triggered method " + _label +
                             " after Timer");
  return false;
}

Framework::Awaiter<> AnimationCallbackWatcher::Watch(float seconds, std::function<void()> callback) {
  co_await Engine::Seconds(seconds);
  // Set before the callback, so that CompleteFromAnimation already returns false if the callback
  // calls it.
  _invoked = true;
  Engine::Logger::LogWarning("AnimationCallbackWatcher: Timer triggered before " + _label + " callback from Animation");
  if (callback) callback();
}

}  // namespace Zendrik::Game
