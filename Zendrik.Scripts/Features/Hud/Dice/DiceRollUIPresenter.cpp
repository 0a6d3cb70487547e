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
  _buttonEvents.Listen(_button->OnSkipTimerClickTrigger, [this] { EndCountdown(); });

  // While the player presses the button, a ring fills up until auto roll begins.
  _buttonEvents.Listen(View()->ButtonGo->LongClickProgress, [this](float progress) {
    View()->HoldProgress->SetFillAmount(_button->IsReadyForAuto() ? progress : 0);
  });
}

// Called when the button is shown. Listens to everything that changes the button's state.
void DiceRollUIPresenter::Subscribe() {
  // Popups block the button, so its state has to be updated when the last popup has been closed.
  Listen(_popupManager.ExecutingTrigger().Changed, [this](const PopupTriggerEvent&, const PopupTriggerEvent& trigger) {
    const bool areAllClosed = trigger == PopupTriggerEvent::None;
    if (areAllClosed) _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
  });
}

// Called when the button isn't needed anymore. Stops listening to everything.
void DiceRollUIPresenter::OnDispose() {
  OnSkipTimerAutoRollCanceled();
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

  // When a roll is over, the button is ready for the next one. Provider() also uses this subscription: it ends when the
  // provider is destroyed, so it tells whether the provider still exists.
  _rollEnded = diceRollProvider.RollEnded.Listen(_providerEvents.Hold<const Shared::PriceResult&>(
      [this](const auto&) { _button->RollEnd(/*ignoreCurrentState=*/false); }));
  _providerEvents.Listen(diceRollProvider.AutoDisabled, [this] { DisableDiceAutoRoll(); });
  // Without enough energy, auto roll can't go on.
  _providerEvents.Listen(diceRollProvider.OnOutOfEnergyRoll, [this] {
    if (_button->State() == RollButtonState::Held) _button->RollEnd(/*ignoreCurrentState=*/true);
  });
  _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
}

// Called when the dice button has a new state, and after each tap on it. Does what this state requires. For example, it
// rolls the dice if the state is Roll. The provider is the board's part that rolls them.
void DiceRollUIPresenter::OnStateChanged(RollButtonState state) {
  using enum RollButtonState;
  const RollButtonState previous = std::exchange(_previousState, state);
  IDiceRollProvider* const provider = Provider();
  if (provider) {
    // The state Held means that auto roll is on.
    if (state != Held && _clientData.IsAutoDiceRoll.Value()) provider->DisableAuto();
    if (state == Roll) provider->Roll();
    if (state == Held) provider->EnableAuto();
    if (state == SpeedUp) provider->SpeedUp();
  }

  // Usually, the button becomes ready for the next roll when the provider raises RollEnded. But this event doesn't come
  // if the roll wasn't allowed, or is already over. So the button becomes ready here. RollEnd changes nothing if the
  // button isn't in the state of a single roll, for example during auto roll.
  const bool isOver = !provider || !provider->IsExecuting();
  // RollAfterHold is the last roll of auto roll, after the player has switched that off. When the player speeds this
  // roll up, the button doesn't wait for its end.
  const bool isLastAutoRollSpedUp = state == SpeedUp && previous == RollAfterHold;
  if (isOver || isLastAutoRollSpedUp) _button->RollEnd(/*ignoreCurrentState=*/false);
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

// Starts a countdown on the button. At its end, or when the player taps the button, `collect` is called, and auto roll
// goes on.
void DiceRollUIPresenter::OnAutoRoll(std::function<void()> collect) {
  SetStateWithNotification(RollButtonState::AutoRollTimer);
  std::exchange(_autoCollectCancellation, {}).Cancel();  // a countdown that is still running
  _autoRollAction = std::move(collect);

  const auto onTimeUp = [this] {
    EndCountdown();                // calls `collect`, and sets the button to auto roll
    _button->RaiseStateChanged();  // lets OnStateChanged start auto roll
  };
  ProgressHelper::AutoCollect(View()->AutoRollBg, onTimeUp, View()->AutoRollTimer, _autoCollectCancellation.Token(),
                              /*isReverseProgress=*/true);
}

// Called when the countdown of OnAutoRoll is over, or when the player taps the button during it. Calls `collect`, and
// sets the button to auto roll. StateChanged isn't raised here: after a tap, the button raises it itself.
void DiceRollUIPresenter::EndCountdown() {
  OnSkipTimerAutoRollCanceled();
  const std::function<void()> collect = std::exchange(_autoRollAction, {});
  if (collect) collect();
  SetState(RollButtonState::Held);
}

}  // namespace Zendrik::Game
