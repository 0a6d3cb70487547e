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

// Called in each frame. Counts the time down, and closes the result screen when no time is left.
void TapToContinueViewModel::Update() {
  if (!_isStarted) return;
  _remainingTime -= Engine::Time::Delta();
  UpdateProgress();
  if (_remainingTime <= 0) OnTouch();
}

// Closes the result screen. Does nothing before Start is called, for the player can't see the result yet.
void TapToContinueViewModel::OnTouch() {
  if (!_isStarted) return;
  _isStarted = false;
  CloseTrigger.Call();
}

// From now on, only the button closes the result screen, and not a tap elsewhere.
void TapToContinueViewModel::EnableButtonCloseOnly() {
  _isButtonCloseOnly = true;
  _touches = {};
}

// Called when a result screen is shown. Lets a tap anywhere close it, unless the screen has a button for this. If the
// player does nothing, Update closes the screen after some seconds.
Awaiter<> TapToContinueViewModel::Activate() {
  const bool closesByTapAnywhere = !_isButtonCloseOnly;
  if (closesByTapAnywhere && !_touches.IsSubscribed()) {
    _touches = Engine::Input::Actions().Finger0Touch.Started.Listen(On<&TapToContinueViewModel::OnTouchAnywhere>(this));
  }
  UpdateProgress();  // shows how much time is left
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

// Shows on a result screen how much time is left until it closes by itself, and lets its button close it.
void TapToContinueView::BindViewModel() {
  // The image is filled as far as time is left. The time begins again whenever the screen is shown.
  if (Instance().Progress) Follow(ViewModel().Progress, Instance().Progress);
  Listen(ViewModel().CallShow, [this] { ViewModel().SetDuration(Instance().Duration); });

  // If the template has a button, only the button closes the screen.
  if (!Instance().Button) return;
  ViewModel().EnableButtonCloseOnly();
  OnClick(Instance().Button, [this] { ViewModel().OnTouch(); });
}

}  // namespace Zendrik::Game
