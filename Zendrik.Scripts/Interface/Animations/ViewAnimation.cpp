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

void ViewAnimationBase::DeclareFields(Framework::Fields<ViewAnimationBase> fields) {
  using Self = ViewAnimationBase;
  Framework::Members<&Self::_showClip, &Self::_hideClip, &Self::_animation>()(fields);
}

// Plays one of the two clips, which show and hide the view. `after` has the functions to call when the clip has ended.
// `kind` is only for the log.
void ViewAnimationBase::Play(std::string_view kind, const std::string& clip, Actions& after) {
  // _due refers to the functions of the clip that is playing. If the other clip is playing, it is interrupted here, and
  // its functions are called below.
  Actions afterOther;
  const bool isOtherPlaying = _due && _due != &after;
  if (isOtherPlaying) afterOther = std::exchange(*_due, {});
  _due = nullptr;

  if (!_animation) _animation = Owner().Find<Engine::Animation>();
  const bool hasClip = !clip.empty() && _animation && _animation->State(clip);
  if (!hasClip) {
    // There is nothing to wait for, so call all functions now.
    Engine::Log::Warning(
        fmt::format("Cannot play {0} animation! You need assign {0} clip in ViewAnimationBase!", kind));
    Actions all = std::move(afterOther);
    all.insert(all.end(), after.begin(), after.end());
    after.clear();
    return Run(all);
  }

  DataBinding::AnimationExtension::PlayFromStart(*_animation, clip);
  _animation->Sample();  // shows the clip's first frame now, and not only in the next frame of the game
  _due = &after;

  // WaitForEnd calls the functions at the end of the clip. If WaitForEnd is still running because of the other clip, it
  // now waits for the new clip instead.
  if (!_isWaiting) {
    _isWaiting = true;
    Framework::Forget(WaitForEnd());
  }
  Run(afterOther);
}

// Waits until the clip that is playing has ended, and then calls its functions, to which _due refers. If the object is
// switched off, the clip stops and would never end, so it counts as ended.
Framework::Awaiter<> ViewAnimationBase::WaitForEnd() {
  do {
    co_await Engine::NextFrame();
  } while (_animation && _animation->IsActiveInScene() && _animation->IsPlaying());
  _isWaiting = false;

  Actions* const due = std::exchange(_due, nullptr);
  if (due && !IsDestroyed()) Run(*due);
}

void ViewSingleAnimation::DeclareFields(Framework::Fields<ViewSingleAnimation> fields) {
  fields("Group", &ViewSingleAnimation::_group);
}

// Plays a group of tweens, which are small animations: forwards to show the view, or backwards to hide it. `after` has
// the functions to call when the tweens have ended, and `afterOpposite` those of the other direction.
void ViewSingleAnimation::Play(bool forward, Actions& after, Actions& afterOpposite) {
  DataBinding::TweenAnimationGroup& group = DataBinding::WidgetOf(*this, _group);
  DataBinding::TweenAnimation& longest = group.FindLongest();  // all tweens have ended when this one has

  // If the tweens are still running in the other direction, stop them. The functions that wait for their end are called
  // below.
  Actions interrupted;
  if (longest.IsPlaying()) {
    group.StopAndReset();
    interrupted.swap(afterOpposite);
  }

  longest.AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &after] {
    if (self) Run(after);
  });
  group.Play(forward, /*immediately=*/false);
  Run(interrupted);
}

void ViewDoubleAnimation::DeclareFields(Framework::Fields<ViewDoubleAnimation> fields) {
  Framework::Members<&ViewDoubleAnimation::_showGroup, &ViewDoubleAnimation::_hideGroup>()(fields);
}

// Plays one of the two groups of tweens, of which one shows the view and the other hides it. `after` has the functions
// to call when the group has ended, and `afterOther` those of the other group.
void ViewDoubleAnimation::Play(DataBinding::TweenAnimationGroup& group, Actions& after,
                               DataBinding::TweenAnimationGroup& other, Actions& afterOther) {
  // If the other group is still playing, stop it. The functions that wait for its end are called below.
  Actions interrupted;
  if (other.FindLongest().IsPlaying()) {
    other.StopAndReset();
    interrupted.swap(afterOther);
  }

  // The group ends together with its longest tween. This object may be destroyed before that.
  group.FindLongest().AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &after] {
    if (self) Run(after);
  });
  group.Play();
  Run(interrupted);
}

}  // namespace Zendrik::Game
