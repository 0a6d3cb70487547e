#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"

#include "Engine/Animation/Animator.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"
#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {
namespace {

const Register<DiceRollUIView> classes;
const Services<DiceRollUIPresenter> services;

}  // namespace

void DiceRollUIView::DeclareFields(Framework::Fields<DiceRollUIView> fields) {
  using Self = DiceRollUIView;
  UIView::DeclareFields(fields);
  Members<&Self::ButtonGo, &Self::StateGroup, &Self::Animators, &Self::AutoRollBg, &Self::HoldProgress,
          &Self::AutoRollTimer>()(fields);
}

void DiceRollUIView::DeclareMethods(Engine::Methods<DiceRollUIView> methods) {
  methods("PressedAnimationEnd", &DiceRollUIView::PressedAnimationEnd);
}

DiceRollUIPresenter::DiceRollUIPresenter(Shared::IUser& user, ClientData& clientData, PopupManager& popupManager)
    : _user(user), _clientData(clientData), _popupManager(popupManager) {}

DiceRollUIPresenter::~DiceRollUIPresenter() {
  OnSkipTimerAutoRollCanceled();
}

// Called when the view has been loaded. Creates the DiceRollButton, which decides what a touch means, and listens to
// it.
void DiceRollUIPresenter::OnSetView() {
  const auto isExecuting = [this] { return Provider() && Provider()->IsExecuting(); };
  _button = std::make_unique<Game::DiceRollButton>(_user, *View(), _popupManager, isExecuting);

  _buttonEvents.ClearBindings();
  _buttonEvents.Keep(_button->StateChanged.Listen(On<&DiceRollUIPresenter::OnStateChanged>(this)));
  // During auto roll, the button may show a countdown until a prize is collected. A tap ends the countdown.
  _buttonEvents.Listen(_button->OnSkipTimerClickTrigger, [this] { EndCountdown(); });

  // While the player presses the button, a ring fills up until auto roll begins.
  _buttonEvents.Listen(View()->ButtonGo->LongClickProgress, [this](float progress) {
    View()->HoldProgress->SetFillAmount(_button->IsReadyForAuto() ? progress : 0);
  });
}

// Called when the button is shown. While a popup is open, the player can't press the button. From now on, the button is
// unblocked when the last popup has been closed.
void DiceRollUIPresenter::Subscribe() {
  Listen(_popupManager.ExecutingTrigger().Changed, [this](const PopupTriggerEvent&, const PopupTriggerEvent& trigger) {
    const bool areAllClosed = trigger == PopupTriggerEvent::None;
    if (areAllClosed) _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
  });
}

// Called when the button isn't needed anymore. Stops listening to everything.
void DiceRollUIPresenter::OnDispose() {
  OnSkipTimerAutoRollCanceled();  // stops the countdown to auto roll
  _buttonEvents.ClearBindings();
  _providerEvents.ClearBindings();
  _rollEnded = {};
  SingletonUIPresenter::OnDispose();
}

// Connects the button with the dice of the board that has just been loaded.
void DiceRollUIPresenter::Initialize(IDiceRollProvider& diceRollProvider) {
  if (!_button) ThrowNoView();
  _provider = &diceRollProvider;
  _providerEvents.ClearBindings();
  _providerEvents.Listen(diceRollProvider.AutoDisabled, [this] { DisableDiceAutoRoll(); });
  _providerEvents.Listen(diceRollProvider.OnOutOfEnergyRoll, [this] { OnOutOfEnergy(); });

  // Make the button ready again at the end of each roll. Unlike the subscriptions above, keep this one in a member:
  // _rollEnded ends when the dice are destroyed together with their board, and so Provider() knows that they are gone.
  _rollEnded = diceRollProvider.RollEnded.Listen(
      _providerEvents.Hold<const Shared::PriceResult&>([this](const auto&) { EndSingleRoll(); }));

  _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
}

// Called when the player doesn't have enough energy for the next roll. If auto roll is on, this ends it.
void DiceRollUIPresenter::OnOutOfEnergy() const {
  const bool isAutoRollOn = _button->State() == RollButtonState::Held;
  if (isAutoRollOn) _button->RollEnd(/*ignoreCurrentState=*/true);
}

// Makes the button ready for the next roll, after a single roll. During auto roll, this changes nothing.
void DiceRollUIPresenter::EndSingleRoll() const {
  _button->RollEnd(/*ignoreCurrentState=*/false);
}

namespace {

// Returns true if the player has switched auto roll off during a roll, and now speeds up this last roll. The button
// then needn't wait for the end of the roll.
bool IsLastAutoRollSpedUp(RollButtonState previous, RollButtonState state) {
  return previous == RollButtonState::RollAfterHold && state == RollButtonState::SpeedUp;
}

}  // namespace

// Called when the dice button has a new state, and after each tap on it. Lets the dice do what the state requires. For
// example, the state Roll rolls them.
void DiceRollUIPresenter::OnStateChanged(RollButtonState state) {
  const RollButtonState previous = std::exchange(_previousState, state);
  IDiceRollProvider* const provider = Provider();
  if (provider) ApplyState(state, *provider);

  // Make the button ready for the next roll. While a roll is running, this has to wait for the end of the roll (see
  // Initialize). There is one exception: if the player has switched auto roll off during this roll, and now speeds the
  // roll up, the button is ready at once.
  const bool isRolling = provider && provider->IsExecuting();
  const bool needsWait = isRolling && !IsLastAutoRollSpedUp(previous, state);
  if (!needsWait) EndSingleRoll();
}

// Tells the provider, which is the board's part that rolls the dice, what the button's new state requires.
void DiceRollUIPresenter::ApplyState(RollButtonState state, IDiceRollProvider& provider) const {
  using enum RollButtonState;
  const bool needsAutoRoll = state == Held;
  if (!needsAutoRoll && _clientData.IsAutoDiceRoll.Value()) provider.DisableAuto();
  if (needsAutoRoll) provider.EnableAuto();
  if (state == Roll) provider.Roll();
  if (state == SpeedUp) provider.SpeedUp();
}

void DiceRollUIPresenter::SetGoButtonEnabled(bool isEnabled) {
  if (View() && View()->ButtonGo) View()->ButtonGo->SetEnabled(isEnabled);
}

void DiceRollUIPresenter::DisableDiceAutoRoll() {
  if (_button) _button->TryHardDisableAutoRoll();
}

// Called at each roll. During auto roll, the player doesn't press the button, so it flashes instead.
void DiceRollUIPresenter::ReactToDiceRoll() {
  const bool isAuto = _button && _button->State() == RollButtonState::Held;
  if (!isAuto || _button->IsPressedAnimationInProgress()) return;
  _button->PlayAnimation(DiceRollButton::AnimatorState::Highlighted);
}

void DiceRollUIPresenter::RestoreDiceRollButtonAnimator() {
  if (_button) _button->RestoreAnimatorState();
}

void DiceRollUIPresenter::SetState(RollButtonState state) {
  if (!_button) ThrowNoView();
  _button->SetState(state);
}

void DiceRollUIPresenter::SetStateWithNotification(RollButtonState state) {
  SetState(state);
  _button->RaiseStateChanged();
}

// Shows "Next" on the button, and waits until the player taps it. Then the button looks as before.
Awaiter<> DiceRollUIPresenter::AwaitNext() {
  if (!_button) ThrowNoView();
  const RollButtonState before = _button->State();
  co_await _button->AwaitNext();
  SetState(before);
}

// Interrupts auto roll by a countdown on the button. At the end of the countdown, or when the player taps the button,
// calls `collect`, for example to collect a prize, and lets auto roll go on.
void DiceRollUIPresenter::OnAutoRoll(std::function<void()> collect) {
  SetStateWithNotification(RollButtonState::AutoRollTimer);
  std::exchange(_autoCollectCancellation, {}).Cancel();  // stops a countdown that is still running
  _autoRollAction = std::move(collect);                  // EndCountdown calls it

  // This is only called if the time runs out. If the player taps the button first, OnSkipTimerClickTrigger calls
  // EndCountdown (see OnSetView).
  const auto onTimeUp = [this] {
    EndCountdown();                // calls `collect`, and sets the button's state to Held, which means auto roll
    _button->RaiseStateChanged();  // OnStateChanged then lets the dice roll again
  };
  ProgressHelper::AutoCollect(View()->AutoRollBg, onTimeUp, View()->AutoRollTimer, _autoCollectCancellation.Token(),
                              /*isReverseProgress=*/true);
}

// Called when the countdown of OnAutoRoll is over, or when the player taps the button during it. Calls `collect`, and
// lets the button show that auto roll is on.
void DiceRollUIPresenter::EndCountdown() {
  OnSkipTimerAutoRollCanceled();  // stops the countdown, if the player has tapped the button
  const std::function<void()> collect = std::exchange(_autoRollAction, {});
  if (collect) collect();
  SetState(RollButtonState::Held);
}

}  // namespace Zendrik::Game
