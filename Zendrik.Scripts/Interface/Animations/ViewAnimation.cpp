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

// Plays one of the two clips. `after` has the functions to call when it has ended. `kind` is only for the log.
void ViewAnimationBase::Play(std::string_view kind, const std::string& clip, Actions& after) {
  // If the other clip is still playing, it ends here. Its functions are called below.
  Actions afterOther;
  const bool isOtherPlaying = _due && _due != &after;
  if (isOtherPlaying) afterOther = std::exchange(*_due, {});
  _due = nullptr;

  if (!_animation) _animation = Owner().Find<Engine::Animation>();
  const bool hasClip = !clip.empty() && _animation && _animation->State(clip);
  if (!hasClip) {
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
  if (!_isWaiting) {
    _isWaiting = true;
    Framework::Forget(WaitForEnd());
  }
  Run(afterOther);
}

// Waits until the present clip has ended, and then calls its functions. If the object is switched off, the clip stops
// and would never end, so it counts as ended.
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

// Plays the tweens forwards or backwards. `after` has the functions to call when they have ended, and `afterOpposite`
// those of the other direction.
void ViewSingleAnimation::Play(bool forward, Actions& after, Actions& afterOpposite) {
  DataBinding::TweenAnimationGroup& group = DataBinding::WidgetOf(*this, _group);
  DataBinding::TweenAnimation& longest = group.FindLongest();

  // If the tweens are still running in the other direction, that ends here. Its functions are called below.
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

// Plays one of the two groups. `after` has the functions to call when it has ended, and `afterOther` those of the other
// group.
void ViewDoubleAnimation::Play(DataBinding::TweenAnimationGroup& group, Actions& after,
                               DataBinding::TweenAnimationGroup& other, Actions& afterOther) {
  // If the other group is still playing, it ends here. Its functions are called below.
  Actions interrupted;
  if (other.FindLongest().IsPlaying()) {
    other.StopAndReset();
    interrupted.swap(afterOther);
  }

  group.FindLongest().AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &after] {
    if (self) Run(after);
  });
  group.Play();
  Run(interrupted);
}

}  // namespace Zendrik::Game
