#pragma once

#include <functional>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animator;
}
namespace DataBinding {
class StateGroup;
}

namespace Zendrik::Game {

class DiceRollButton;
class IDiceRollProvider;
class LongClickButton;
class PopupManager;
struct ClientData;
struct ClipEventSO;
enum class RollButtonState;

struct DiceRollUIView : UIView {
  Ref<LongClickButton> ButtonGo;
  // StateGroup and Animators have an entry for each look of the button, in the order of DiceRollButton::Look.
  Ref<DataBinding::StateGroup> StateGroup;
  std::vector<Ref<Engine::Animator>> Animators;
  Ref<Engine::Image> AutoRollBg;    // becomes empty during the countdown to auto roll
  Ref<Engine::Image> HoldProgress;  // fills while the player presses the button, until auto roll begins
  float AutoRollTimer = 3;          // seconds of the countdown

  Engine::Signal<ClipEventSO*> OnPressedAnimationEnd;
  void PressedAnimationEnd(ClipEventSO* clipEvent) { OnPressedAnimationEnd.Raise(clipEvent); }

  static void DeclareFields(Framework::Fields<DiceRollUIView> fields);
  static void DeclareMethods(Engine::Methods<DiceRollUIView> methods);
};

// Turns each new state of the DiceRollButton into a call of the IDiceRollProvider. The button is part of the bottom
// panel, which calls SetView.
class DiceRollUIPresenter : public SingletonUIPresenter<DiceRollUIView>, public IAvailableForPopupView {
 public:
  DiceRollUIPresenter(Shared::IUser& user, ClientData& clientData, PopupManager& popupManager);
  ~DiceRollUIPresenter() override;

  Game::DiceRollButton* DiceRollButton() const { return _button.get(); }  // null if the view isn't loaded

  // Connects the button with the dice of the board that has been loaded. When the provider is destroyed, the button
  // rolls nothing any more.
  void Initialize(IDiceRollProvider& diceRollProvider);
  void SetGoButtonEnabled(bool isEnabled);
  void DisableDiceAutoRoll();
  // Makes the button flash, if auto roll is on.
  void ReactToDiceRoll();
  // Call this when the button is shown again, because a hidden animator forgets its state.
  void RestoreDiceRollButtonAnimator();

  void SetState(RollButtonState state);
  // Also does what the state requires: RollButtonState::Roll, for example, rolls the dice.
  void SetStateWithNotification(RollButtonState state);
  // Shows "Next" on the button until the player taps it.
  Awaiter<> AwaitNext();
  // Interrupts auto roll by a countdown on the button. At the end of the countdown, or when the player taps the button,
  // calls `collect`, for example to collect a prize, and lets auto roll go on.
  void OnAutoRoll(std::function<void()> collect);
  // Cancels the countdown of OnAutoRoll. Only a tap on the button calls `collect` then.
  void OnSkipTimerAutoRollCanceled() { _autoCollectCancellation.Cancel(); }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;
  void OnDispose() override;

  // Returns null if no board has been loaded yet, or if the provider has been destroyed with its board.
  IDiceRollProvider* Provider() const { return _autoDisabled.IsSubscribed() ? _provider : nullptr; }
  void OnStateChanged(RollButtonState state);
  void ApplyState(RollButtonState state, IDiceRollProvider& provider) const;
  void EndSingleRoll() const;
  void OnOutOfEnergy() const;
  void EndCountdown();

  Shared::IUser& _user;
  ClientData& _clientData;
  PopupManager& _popupManager;
  std::unique_ptr<Game::DiceRollButton> _button;
  IDiceRollProvider* _provider = nullptr;
  Bindings _buttonEvents, _providerEvents;
  Subscription _autoDisabled;  // ends when _provider is destroyed, so Provider() can tell whether it still exists
  RollButtonState _previousState{};
  Framework::CancellationSource _autoCollectCancellation;
  std::function<void()> _autoRollAction;
};

}  // namespace Zendrik::Game
