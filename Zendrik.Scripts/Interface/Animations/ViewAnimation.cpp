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

// Returns the functions that wait for the end of these tweens (`waiting`), so that the caller can call them now.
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

// Plays the clip that shows the view, or the opposite one, which hides it. The functions in `callAtEnd` are called when
// this clip has ended. If the opposite clip is still playing, it ends here, and its functions are called at once.
void ViewAnimationBase::Play(std::string_view kind, const std::string& clip, Actions& callAtEnd,
                             Actions& callAtEndOfOpposite) {
  // `_callAtEndOfPlaying` points to the functions of the clip that is playing now, and so tells which clip this is.
  const bool isOppositePlaying = _callAtEndOfPlaying == &callAtEndOfOpposite;
  Actions callNow = isOppositePlaying ? std::exchange(callAtEndOfOpposite, {}) : Actions();
  _callAtEndOfPlaying = nullptr;  // RunAtEndOfClip sets it again

  const bool hasClip = StartClip(clip);
  if (hasClip) {
    RunAtEndOfClip(callAtEnd);
  } else {
    Engine::Log::Warning(
        fmt::format("Cannot play {0} animation! You need assign {0} clip in ViewAnimationBase!", kind));

    // Without a clip, there is no end to wait for.
    callNow.insert(callNow.end(), callAtEnd.begin(), callAtEnd.end());
    callAtEnd.clear();
  }
  Run(callNow);  // last, because one of these functions may play another animation
}

bool ViewAnimationBase::StartClip(const std::string& clip) {
  if (!_animation) _animation = Owner().Find<Engine::Animation>();
  const bool hasClip = !clip.empty() && _animation && _animation->State(clip);
  if (!hasClip) return false;
  DataBinding::AnimationExtension::PlayFromStart(*_animation, clip);
  _animation->Sample();  // shows the clip's first frame now, and not only in the next frame of the game
  return true;
}

void ViewAnimationBase::RunAtEndOfClip(Actions& callAtEnd) {
  _callAtEndOfPlaying = &callAtEnd;
  if (_isWaiting) return;  // WaitForEnd still runs for the previous clip, and now waits for the new one
  _isWaiting = true;
  Framework::Forget(WaitForEnd());
}

// Waits until no clip is playing any more, and then calls the functions that wait for this. If Play starts another clip
// meanwhile, `_callAtEndOfPlaying` points to the functions of the new clip from then on.
Framework::Awaiter<> ViewAnimationBase::WaitForEnd() {
  // If the object is switched off, the clip stops and would never end, so it counts as ended.
  do {
    co_await Engine::NextFrame();
  } while (_animation && _animation->IsActiveInScene() && _animation->IsPlaying());
  _isWaiting = false;

  // Null if Play was called meanwhile for a clip that doesn't exist. Then Play has called the functions itself.
  Actions* const functions = std::exchange(_callAtEndOfPlaying, nullptr);
  if (functions && !IsDestroyed()) Run(*functions);
}

void ViewSingleAnimation::DeclareFields(Framework::Fields<ViewSingleAnimation> fields) {
  fields("Group", &ViewSingleAnimation::_group);
}

// The tweens, which are small animations, play forwards to show the view, and backwards to hide it.
void ViewSingleAnimation::Play(bool forward, Actions& callAtEnd, Actions& callAtEndOfOpposite) {
  DataBinding::TweenAnimationGroup& group = DataBinding::WidgetOf(*this, _group);

  // If the group still plays in the opposite direction, this ends, and those who wait for the end are called below.
  Actions callNow = Interrupt(group, callAtEndOfOpposite);
  RunAtEndOf(group, callAtEnd);
  group.Play(forward, /*immediately=*/false);
  Run(callNow);  // last, because one of these functions may play another animation
}

void ViewDoubleAnimation::DeclareFields(Framework::Fields<ViewDoubleAnimation> fields) {
  Framework::Members<&ViewDoubleAnimation::_showGroup, &ViewDoubleAnimation::_hideGroup>()(fields);
}

// One group of tweens, which are small animations, shows the view, and the other one hides it.
void ViewDoubleAnimation::Play(DataBinding::TweenAnimationGroup& group, Actions& callAtEnd,
                               DataBinding::TweenAnimationGroup& opposite, Actions& callAtEndOfOpposite) {
  // If the opposite group is still playing, it ends, and those who wait for its end are called below.
  Actions callNow = Interrupt(opposite, callAtEndOfOpposite);
  RunAtEndOf(group, callAtEnd);
  group.Play();
  Run(callNow);  // last, because one of these functions may play another animation
}

}  // namespace Zendrik::Game
