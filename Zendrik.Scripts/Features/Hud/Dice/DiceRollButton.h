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

// The button that rolls the dice. It decides what a touch means, by the state that it is in: a tap rolls, and a long
// press switches auto roll on. Another tap switches auto roll off, or speeds up a single roll. DiceRollUIPresenter then
// does what the new state requires.
class DiceRollButton : Bindings {
 public:
  enum class AnimatorState { Normal, Highlighted, Pressed, Selected, Disabled };
  // How the button looks. The view has one state in StateGroup and one animator for each look, in this order.
  enum class Look { Ready, Auto, TryAgain, Skip, Next, ReadyWithoutAuto, Countdown };

  // The story can set this to false. Then the player can neither switch auto roll on nor speed up a roll.
  static inline bool CanHold = true;
  // The story can set this to false. Then the player can't roll at all, until the tutorial has said what to do.
  static inline bool CanRoll = true;

  DiceRollButton(Shared::IUser& user, DiceRollUIView& view, PopupManager& popupManager,
                 std::function<bool()> isExecuting);

  // Raised when the state has changed, and also after a tap that hasn't changed it. A listener may change the state
  // again.
  Framework::Event<RollButtonState> StateChanged;
  // Called when the player taps the button during the countdown to auto roll.
  Tools::Trigger OnSkipTimerClickTrigger;

  RollButtonState State() const { return _state; }
  // Returns true if a long press would switch auto roll on now.
  bool IsReadyForAuto() const { return _state == RollButtonState::Default && CanHold && CanRoll && CanAutoRoll(); }
  Look GetStateGroupState(RollButtonState state) const;

  // SetState and UpdateCurrentState change the state without raising StateChanged. UpdateCurrentState chooses the state
  // that matches what is going on, for example Held if auto roll is on (`isAutoActive`).
  void SetState(RollButtonState state);
  void UpdateCurrentState(bool isAutoActive);

  void RaiseStateChanged() { StateChanged.Raise(_state); }
  // Sets the state to Default after a roll. If `ignoreCurrentState` is false, this happens only if a single roll is
  // running, and not during auto roll.
  void RollEnd(bool ignoreCurrentState);
  // CancelHeld and TryHardDisableAutoRoll switch auto roll off, if it is on. Use TryHardDisableAutoRoll if the finger
  // that has switched it on may still be on the button. Otherwise, lifting this finger would count as a tap.
  void CancelHeld();
  void TryHardDisableAutoRoll();

  // Shows "Next" or "Try again" on the button, and waits until the player taps it. Then the caller has to set the
  // button's next state.
  Awaiter<> AwaitNext() { return AwaitClick(RollButtonState::Next); }
  Awaiter<> AwaitTryAgain() { return AwaitClick(RollButtonState::TryAgain); }

  void PlayAnimation(AnimatorState state);
  // Plays the last animation again. Call this when the button is shown again, because a hidden animator forgets its
  // state.
  void RestoreAnimatorState();
  bool IsPressedAnimationInProgress() const;

 private:
  bool CanSpeedUp() const;
  bool CanAutoRoll() const;
  bool IsRolling() const;
  // Returns true if the button has no effect because a roll is running, and the player can't speed rolls up yet.
  bool IsLocked() const { return IsRolling() && !CanSpeedUp(); }
  void ChangeState(RollButtonState state);
  void SetTrigger(AnimatorState state) const;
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
