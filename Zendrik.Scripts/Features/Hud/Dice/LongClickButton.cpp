#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"

#include "Engine/Classes/Class.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<LongClickButton, ClickFallbackButton, CooldownDiceRollButton> classes;

}  // namespace

void LongClickButton::OnPointerDown(Engine::PointerEvent& event) {
  _press = &event;  // a finger is on the button now
  Button::OnPointerDown(event);
  PointerDown.Raise();
  _startTime = Engine::Time::Now();
  _skipClick = false;  // this press isn't a long click yet
}

void LongClickButton::Update() {
  EndAtDrag();  // a finger that drags doesn't press the button anymore
  const bool isWaiting = _startTime.has_value();
  if (!isWaiting) return;

  const auto secondsPressed = static_cast<float>(Engine::Time::Now() - *_startTime);
  if (secondsPressed < _longClickDuration) {
    LongClickProgress.Raise(secondsPressed / _longClickDuration);
    return;
  }
  _skipClick = true;  // when the finger is lifted, this isn't a tap too: see OnPointerClick
  StopWaiting();
  LongClick.Raise();
}

// Called when the press has ended, or has become a long click.
void LongClickButton::StopWaiting() {
  const bool wasWaiting = std::exchange(_startTime, {}).has_value();
  if (wasWaiting) LongClickProgress.Raise(0);
}

// A finger that has begun to drag something counts as if it had left the button.
void LongClickButton::EndAtDrag() {
  if (!_press || !_press->IsDragging) return;
  Engine::PointerEvent& press = *std::exchange(_press, nullptr);
  OnPointerExit(press);
}

void LongClickButton::OnPointerUp(Engine::PointerEvent& event) {
  EndAtDrag();
  _press = nullptr;
  Button::OnPointerUp(event);
  StopWaiting();
}

void LongClickButton::OnPointerClick(Engine::PointerEvent& event) {
  UnblockableClick.Raise();
  const bool wasLongClick = std::exchange(_skipClick, false);
  if (wasLongClick) return;
  StopWaiting();                  // this press was too short to become a long click
  Button::OnPointerClick(event);  // raises Clicked
}

void LongClickButton::OnPointerExit(Engine::PointerEvent&) {
  PointerExit.Raise();
  StopWaiting();
}

// When the button is hidden during a press, OnPointerUp isn't called.
void LongClickButton::OnDisabled() {
  Button::OnDisabled();
  _press = nullptr;
  StopWaiting();
}

void LongClickButton::DeclareFields(Framework::Fields<LongClickButton> fields) {
  using Self = LongClickButton;
  Button::DeclareFields(fields);
  Framework::Members<&Self::_longClickDuration, &Self::LongClickProgress, &Self::LongClick, &Self::PointerDown,
                     &Self::PointerExit, &Self::UnblockableClick>()(fields);
}

void ClickFallbackButton::OnPointerClick(Engine::PointerEvent& event) {
  if (CanBeUsed()) {
    Button::OnPointerClick(event);
  } else {
    OnInteractableDisabledClick();
  }
}

void ClickFallbackButton::DeclareFields(Framework::Fields<ClickFallbackButton> fields) {
  Button::DeclareFields(fields);
  fields("OnInteractableDisabledClick", &ClickFallbackButton::_onInteractableDisabledClick);
}

void CooldownDiceRollButton::Update() {
  if (_cooldownTimer > _cooldownTime) return;
  _cooldownTimer += Engine::Time::Delta();
  _cooldownImage->SetFillAmount(1 - _cooldownTimer / _cooldownTime);
}

void CooldownDiceRollButton::DeclareFields(Framework::Fields<CooldownDiceRollButton> fields) {
  Framework::Members<&CooldownDiceRollButton::_cooldownTime, &CooldownDiceRollButton::_cooldownImage>()(fields);
}

void CooldownDiceRollButton::DeclareMethods(Engine::Methods<CooldownDiceRollButton> methods) {
  methods("ResetCoolDown", &CooldownDiceRollButton::ResetCoolDown);
}

}  // namespace Zendrik::Game
