#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"

#include "Engine/Animation/Animator.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"

namespace Zendrik::Game {
namespace {

// By AnimatorState.
constexpr std::string_view AnimationTriggers[] = {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"};

}  // namespace

DiceRollButton::DiceRollButton(Shared::IUser& user, DiceRollUIView& view, PopupManager& popupManager,
                               std::function<bool()> isExecuting)
    : _user(user), _view(view), _popupManager(popupManager), _isExecuting(std::move(isExecuting)) {
  LongClickButton& button = *view.ButtonGo;
  Keep(button.PointerDown.Listen(On<&DiceRollButton::OnPointerDown>(this)));
  Keep(button.PointerExit.Listen(On<&DiceRollButton::OnPointerExit>(this)));
  Keep(button.LongClick.Listen(On<&DiceRollButton::OnLongClick>(this)));
  Keep(button.UnblockableClick.Listen(On<&DiceRollButton::OnUnblockableClick>(this)));
  Keep(button.Clicked.Listen(On<&DiceRollButton::OnClick>(this)));
  SetState(RollButtonState::Default);
}

bool DiceRollButton::CanSpeedUp() const {
  return _user.GetCounter("double_tap_to_skip_enabled").Amount() >= 1;
}

bool DiceRollButton::CanAutoRoll() const {
  return _user.GetCounter("auto_roll_enabled").Amount() >= 1 && Shared::TutorialCompleteRequirement().IsMet(_user);
}

bool DiceRollButton::IsRolling() const {
  return _state == RollButtonState::Roll || _state == RollButtonState::RollAfterHold;
}

DiceRollButton::Look DiceRollButton::GetStateGroupState(RollButtonState state) const {
  using enum RollButtonState;
  const Look ready = CanAutoRoll() ? Look::Ready : Look::ReadyWithoutAuto;
  switch (state) {
    case Roll:
    case RollAfterHold:
      return CanSpeedUp() ? Look::Skip : ready;
    case Held:
      return Look::Auto;
    case TryAgain:
      return Look::TryAgain;
    case Next:
      return Look::Next;
    case AutoRollTimer:
      return Look::Countdown;
    case Default:
    case SpeedUp:
      break;
  }
  return ready;
}

void DiceRollButton::SetState(RollButtonState state) {
  _state = state;
  if (!_view) return;
  _view->StateGroup->SetState(static_cast<int>(GetStateGroupState(state)));
  // Each look has its own animator, and one that is put away keeps its trigger.
  PlayAnimation(IsLocked() ? AnimatorState::Disabled : AnimatorState::Normal);
}

void DiceRollButton::ChangeState(RollButtonState state) {
  SetState(state);
  RaiseStateChanged();
}

void DiceRollButton::UpdateCurrentState(bool isAutoActive) {
  if (isAutoActive) return SetState(RollButtonState::Held);
  // Popups that only wait may have to wait for long: for a lesson.
  const bool isRolling = _isExecuting(), isBlocked = !isRolling && _popupManager.IsExecutingPopups();
  if (isRolling && _state == RollButtonState::SpeedUp) return;
  SetState(isRolling || isBlocked ? RollButtonState::Roll : RollButtonState::Default);
  if (isBlocked) PlayAnimation(AnimatorState::Disabled);
}

void DiceRollButton::RollEnd(bool ignoreCurrentState) {
  if (!ignoreCurrentState && !IsRolling() && _state != RollButtonState::SpeedUp) return;
  ChangeState(RollButtonState::Default);
}

void DiceRollButton::CancelHeld() {
  if (_state != RollButtonState::Held) return;
  _isCancelHeldAllowed = false;
  ChangeState(RollButtonState::RollAfterHold);
}

void DiceRollButton::TryHardDisableAutoRoll() {
  if (_state != RollButtonState::Held) return;
  _isWasLongClick = false;
  CancelHeld();
}

Awaiter<> DiceRollButton::AwaitClick(RollButtonState state) {
  SetState(state);
  _isAwaitedPress = false;
  return _awaitedClick.emplace().GetAwaiter();
}

void DiceRollButton::PlayAnimation(AnimatorState state) {
  _lastAnimation = state;
  SetTrigger(state);
}

void DiceRollButton::RestoreAnimatorState() {
  SetTrigger(_lastAnimation == AnimatorState::Highlighted ? AnimatorState::Normal : _lastAnimation);
}

void DiceRollButton::SetTrigger(AnimatorState state) const {
  if (!_view) return;
  Engine::Animator& animator = *_view->Animators.at(static_cast<std::size_t>(GetStateGroupState(_state)));
  // One that no transition has used would overrule this one later.
  for (const std::string_view trigger : AnimationTriggers) animator.ResetTrigger(trigger);
  animator.SetTrigger(AnimationTriggers[static_cast<std::size_t>(state)]);
}

bool DiceRollButton::IsPressedAnimationInProgress() const {
  return _lastAnimation == AnimatorState::Pressed && _view && _view->ButtonGo->IsPointerDown();
}

void DiceRollButton::OnPointerDown() {
  // The last press may have ended unheard, while the button was hidden.
  _needSkipClick = _isWasLongClick = false;
  _isCancelHeldAllowed = _state == RollButtonState::Held;
  _isAwaitedPress = _awaitedClick.has_value();
  _isPointerDownWhileClickBlocked = IsLocked();
  if (!_isPointerDownWhileClickBlocked) PlayAnimation(AnimatorState::Pressed);
}

void DiceRollButton::OnPointerExit() {
  _isWasLongClick = _isAwaitedPress = false;
  if (_lastAnimation == AnimatorState::Pressed && !IsLocked()) PlayAnimation(AnimatorState::Normal);
}

void DiceRollButton::OnLongClick() {
  _isWasLongClick = true;
  if (!IsReadyForAuto()) return;
  _isCancelHeldAllowed = false;
  ChangeState(RollButtonState::Held);
}

void DiceRollButton::OnUnblockableClick() {
  if (IsLocked()) return;
  const bool wasLongClick = std::exchange(_isWasLongClick, false);
  if (_state == RollButtonState::Held) {
    if (!_isCancelHeldAllowed) return;
    _needSkipClick = !wasLongClick;
    CancelHeld();
  } else if (wasLongClick && _state != RollButtonState::SpeedUp && _view->ButtonGo->CanBeUsed()) {
    // A long press that has started no auto roll counts as a tap.
    OnClick();
  }
}

void DiceRollButton::OnClick() {
  using enum RollButtonState;
  if (std::exchange(_needSkipClick, false) || IsLocked() || _isPointerDownWhileClickBlocked) return;
  switch (_state) {
    case Default:
      if (!CanRoll) return PlayAnimation(AnimatorState::Normal);
      _state = Roll;
      break;
    case Roll:
    case RollAfterHold:
      if (CanHold) _state = SpeedUp;
      break;
    case TryAgain:
    case Next:
      if (_isAwaitedPress && _awaitedClick) std::exchange(_awaitedClick, {})->Complete();
      break;
    case AutoRollTimer:
      OnSkipTimerClickTrigger.Call();
      break;
    case Held:
    case SpeedUp:
      break;
  }
  ChangeState(_state);
}

}  // namespace Zendrik::Game
