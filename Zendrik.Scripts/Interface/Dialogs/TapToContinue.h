#pragma once

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Engine {
class InputAction;
}

// Lets the player close a screen, such as the result of a fight, by a tap. If there is no tap, the screen closes by
// itself after some seconds. A screen uses it like this:
//
// 1. It has a TapToContinueViewModel, and makes a view for it by AddView<TapToContinueView>.
// 2. It activates the view model when it is shown itself, and calls Update in each frame.
// 3. It calls Start as soon as the player can see the result. The time counts from then on.
// 4. It closes when CloseTrigger is called.
namespace Zendrik::Game {

class TapToContinueViewModel : public ViewModel<> {
 public:
  Trigger CloseTrigger;
  Property<float> Progress;  // the share of the time that is left, from 1 to 0

  void SetDuration(float seconds);
  void Start() { _isStarted = true; }
  void Update();
  void OnTouch();
  void EnableButtonCloseOnly();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnTouchAnywhere(const Engine::InputAction&) { OnTouch(); }
  void UpdateProgress() { Progress.SetValue(_duration > 0 ? _remainingTime / _duration : 0); }

  Subscription _touches;
  float _duration = 0, _remainingTime = 0;
  bool _isStarted = false;
  bool _isButtonCloseOnly = false;
};

struct TapToContinueUIComponent : ViewComponent {
  Ref<Engine::Image> Progress;  // is filled as far as time is left; may be null
  float Duration = 2;           // how many seconds it takes until the screen closes by itself
  Ref<Engine::Button> Button;   // closes the screen; if it is null, a tap anywhere does so

  static void DeclareFields(Framework::Fields<TapToContinueUIComponent> fields);
};

class TapToContinueView : public View<TapToContinueViewModel, TapToContinueUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
};

}  // namespace Zendrik::Game
