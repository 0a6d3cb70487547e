#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"

#include "Engine/Classes/Class.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<LongClickButton, ClickFallbackButton, CooldownDiceRollButton> classes;

}  // namespace

void LongClickButton::OnPointerDown(Engine::PointerEvent& event) {
  _press = &event;
  Button::OnPointerDown(event);
  PointerDown.Raise();
  _startTime = Engine::Time::Now();
  _skipClick = false;
}

void LongClickButton::Update() {
  EndAtDrag();
  if (!_startTime) return;
  const auto held = static_cast<float>(Engine::Time::Now() - *_startTime);
  if (held < _longClickDuration) return LongClickProgress.Raise(held / _longClickDuration);
  _skipClick = true;
  StopWaiting();
  LongClick.Raise();
}

void LongClickButton::StopWaiting() {
  if (std::exchange(_startTime, {})) LongClickProgress.Raise(0);
}

void LongClickButton::EndAtDrag() {
  if (_press && _press->IsDragging) OnPointerExit(*std::exchange(_press, nullptr));
}

void LongClickButton::OnPointerUp(Engine::PointerEvent& event) {
  EndAtDrag();
  _press = nullptr;
  Button::OnPointerUp(event);
  StopWaiting();
}

void LongClickButton::OnPointerClick(Engine::PointerEvent& event) {
  UnblockableClick.Raise();
  if (std::exchange(_skipClick, false)) return;
  StopWaiting();
  Button::OnPointerClick(event);
}

void LongClickButton::OnPointerExit(Engine::PointerEvent&) {
  PointerExit.Raise();
  StopWaiting();
}

// Hidden under the finger, it will not hear of the release.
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
  CanBeUsed() ? Button::OnPointerClick(event) : OnInteractableDisabledClick();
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
