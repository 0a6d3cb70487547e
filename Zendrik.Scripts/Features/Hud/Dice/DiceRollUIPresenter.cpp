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

void DiceRollUIPresenter::OnSetView() {
  const auto isExecuting = [this] { return Provider() && Provider()->IsExecuting(); };
  _button = std::make_unique<Game::DiceRollButton>(_user, *View(), _popupManager, isExecuting);

  _buttonEvents.ClearBindings();
  _buttonEvents.Keep(_button->StateChanged.Listen(On<&DiceRollUIPresenter::OnStateChanged>(this)));
  // During auto roll, the button may show a countdown until a prize is collected.
  _buttonEvents.Listen(_button->OnSkipTimerClickTrigger, [this] { EndCountdown(); });

  // While the player presses the button, a ring fills up until auto roll begins.
  _buttonEvents.Listen(View()->ButtonGo->LongClickProgress, [this](float progress) {
    View()->HoldProgress->SetFillAmount(_button->IsReadyForAuto() ? progress : 0);
  });
}

// While a popup was open, UpdateCurrentState may have blocked the button.
void DiceRollUIPresenter::Subscribe() {
  Listen(_popupManager.ExecutingTrigger().Changed, [this](const PopupTriggerEvent&, const PopupTriggerEvent& trigger) {
    const bool areAllClosed = trigger == PopupTriggerEvent::None;
    if (areAllClosed) _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
  });
}

void DiceRollUIPresenter::OnDispose() {
  OnSkipTimerAutoRollCanceled();  // stops the countdown to auto roll
  _buttonEvents.ClearBindings();
  _providerEvents.ClearBindings();
  _autoDisabled = {};  // ends this subscription to the dice, so that Provider() returns null from now on
  SingletonUIPresenter::OnDispose();
}

void DiceRollUIPresenter::Initialize(IDiceRollProvider& diceRollProvider) {
  if (!_button) ThrowNoView();
  _provider = &diceRollProvider;
  _providerEvents.ClearBindings();
  _providerEvents.Listen(diceRollProvider.RollEnded, [this](const Shared::PriceResult&) { EndSingleRoll(); });
  _providerEvents.Listen(diceRollProvider.OnOutOfEnergyRoll, [this] { OnOutOfEnergy(); });

  // When the dice are destroyed together with their board, this subscription ends. Provider() looks at that, and
  // returns null from then on.
  _autoDisabled = diceRollProvider.AutoDisabled.Listen(On<&DiceRollUIPresenter::DisableDiceAutoRoll>(this));

  _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
}

void DiceRollUIPresenter::OnOutOfEnergy() const {
  const bool isAutoRollOn = _button->State() == RollButtonState::Held;
  if (isAutoRollOn) _button->RollEnd(/*ignoreCurrentState=*/true);
}

// During auto roll, this changes nothing.
void DiceRollUIPresenter::EndSingleRoll() const {
  _button->RollEnd(/*ignoreCurrentState=*/false);
}

namespace {

// The player has switched auto roll off during a roll (RollAfterHold), and now speeds up this last roll.
bool IsLastAutoRollSpedUp(RollButtonState previous, RollButtonState state) {
  return previous == RollButtonState::RollAfterHold && state == RollButtonState::SpeedUp;
}

}  // namespace

// Does what the player has asked for by the button, such as a roll. Also called after a tap that hasn't changed the
// state.
void DiceRollUIPresenter::OnStateChanged(RollButtonState state) {
  const RollButtonState previous = std::exchange(_previousState, state);
  IDiceRollProvider* const provider = Provider();
  if (provider) ApplyState(state, *provider);

  // Usually, the button is ready for the next roll when the present one ends (see Initialize). But if ApplyState
  // couldn't begin a roll, for example because the player lacks the energy, there is no end to wait for. And if the
  // player speeds up the last roll of auto roll, it is over in a moment.
  const bool isRolling = provider && provider->IsExecuting();
  const bool mustBeReady = !isRolling || IsLastAutoRollSpedUp(previous, state);
  if (mustBeReady) EndSingleRoll();
}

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

// During auto roll, the player doesn't press the button, so it flashes instead.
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

Awaiter<> DiceRollUIPresenter::AwaitNext() {
  if (!_button) ThrowNoView();
  const RollButtonState before = _button->State();
  co_await _button->AwaitNext();
  SetState(before);
}

// Interrupts auto roll by a countdown on the button. When it is over, or when the player taps the button, EndCountdown
// calls `collect`, for example to collect a prize, and auto roll goes on.
void DiceRollUIPresenter::OnAutoRoll(std::function<void()> collect) {
  SetStateWithNotification(RollButtonState::AutoRollTimer);
  std::exchange(_autoCollectCancellation, {}).Cancel();  // stops a countdown that is still running
  _autoRollAction = std::move(collect);

  const auto onTimeUp = [this] {
    EndCountdown();                // also sets the button's state to Held, which means auto roll
    _button->RaiseStateChanged();  // so that OnStateChanged lets the dice roll again
  };
  ProgressHelper::AutoCollect(View()->AutoRollBg, onTimeUp, View()->AutoRollTimer, _autoCollectCancellation.Token(),
                              /*isReverseProgress=*/true);
}

// Called when the countdown of OnAutoRoll is over, or when the player taps the button during it.
void DiceRollUIPresenter::EndCountdown() {
  OnSkipTimerAutoRollCanceled();  // stops the countdown, if the player has tapped the button
  const std::function<void()> collect = std::exchange(_autoRollAction, {});
  if (collect) collect();
  SetState(RollButtonState::Held);  // auto roll goes on
}

}  // namespace Zendrik::Game
