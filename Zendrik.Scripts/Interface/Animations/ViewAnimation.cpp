#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Canvas.h"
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
  Framework::Members<&Self::_showClip, &Self::_hideClip, &Self::_animation, &Self::_onlyIfAsked>()(fields);
}

void ViewAnimationBase::SwitchOn(Engine::Object& root) {
  if (auto* const animation = root.Find<ViewAnimationBase>()) animation->FinishLeaving();
  root.SetActive(true);
}

void ViewAnimationBase::SwitchOff(Engine::Object& root, bool isAskedToFade) {
  auto* const view = root.Find<ViewAnimationBase>();
  auto* const group = root.Find<Engine::CanvasGroup>();
  const bool fades = view && group && (isAskedToFade || !view->_onlyIfAsked);
  if (!fades || !root.IsActiveInScene()) return root.SetActive(false);
  if (std::exchange(view->_isLeaving, true)) return;
  group->BlocksRaycasts = false;
  view->InvokeAfterHideCompletion([self = Engine::Ref(view)] {
    if (self) self->FinishLeaving();
  });
  view->PlayHideAnimation();
}

// Leaves everything as it was before the clip, for the next show may move less.
void ViewAnimationBase::FinishLeaving() {
  if (!std::exchange(_isLeaving, false)) return;
  if (_animation && _animation->State(_hideClip)) _animation->Show(_hideClip, 0);
  Owner().Find<Engine::CanvasGroup>()->BlocksRaycasts = true;
  Owner().SetActive(false);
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
  // What leaves while it still comes in has less of the way to go, and would flash up whole at its beginning.
  const Engine::ClipState* const playing = _animation->Playing();
  const bool turnsBack = &after == &_afterHide && playing && playing->Name == _showClip;
  const float done = turnsBack ? 1 - std::min(playing->NormalizedTime(), 1.0f) : 0;
  DataBinding::AnimationExtension::PlayFromStart(*_animation, clip);
  _animation->State(clip)->SetNormalizedTime(done);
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
