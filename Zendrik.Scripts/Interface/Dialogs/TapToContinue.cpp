#include "Zendrik.Scripts/Interface/Dialogs/TapToContinue.h"

#include "Engine/Frames/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {
namespace {

const Register<TapToContinueUIComponent> classes;

}  // namespace

void TapToContinueViewModel::SetDuration(float seconds) {
  _duration = _remainingTime = seconds;
  UpdateProgress();
}

void TapToContinueViewModel::Update() {
  if (!_isStarted) return;
  _remainingTime -= Engine::Time::Delta();
  UpdateProgress();
  if (_remainingTime <= 0) OnTouch();  // closes the screen
}

void TapToContinueViewModel::OnTouch() {
  if (!_isStarted) return;  // the player can't see the result yet
  _isStarted = false;
  CloseTrigger.Call();
}

void TapToContinueViewModel::EnableButtonCloseOnly() {
  _isButtonCloseOnly = true;
  _touches = {};  // a tap elsewhere doesn't close the screen any more
}

// Called when the screen is shown. A tap closes it, or it closes by itself after some seconds.
Awaiter<> TapToContinueViewModel::Activate() {
  const bool closesByTapAnywhere = !_isButtonCloseOnly;
  if (closesByTapAnywhere && !_touches.IsSubscribed()) {
    _touches = Engine::Input::Actions().Finger0Touch.Started.Listen(On<&TapToContinueViewModel::OnTouchAnywhere>(this));
  }
  UpdateProgress();  // shows how much of these seconds is left
  return ViewModel::Activate();
}

Awaiter<> TapToContinueViewModel::Deactivate() {
  _touches = {};
  _isStarted = false;
  return ViewModel::Deactivate();
}

void TapToContinueUIComponent::DeclareFields(Framework::Fields<TapToContinueUIComponent> fields) {
  using Self = TapToContinueUIComponent;
  Members<&Self::Duration, &Self::Progress, &Self::Button>()(fields);
}

void TapToContinueView::BindViewModel() {
  // The image is filled as far as time is left until the screen closes.
  if (Instance().Progress) Follow(ViewModel().Progress, Instance().Progress);
  Listen(ViewModel().CallShow, [this] { ViewModel().SetDuration(Instance().Duration); });

  if (!Instance().Button) return;  // without a button, a tap anywhere closes the screen
  ViewModel().EnableButtonCloseOnly();
  OnClick(Instance().Button, [this] { ViewModel().OnTouch(); });
}

}  // namespace Zendrik::Game
