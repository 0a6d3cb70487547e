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

void ViewAnimationBase::Play(std::string_view kind, const std::string& clip, Actions& after) {
  // What is cut short is over as well.
  Actions cutShort = _due && _due != &after ? std::exchange(*_due, {}) : Actions();
  _due = nullptr;
  if (!_animation) _animation = Owner().Find<Engine::Animation>();
  if (clip.empty() || !_animation || !_animation->State(clip)) {
    Engine::Log::Warning(
        fmt::format("Cannot play {0} animation! You need assign {0} clip in ViewAnimationBase!", kind));
    cutShort.insert(cutShort.end(), after.begin(), after.end());
    after.clear();
    return Run(cutShort);
  }
  DataBinding::AnimationExtension::PlayFromStart(*_animation, clip);
  _animation->Sample();
  _due = &after;
  if (!std::exchange(_isWaiting, true)) Framework::Forget(WaitForEnd());
  Run(cutShort);
}

// A clip on an object that is switched off would never end.
Framework::Awaiter<> ViewAnimationBase::WaitForEnd() {
  do {
    co_await Engine::NextFrame();
  } while (_animation && _animation->IsActiveInScene() && _animation->IsPlaying());
  _isWaiting = false;
  if (Actions* const due = std::exchange(_due, nullptr); due && !IsDestroyed()) Run(*due);
}

void ViewSingleAnimation::DeclareFields(Framework::Fields<ViewSingleAnimation> fields) {
  fields("Group", &ViewSingleAnimation::_group);
}

void ViewSingleAnimation::Play(bool forward, Actions& after, Actions& opposite) {
  DataBinding::TweenAnimationGroup& group = DataBinding::WidgetOf(*this, _group);
  DataBinding::TweenAnimation& longest = group.FindLongest();
  Actions cutShort;
  if (longest.IsPlaying()) {
    group.StopAndReset();
    cutShort.swap(opposite);
  }
  longest.AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &after] {
    if (self) Run(after);
  });
  group.Play(forward, false);
  Run(cutShort);
}

void ViewDoubleAnimation::DeclareFields(Framework::Fields<ViewDoubleAnimation> fields) {
  Framework::Members<&ViewDoubleAnimation::_showGroup, &ViewDoubleAnimation::_hideGroup>()(fields);
}

void ViewDoubleAnimation::Play(DataBinding::TweenAnimationGroup& group, Actions& after,
                               DataBinding::TweenAnimationGroup& other, Actions& afterOther) {
  Actions cutShort;
  if (other.FindLongest().IsPlaying()) {
    other.StopAndReset();
    cutShort.swap(afterOther);
  }
  group.FindLongest().AddOnFinish([self = Engine::Ref<ViewAnimation>(this), &after] {
    if (self) Run(after);
  });
  group.Play();
  Run(cutShort);
}

}  // namespace Zendrik::Game
