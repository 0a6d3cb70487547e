#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

class PopupManager;
struct DiceRollUIView;

enum class RollButtonState {
  Default,        // the player can roll
  Roll,           // a single roll is running, or a popup is shown
  Held,           // auto roll is on
  SpeedUp,        // the rest of the roll is skipped
  TryAgain,       // the button says "Again", and waits for a tap
  Next,           // the button says "Next", and waits for a tap
  RollAfterHold,  // auto roll has been switched off during a roll, which is still running
  AutoRollTimer,  // counts down, then auto roll goes on
};

// A tap rolls, and a long press switches auto roll on. Another tap switches auto roll off, or speeds up a single roll.
// DiceRollUIPresenter then does what the new state requires.
class DiceRollButton : Bindings {
 public:
  enum class AnimatorState { Normal, Highlighted, Pressed, Selected, Disabled };
  // The view has one state in StateGroup and one animator for each look, in this order.
  enum class Look { Ready, Auto, TryAgain, Skip, Next, ReadyWithoutAuto, Countdown };

  // If a lesson sets this to false, the player can neither switch auto roll on nor speed up a roll.
  static inline bool CanHold = true;
  static inline bool CanRoll = true;

  DiceRollButton(Shared::IUser& user, DiceRollUIView& view, PopupManager& popupManager,
                 std::function<bool()> isExecuting);

  // Raised when the state has changed, and also after a tap that hasn't changed it.
  Framework::Event<RollButtonState> StateChanged;
  // Called when the player taps the button during the countdown to auto roll.
  Tools::Trigger OnSkipTimerClickTrigger;

  RollButtonState State() const { return _state; }
  // Returns true if a long press would switch auto roll on now.
  bool IsReadyForAuto() const { return _state == RollButtonState::Default && CanHold && CanRoll && CanAutoRoll(); }
  Look GetStateGroupState(RollButtonState state) const;

  // These two don't raise StateChanged. UpdateCurrentState chooses the state that matches what is going on, for example
  // Held if auto roll is on (`isAutoActive`).
  void SetState(RollButtonState state);
  void UpdateCurrentState(bool isAutoActive);

  void RaiseStateChanged() { StateChanged.Raise(_state); }
  // Makes the button ready for the next roll. If `ignoreCurrentState` is false, this ends only a single roll, and not
  // auto roll.
  void RollEnd(bool ignoreCurrentState);
  // Both switch auto roll off, if it is on. Use TryHardDisableAutoRoll if the finger that has switched it on may still
  // be on the button: otherwise, lifting it would count as a tap.
  void CancelHeld();
  void TryHardDisableAutoRoll();

  // Shows "Next" or "Again" on the button until the player taps it. Then the caller has to set the button's next state.
  Awaiter<> AwaitNext() { return AwaitClick(RollButtonState::Next); }
  Awaiter<> AwaitTryAgain() { return AwaitClick(RollButtonState::TryAgain); }

  void PlayAnimation(AnimatorState animation);
  // Call this when the button is shown again, because a hidden animator forgets its state.
  void RestoreAnimatorState();
  bool IsPressedAnimationInProgress() const;

 private:
  bool CanSpeedUp() const;
  bool CanAutoRoll() const;
  bool IsRolling() const;
  bool IsLocked() const { return IsRolling() && !CanSpeedUp(); }
  void ChangeState(RollButtonState state);
  void SetTrigger(AnimatorState animation) const;
  Awaiter<> AwaitClick(RollButtonState state);

  void OnPointerDown();
  void OnPointerExit();
  void OnLongClick();
  void OnUnblockableClick();
  void EndAutoRollByPress(bool wasLongPress);
  void TapByLongPress();
  void OnClick();
  RollButtonState ApplyTap();

  Shared::IUser& _user;
  Ref<DiceRollUIView> _view;
  PopupManager& _popupManager;
  std::function<bool()> _isExecuting;

  RollButtonState _state = RollButtonState::Default;
  AnimatorState _lastAnimation = AnimatorState::Normal;
  std::optional<Framework::Deferred<>> _awaitedClick;

  // What is known about the present press of the button, or about the last one.
  bool _needSkipClick = false;                   // this press has switched auto roll off, so OnClick ignores it
  bool _isPointerDownWhileClickBlocked = false;  // this press began while the button was locked
  bool _isCancelHeldAllowed = false;             // this press may switch auto roll off
  bool _isWasLongClick = false;                  // this press has lasted long enough for auto roll
  bool _isAwaitedPress = false;                  // this press began while the button asked for a tap
};

}  // namespace Zendrik::Game
