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
  _button = std::make_unique<Game::DiceRollButton>(_user, *View(), _popupManager,
                                                   [this] { return Provider() && Provider()->IsExecuting(); });
  _buttonEvents.ClearBindings();
  _buttonEvents.Keep(_button->StateChanged.Listen(On<&DiceRollUIPresenter::OnStateChanged>(this)));
  _buttonEvents.Listen(_button->OnSkipTimerClickTrigger, [this] { EndCountdown(); });
  _buttonEvents.Listen(View()->ButtonGo->LongClickProgress, [this](float progress) {
    View()->HoldProgress->SetFillAmount(_button->IsReadyForAuto() ? progress : 0);
  });
}

void DiceRollUIPresenter::Subscribe() {
  Listen(_popupManager.ExecutingTrigger().Changed, [this](const PopupTriggerEvent&, const PopupTriggerEvent& trigger) {
    if (trigger == PopupTriggerEvent::None) _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
  });
}

void DiceRollUIPresenter::OnDispose() {
  OnSkipTimerAutoRollCanceled();
  _buttonEvents.ClearBindings();
  _providerEvents.ClearBindings();
  _rollEnded = {};
  SingletonUIPresenter::OnDispose();
}

void DiceRollUIPresenter::Initialize(IDiceRollProvider& diceRollProvider) {
  if (!_button) ThrowNoView();
  _provider = &diceRollProvider;
  _providerEvents.ClearBindings();
  _rollEnded = diceRollProvider.RollEnded.Listen(
      _providerEvents.Hold<const Shared::PriceResult&>([this](const auto&) { _button->RollEnd(false); }));
  _providerEvents.Listen(diceRollProvider.AutoDisabled, [this] { DisableDiceAutoRoll(); });
  _providerEvents.Listen(diceRollProvider.OnOutOfEnergyRoll, [this] {
    if (_button->State() == RollButtonState::Held) _button->RollEnd(true);
  });
  _button->UpdateCurrentState(_clientData.IsAutoDiceRoll.Value());
}

void DiceRollUIPresenter::OnStateChanged(RollButtonState state) {
  using enum RollButtonState;
  const RollButtonState previous = std::exchange(_previousState, state);
  IDiceRollProvider* const provider = Provider();
  if (provider) {
    if (state != Held && _clientData.IsAutoDiceRoll.Value()) provider->DisableAuto();
    if (state == Roll) provider->Roll();
    if (state == Held) provider->EnableAuto();
    if (state == SpeedUp) provider->SpeedUp();
  }
  // No end will be reported of a roll that was refused, or is over already.
  const bool isOver = !provider || !provider->IsExecuting();
  if (isOver || (state == SpeedUp && previous == RollAfterHold)) _button->RollEnd(false);
}

void DiceRollUIPresenter::SetGoButtonEnabled(bool isEnabled) {
  if (View() && View()->ButtonGo) View()->ButtonGo->SetEnabled(isEnabled);
}

void DiceRollUIPresenter::DisableDiceAutoRoll() {
  if (_button) _button->TryHardDisableAutoRoll();
}

void DiceRollUIPresenter::ReactToDiceRoll() {
  if (!_button || _button->State() != RollButtonState::Held || _button->IsPressedAnimationInProgress()) return;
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

void DiceRollUIPresenter::OnAutoRoll(std::function<void()> collect) {
  SetStateWithNotification(RollButtonState::AutoRollTimer);
  std::exchange(_autoCollectCancellation, {}).Cancel();
  _autoRollAction = std::move(collect);
  const auto onTimeUp = [this] {
    EndCountdown();
    _button->RaiseStateChanged();
  };
  ProgressHelper::AutoCollect(View()->AutoRollBg, onTimeUp, View()->AutoRollTimer, _autoCollectCancellation.Token(),
                              true);
}

// After a tap the button itself reports the new state.
void DiceRollUIPresenter::EndCountdown() {
  OnSkipTimerAutoRollCanceled();
  if (const std::function<void()> collect = std::exchange(_autoRollAction, {})) collect();
  SetState(RollButtonState::Held);
}

}  // namespace Zendrik::Game
