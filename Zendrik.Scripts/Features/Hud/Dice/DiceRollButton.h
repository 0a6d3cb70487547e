#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

class PopupManager;
struct DiceRollUIView;

enum class RollButtonState {
  Default,        // ready
  Roll,           // a single roll runs, or popups show
  Held,           // auto roll is on
  SpeedUp,        // the rest of the roll is skipped
  TryAgain,       // waits for a tap
  Next,           // the same
  RollAfterHold,  // auto roll was switched off, and its last roll runs
  AutoRollTimer,  // counts down to auto roll
};

// Turns fingers into states, and states into looks: a tap rolls, a long press switches auto roll on, a tap on the held
// button switches it off, and one during a roll speeds that up. What the states do is the presenter's business.
class DiceRollButton : Bindings {
 public:
  enum class AnimatorState { Normal, Highlighted, Pressed, Selected, Disabled };
  // The states of the view's group, and the places of its animators.
  enum class Look { Ready, Auto, TryAgain, Skip, Next, ReadyWithoutAuto, Countdown };

  // A story may forbid both auto roll and speeding up.
  static inline bool CanHold = true;
  // Or the next roll, until the guide has spoken.
  static inline bool CanRoll = true;

  DiceRollButton(Shared::IUser& user, DiceRollUIView& view, PopupManager& popupManager,
                 std::function<bool()> isExecuting);

  // Also for a tap that has left the state as it was. A handler may change the state again.
  Framework::Event<RollButtonState> StateChanged;
  Tools::Trigger OnSkipTimerClickTrigger;

  RollButtonState State() const { return _state; }
  // A long press now would start it.
  bool IsReadyForAuto() const { return _state == RollButtonState::Default && CanHold && CanRoll && CanAutoRoll(); }
  Look GetStateGroupState(RollButtonState state) const;

  // These two tell nobody.
  void SetState(RollButtonState state);
  void UpdateCurrentState(bool isAutoActive);

  void RaiseStateChanged() { StateChanged.Raise(_state); }
  // Back to Default, from a roll or from any state.
  void RollEnd(bool ignoreCurrentState);
  // Both do nothing unless it is held. The second also keeps a finger that is still down from rolling.
  void CancelHeld();
  void TryHardDisableAutoRoll();

  // Over at the next tap. The caller restores the state.
  Awaiter<> AwaitNext() { return AwaitClick(RollButtonState::Next); }
  Awaiter<> AwaitTryAgain() { return AwaitClick(RollButtonState::TryAgain); }

  void PlayAnimation(AnimatorState state);
  // An animator forgets its state while it is hidden.
  void RestoreAnimatorState();
  bool IsPressedAnimationInProgress() const;

 private:
  bool CanSpeedUp() const;
  bool CanAutoRoll() const;
  bool IsRolling() const;
  bool IsLocked() const { return IsRolling() && !CanSpeedUp(); }
  void ChangeState(RollButtonState state);
  void SetTrigger(AnimatorState state) const;
  Awaiter<> AwaitClick(RollButtonState state);

  void OnPointerDown();
  void OnPointerExit();
  void OnLongClick();
  void OnUnblockableClick();
  void OnClick();

  Shared::IUser& _user;
  Ref<DiceRollUIView> _view;
  PopupManager& _popupManager;
  std::function<bool()> _isExecuting;

  RollButtonState _state = RollButtonState::Default;
  AnimatorState _lastAnimation = AnimatorState::Normal;
  std::optional<Framework::Deferred<>> _awaitedClick;
  // What is known of the press that is under way.
  bool _needSkipClick = false, _isPointerDownWhileClickBlocked = false, _isCancelHeldAllowed = false;
  bool _isWasLongClick = false, _isAwaitedPress = false;
};

}  // namespace Zendrik::Game
