#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Orvane.DataBinding/Screens/IDataBindingViewAnimation.h"
#include "Orvane.DataBinding/Tweens/Tween.h"

namespace Engine {
class Animation;
}

// Animations with which bound view models show and hide their views. The view model first says what to call when the
// animation has ended (InvokeAfterShowCompletion), and then plays it (PlayShowAnimation).
//
// If a view is hidden while the animation that shows it is still playing, that animation counts as ended, and its
// functions are called. The same happens if a view is shown while it is still being hidden.
namespace Zendrik::Game {

using IViewAnimation = DataBinding::IDataBindingViewAnimation;

// The classes below derive from this one, and play the animation.
class ViewAnimation : public Engine::Component, public IViewAnimation {
 public:
  void InvokeAfterShowCompletion(std::function<void()> action) override { _afterShow.push_back(std::move(action)); }
  void InvokeAfterHideCompletion(std::function<void()> action) override { _afterHide.push_back(std::move(action)); }

 protected:
  using Actions = std::vector<std::function<void()>>;

  static void Run(Actions& actions);  // and empties the list
  void RunAtEndOf(DataBinding::TweenAnimationGroup& group, Actions& actions);
  static Actions Interrupt(DataBinding::TweenAnimationGroup& group, Actions& waiting);

  Actions _afterShow, _afterHide;
};

// Plays two clips of an Animation. If a clip is missing, it counts as ended at once.
class ViewAnimationBase : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play("show", _showClip, _afterShow, _afterHide); }
  void PlayHideAnimation() override { Play("hide", _hideClip, _afterHide, _afterShow); }
  bool IsHiding() const { return _callAtEndOfPlaying == &_afterHide; }

  static void DeclareFields(Framework::Fields<ViewAnimationBase> fields);

 private:
  void Play(std::string_view kind, const std::string& clip, Actions& callAtEnd, Actions& callAtEndOfOpposite);
  bool StartClip(const std::string& clip);
  void RunAtEndOfClip(Actions& callAtEnd);
  Framework::Awaiter<> WaitForEnd();

  Engine::Ref<Engine::Animation> _animation;
  std::string _showClip = "Show", _hideClip = "Hide";
  Actions* _callAtEndOfPlaying = nullptr;  // _afterShow or _afterHide; null if no clip is playing
  bool _isWaiting = false;                 // true while WaitForEnd is running
};

// Plays a group of tweens to show the view, and the same group backwards to hide it.
class ViewSingleAnimation : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play(/*forward=*/true, _afterShow, _afterHide); }
  void PlayHideAnimation() override { Play(/*forward=*/false, _afterHide, _afterShow); }

  static void DeclareFields(Framework::Fields<ViewSingleAnimation> fields);

 private:
  void Play(bool forward, Actions& callAtEnd, Actions& callAtEndOfOpposite);

  Engine::Ref<DataBinding::TweenAnimationGroup> _group;
};

class ViewDoubleAnimation : public ViewAnimation {
 public:
  void PlayShowAnimation() override { Play(*_showGroup, _afterShow, *_hideGroup, _afterHide); }
  void PlayHideAnimation() override { Play(*_hideGroup, _afterHide, *_showGroup, _afterShow); }

  static void DeclareFields(Framework::Fields<ViewDoubleAnimation> fields);

 private:
  void Play(DataBinding::TweenAnimationGroup& group, Actions& callAtEnd, DataBinding::TweenAnimationGroup& opposite,
            Actions& callAtEndOfOpposite);

  Engine::Ref<DataBinding::TweenAnimationGroup> _showGroup, _hideGroup;
};

}  // namespace Zendrik::Game
