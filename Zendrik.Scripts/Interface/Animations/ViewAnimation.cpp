#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ViewAnimationBase, ViewSingleAnimation, ViewDoubleAnimation> classes;

}  // namespace

void ViewAnimation::Run(Actions& actions) {
  for (const auto& action : std::exchange(actions, {})) {
    if (action) action();
  }
}

void ViewAnimation::RunAtEndOf(DataBinding::TweenAnimationGroup& group, Actions& actions) {
  // The group ends together with its longest tween.
  group.FindLongest().AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &actions] {
    if (self) Run(actions);
  });
}

// Stops a group of tweens, which are small animations, if it is still playing. `waiting` has the functions that were to
// be called at its end. Returns these functions, for the caller to call them, and empties `waiting`. If the group
// wasn't playing, returns an empty list.
ViewAnimation::Actions ViewAnimation::Interrupt(DataBinding::TweenAnimationGroup& group, Actions& waiting) {
  const bool isPlaying = group.FindLongest().IsPlaying();  // the group ends together with its longest tween
  if (!isPlaying) return {};
  group.StopAndReset();
  return std::exchange(waiting, {});
}

void ViewAnimationBase::DeclareFields(Framework::Fields<ViewAnimationBase> fields) {
  using Self = ViewAnimationBase;
  Framework::Members<&Self::_showClip, &Self::_hideClip, &Self::_animation>()(fields);
}

// Plays the clip that shows or hides the view, and calls the functions in `after` at its end. `kind` is only for the
// log.
void ViewAnimationBase::Play(std::string_view kind, const std::string& clip, Actions& after) {
  Actions callNow = InterruptOtherClip(after);  // the functions that wait for the opposite clip, if it is still playing
  const bool hasClip = StartClip(clip);
  if (hasClip) {
    RunAtEndOfClip(after);
  } else {
    Engine::Log::Warning(
        fmt::format("Cannot play {0} animation! You need assign {0} clip in ViewAnimationBase!", kind));

    // Without a clip, there is no end at which the functions in `after` could be called, so call them now.
    callNow.insert(callNow.end(), after.begin(), after.end());
    after.clear();
  }
  Run(callNow);
}

// One clip shows the view, and another one hides it. Called before one of them is played. If the opposite clip is still
// playing, it counts as ended: returns the functions that were to be called at its end, for the caller to call them.
// `after` has the functions of the clip that is played next.
ViewAnimation::Actions ViewAnimationBase::InterruptOtherClip(const Actions& after) {
  Actions* const waiting = std::exchange(_callAtEnd, nullptr);
  const bool isOtherPlaying = waiting && waiting != &after;
  return isOtherPlaying ? std::exchange(*waiting, {}) : Actions();
}

// Plays a clip from its beginning. Returns false if there is no such clip.
bool ViewAnimationBase::StartClip(const std::string& clip) {
  if (!_animation) _animation = Owner().Find<Engine::Animation>();
  const bool hasClip = !clip.empty() && _animation && _animation->State(clip);
  if (!hasClip) return false;
  DataBinding::AnimationExtension::PlayFromStart(*_animation, clip);
  _animation->Sample();  // shows the clip's first frame now, and not only in the next frame of the game
  return true;
}

// Makes WaitForEnd call the functions in `after` when the clip that is playing has ended.
void ViewAnimationBase::RunAtEndOfClip(Actions& after) {
  _callAtEnd = &after;
  if (_isWaiting) return;  // WaitForEnd still runs for the previous clip, and now waits for the new one
  _isWaiting = true;
  Framework::Forget(WaitForEnd());
}

// Waits until the clip that is playing has ended, and then calls the functions that wait for this (_callAtEnd). If the
// object is switched off, the clip stops and would never end, so it counts as ended.
Framework::Awaiter<> ViewAnimationBase::WaitForEnd() {
  do {
    co_await Engine::NextFrame();
  } while (_animation && _animation->IsActiveInScene() && _animation->IsPlaying());
  _isWaiting = false;

  Actions* const waiting = std::exchange(_callAtEnd, nullptr);
  if (waiting && !IsDestroyed()) Run(*waiting);
}

void ViewSingleAnimation::DeclareFields(Framework::Fields<ViewSingleAnimation> fields) {
  fields("Group", &ViewSingleAnimation::_group);
}

// Plays a group of tweens, which are small animations: forwards to show the view, or backwards to hide it. Calls the
// functions in `after` at the end. If the group is still playing in the opposite direction, that counts as ended, and
// the functions in `afterOpposite` are called at once.
void ViewSingleAnimation::Play(bool forward, Actions& after, Actions& afterOpposite) {
  DataBinding::TweenAnimationGroup& group = DataBinding::WidgetOf(*this, _group);
  Actions callNow = Interrupt(group, afterOpposite);  // empty if the group isn't playing
  RunAtEndOf(group, after);
  group.Play(forward, /*immediately=*/false);
  Run(callNow);
}

void ViewDoubleAnimation::DeclareFields(Framework::Fields<ViewDoubleAnimation> fields) {
  Framework::Members<&ViewDoubleAnimation::_showGroup, &ViewDoubleAnimation::_hideGroup>()(fields);
}

// Plays the group of tweens that shows or hides the view, and calls the functions in `after` at its end. If the
// opposite group (`other`) is still playing, it counts as ended, and the functions in `afterOther` are called at once.
void ViewDoubleAnimation::Play(DataBinding::TweenAnimationGroup& group, Actions& after,
                               DataBinding::TweenAnimationGroup& other, Actions& afterOther) {
  Actions callNow = Interrupt(other, afterOther);  // empty if the other group isn't playing
  RunAtEndOf(group, after);
  group.Play();
  Run(callNow);
}

}  // namespace Zendrik::Game
