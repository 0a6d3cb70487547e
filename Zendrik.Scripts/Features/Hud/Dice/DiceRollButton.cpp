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

// In the order of AnimatorState.
constexpr std::string_view AnimationTriggers[] = {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"};

}  // namespace

// `isExecuting` returns true while a roll is being shown on the board.
DiceRollButton::DiceRollButton(Shared::IUser& user, DiceRollUIView& view, PopupManager& popupManager,
                               std::function<bool()> isExecuting)
    : _user(user), _view(view), _popupManager(popupManager), _isExecuting(std::move(isExecuting)) {
  // A tap raises UnblockableClick and then Clicked. After a long press, or while the button is blocked, only
  // UnblockableClick is raised.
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
    // A single roll is running, or the last roll of auto roll, which has been switched off. A tap skips the rest of it.
    case Roll:
    case RollAfterHold:
      return CanSpeedUp() ? Look::Skip : ready;
    case Held:  // auto roll is on
      return Look::Auto;
    case TryAgain:
      return Look::TryAgain;
    case Next:
      return Look::Next;
    case AutoRollTimer:
      return Look::Countdown;
    case Default:
    case SpeedUp:  // the roll is over in a moment, so the button already looks ready for the next one
      break;
  }
  return ready;
}

void DiceRollButton::SetState(RollButtonState state) {
  _state = state;
  if (!_view) return;
  _view->StateGroup->SetState(static_cast<int>(GetStateGroupState(state)));
  // Each look of the button has its own animator, and that of the new look may still show an old state.
  PlayAnimation(IsLocked() ? AnimatorState::Disabled : AnimatorState::Normal);
}

void DiceRollButton::ChangeState(RollButtonState state) {
  SetState(state);
  RaiseStateChanged();
}

// Called, for example, after the board has been loaded or a popup was closed.
void DiceRollButton::UpdateCurrentState(bool isAutoActive) {
  if (isAutoActive) {
    SetState(RollButtonState::Held);  // this state means that auto roll is on
    return;
  }

  const bool isRolling = _isExecuting();
  if (isRolling) {
    if (_state != RollButtonState::SpeedUp) SetState(RollButtonState::Roll);
    return;
  }

  // While a popup is open, the state Roll keeps a tap from starting a roll. Popups that are only waiting don't matter:
  // they may have to wait long, for example until a lesson is over.
  if (_popupManager.IsExecutingPopups()) {
    SetState(RollButtonState::Roll);
    PlayAnimation(AnimatorState::Disabled);
    return;
  }
  SetState(RollButtonState::Default);
}

void DiceRollButton::RollEnd(bool ignoreCurrentState) {
  const bool isInRoll = IsRolling() || _state == RollButtonState::SpeedUp;
  if (isInRoll || ignoreCurrentState) ChangeState(RollButtonState::Default);
}

// Switches auto roll off. The roll that is going on isn't interrupted.
void DiceRollButton::CancelHeld() {
  if (_state != RollButtonState::Held) return;
  _isCancelHeldAllowed = false;
  ChangeState(RollButtonState::RollAfterHold);
}

// The finger that has switched auto roll on may still lie on the button.
void DiceRollButton::TryHardDisableAutoRoll() {
  if (_state != RollButtonState::Held) return;
  _isWasLongClick = false;  // otherwise the end of this press would count as a tap
  CancelHeld();
}

Awaiter<> DiceRollButton::AwaitClick(RollButtonState state) {
  SetState(state);
  _isAwaitedPress = false;  // a press that has already begun isn't the tap that the button asks for
  return _awaitedClick.emplace().GetAwaiter();
}

void DiceRollButton::PlayAnimation(AnimatorState animation) {
  _lastAnimation = animation;
  SetTrigger(animation);
}

void DiceRollButton::RestoreAnimatorState() {
  // "Highlighted" is only a short flash, and must not be repeated.
  const bool isFlash = _lastAnimation == AnimatorState::Highlighted;
  SetTrigger(isFlash ? AnimatorState::Normal : _lastAnimation);
}

void DiceRollButton::SetTrigger(AnimatorState animation) const {
  if (!_view) return;
  const Look look = GetStateGroupState(_state);  // for example, the button says "Next"
  Engine::Animator& animator = *_view->Animators.at(static_cast<std::size_t>(look));  // each look has its own
  // If the animator hasn't followed an earlier trigger yet, it might follow it after the new one, and end in the old
  // state.
  for (const std::string_view trigger : AnimationTriggers) animator.ResetTrigger(trigger);
  animator.SetTrigger(AnimationTriggers[static_cast<std::size_t>(animation)]);
}

bool DiceRollButton::IsPressedAnimationInProgress() const {
  return _lastAnimation == AnimatorState::Pressed && _view && _view->ButtonGo->IsPointerDown();
}

void DiceRollButton::OnPointerDown() {
  // If the button was hidden during the last press, the end of that press was never reported.
  _isWasLongClick = false;
  _needSkipClick = false;

  // What this press does when the finger is lifted depends on the button's state now, which may change until then.
  _isCancelHeldAllowed = _state == RollButtonState::Held;  // during auto roll, the press switches it off
  _isAwaitedPress = _awaitedClick.has_value();             // if the button says "Next" or "Again", the press answers it
  _isPointerDownWhileClickBlocked = IsLocked();            // if the button is locked, the press has no effect

  if (!IsLocked()) PlayAnimation(AnimatorState::Pressed);
}

// Called when the finger leaves the button without lifting. The press then has no effect.
void DiceRollButton::OnPointerExit() {
  _isWasLongClick = false;
  _isAwaitedPress = false;
  if (_lastAnimation == AnimatorState::Pressed && !IsLocked()) PlayAnimation(AnimatorState::Normal);
}

// The finger is still on the button.
void DiceRollButton::OnLongClick() {
  _isWasLongClick = true;
  if (!IsReadyForAuto()) return;
  _isCancelHeldAllowed = false;  // the end of this press must not switch auto roll off again
  ChangeState(RollButtonState::Held);
}

// Called when the finger is lifted from the button, even if another part of the game has blocked it. So during auto
// roll, the player can always switch auto roll off. After a real tap, OnClick is called next.
void DiceRollButton::OnUnblockableClick() {
  if (IsLocked()) return;  // a single roll is running, and the player can't speed rolls up yet
  const bool wasLongPress = std::exchange(_isWasLongClick, false);

  const bool isAutoRollOn = _state == RollButtonState::Held;
  if (isAutoRollOn) {
    // Set at the beginning of a press if auto roll is on (OnPointerDown). OnLongClick resets it when it switches it on.
    const bool wasOnBeforePress = _isCancelHeldAllowed;
    if (wasOnBeforePress) EndAutoRollByPress(wasLongPress);  // otherwise, this press has just switched it on
  } else if (wasLongPress) {
    TapByLongPress();  // the long press couldn't switch auto roll on, so it does the same as a tap
  }
}

void DiceRollButton::EndAutoRollByPress(bool wasLongPress) {
  const bool isTap = !wasLongPress;
  _needSkipClick = isTap;  // OnClick is called next, and has to ignore this tap
  CancelHeld();            // switches auto roll off
}

// A long press that couldn't switch auto roll on does the same as a tap.
void DiceRollButton::TapByLongPress() {
  const bool canTap = _state != RollButtonState::SpeedUp && _view->ButtonGo->CanBeUsed();
  if (canTap) OnClick();
}

void DiceRollButton::OnClick() {
  // OnUnblockableClick is called first. If it has switched auto roll off, this tap does nothing else.
  const bool hasSwitchedAutoRollOff = std::exchange(_needSkipClick, false);
  if (hasSwitchedAutoRollOff || IsLocked() || _isPointerDownWhileClickBlocked) return;

  const bool isForbidden = _state == RollButtonState::Default && !CanRoll;  // a lesson hasn't allowed rolling yet
  if (isForbidden) {
    PlayAnimation(AnimatorState::Normal);  // the button no longer looks pressed
    return;
  }
  // ChangeState tells the new state to the DiceRollUIPresenter, even if it is the same as before. At the state Roll,
  // for example, the presenter rolls the dice.
  const RollButtonState next = ApplyTap();
  ChangeState(next);
}

// Returns the state that the button has after a tap.
RollButtonState DiceRollButton::ApplyTap() {
  using enum RollButtonState;
  switch (_state) {
    case Default:
      return Roll;
    case Roll:           // a single roll is running
    case RollAfterHold:  // auto roll has been switched off, but its last roll is still running
      // By setting CanHold to false, a lesson forbids two things: switching auto roll on, and speeding up a roll.
      return CanHold ? SpeedUp : _state;
    case TryAgain:
    case Next:
      // The button says "Again" or "Next", and AwaitClick waits for a tap. _isAwaitedPress is false if the finger was
      // already on the button when these words appeared. Lifting it is no answer to them.
      if (_isAwaitedPress && _awaitedClick) std::exchange(_awaitedClick, {})->Complete();
      break;
    case AutoRollTimer:
      OnSkipTimerClickTrigger.Call();  // ends the countdown, so that auto roll goes on
      break;
    case Held:     // auto roll is on; OnUnblockableClick has already handled this press
    case SpeedUp:  // the roll can't be sped up a second time
      break;
  }
  return _state;  // Complete or Call may have changed it
}

}  // namespace Zendrik::Game
