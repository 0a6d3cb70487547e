#pragma once

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Engine {
class InputAction;
}

// A countdown that ends a result screen when the player taps, or when the time is up. The screen holds the view model,
// binds a view to its part (AddView<TapToContinueView>), activates it, starts it once the result is there, and calls
// Update in every frame.
namespace Zendrik::Game {

class TapToContinueViewModel : public ViewModel<> {
 public:
  Trigger CloseTrigger;
  // The share of the time that is left.
  Property<float> Progress;

  void SetDuration(float seconds);
  void Start() { _isStarted = true; }
  void Update();
  // Closes it, once it has been started.
  void OnTouch();
  // Taps elsewhere no longer count.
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

// Image and button may be left out.
struct TapToContinueUIComponent : ViewComponent {
  Ref<Engine::Image> Progress;
  float Duration = 2;
  Ref<Engine::Button> Button;

  static void DeclareFields(Framework::Fields<TapToContinueUIComponent> fields);
};

class TapToContinueView : public View<TapToContinueViewModel, TapToContinueUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
};

}  // namespace Zendrik::Game
