#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Orvane.DataBinding/Screens/IDataBindingViewAnimation.h"
#include "Orvane.DataBinding/Tweens/Tween.h"

namespace Engine {
class Animation;
}

// How a bound view comes and goes. Its view model first says what is to follow, and then has it played.
namespace Zendrik::Game {

using IViewAnimation = DataBinding::IDataBindingViewAnimation;

class ViewAnimation : public Engine::Component, public IViewAnimation {
 public:
  void InvokeAfterShowCompletion(std::function<void()> action) override { _afterShow.push_back(std::move(action)); }
  void InvokeAfterHideCompletion(std::function<void()> action) override { _afterHide.push_back(std::move(action)); }

 protected:
  using Actions = std::vector<std::function<void()>>;

  static void Run(Actions& actions);

  Actions _afterShow, _afterHide;
};

// Plays the clips "Show" and "Hide" of the animation on its object. Without the clip it warns, and is done at once.
// A show that a hide cuts short is over as well, and the other way round.
class ViewAnimationBase : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play("show", _showClip, _afterShow); }
  void PlayHideAnimation() override { Play("hide", _hideClip, _afterHide); }
  bool IsHiding() const { return _due == &_afterHide; }

  static void DeclareFields(Framework::Fields<ViewAnimationBase> fields);

 private:
  void Play(std::string_view kind, const std::string& clip, Actions& after);
  Framework::Awaiter<> WaitForEnd();

  Engine::Ref<Engine::Animation> _animation;
  std::string _showClip = "Show", _hideClip = "Hide";
  Actions* _due = nullptr;  // at the end of the clip that plays
  bool _isWaiting = false;
};

// Plays a group of tweens to show, and backwards to hide.
class ViewSingleAnimation : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play(true, _afterShow, _afterHide); }
  void PlayHideAnimation() override { Play(false, _afterHide, _afterShow); }

  static void DeclareFields(Framework::Fields<ViewSingleAnimation> fields);

 private:
  void Play(bool forward, Actions& after, Actions& opposite);

  Engine::Ref<DataBinding::TweenAnimationGroup> _group;
};

// Has a group of tweens for each.
class ViewDoubleAnimation : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play(*_showGroup, _afterShow, *_hideGroup, _afterHide); }
  void PlayHideAnimation() override { Play(*_hideGroup, _afterHide, *_showGroup, _afterShow); }

  static void DeclareFields(Framework::Fields<ViewDoubleAnimation> fields);

 private:
  void Play(DataBinding::TweenAnimationGroup& group, Actions& after, DataBinding::TweenAnimationGroup& other,
            Actions& afterOther);

  Engine::Ref<DataBinding::TweenAnimationGroup> _showGroup, _hideGroup;
};

}  // namespace Zendrik::Game
