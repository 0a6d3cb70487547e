#include "Zendrik.Scripts/Features/Hud/BottomPanel/EnergyPanel.h"

#include "Engine/Frames/FrameLoop.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {
namespace {

const Register<EnergyPanelView> classes;

constexpr int DisabledTimer = 0, EnabledTimer = 1;  // states of EnergyPanelView::TimerState

}  // namespace

void EnergyPanelView::DeclareFields(Framework::Fields<EnergyPanelView> fields) {
  using Self = EnergyPanelView;
  Members<&Self::EnergyAnimation, &Self::Energy, &Self::EnergyMax, &Self::EnergyAdd, &Self::EnergyTimerReward,
          &Self::TimerState, &Self::TimerView>()(fields);
}

EnergyPanel::EnergyPanel(EnergyPanelView& view, Shared::IUser& user, IHudBoard& board, BlockedCounterModel& energy)
    : _view(view),
      _user(user),
      _board(board),
      _energyBlockedCounterModel(energy),
      _energyCounter(user.GetCounter("energy")),
      _energyMaxCounter(user.GetCounter("energy_max")),
      _energyChanges(_energyCounter, [this] { OnChangeEnergy(); }),
      _maxChanges(_energyMaxCounter, [this] { OnChangeEnergy(); }),
      _rewards(board, [this](const Shared::IAwardResult&) { OnChangeEnergy(); }) {
  Keep(energy.Flag.ValueChanged.Listen(On<&EnergyPanel::OnChangeEnergy>(this)));
  Keep(view.TimerView->OnTimeIsUp.Listen(On<&EnergyPanel::OnChangeEnergy>(this)));
  HardUpdateEnergyCount();
}

void EnergyPanel::OnParentShow() {
  _frames = Engine::FrameLoop::Current().At(Engine::FramePoint::Update).Listen(On<&EnergyPanel::Update>(this));
  if (_view) UpdateTimer();
}

// A clip that is still playing jumps to its end, because it would stand still while the panel is hidden.
void EnergyPanel::OnParentHide() {
  _frames = {};
  if (_view) DataBinding::AnimationExtension::SetLastFrame(*_view->EnergyAnimation);
}

// The numbers must not change while a step or a reward is being shown.
bool EnergyPanel::IsHeld() const {
  return _energyBlockedCounterModel.Flag.Value() || _board.IsStepPlaying();
}

void EnergyPanel::HardUpdateEnergyCount() {
  _shown = _energyCounter.Amount();
  _view->Energy.Get().SetValue(_shown);
  _view->EnergyMax.Get().SetValue(_energyMaxCounter.Amount());
}

void EnergyPanel::OnChangeEnergy() {
  if (!_view || IsHeld()) return;  // while a step or a reward is being shown, the old numbers stay

  // Read the energy before _shown: if some has recovered, Amount() adds it now, and this already calls OnChangeEnergy,
  // which changes _shown.
  const std::int64_t amount = _energyCounter.Amount();
  const std::int64_t gain = amount - _shown;
  if (gain > 0 && _view->IsActiveInScene()) {
    _view->EnergyAdd.Get().SetValue(gain);
    DataBinding::AnimationExtension::PlayFromStart(*_view->EnergyAnimation);
  }
  HardUpdateEnergyCount();  // shows the present energy and its maximum
  UpdateTimer();
}

// No event tells when energy has recovered, or when a step on the board has been shown to its end.
void EnergyPanel::Update() {
  const bool isHeld = IsHeld();  // a step or a reward is being shown, so the old numbers stay
  const bool wasHeld = std::exchange(_wasHeld, isHeld);
  if (isHeld) return;
  const bool needsUpdate = wasHeld || _energyCounter.Amount() != _shown;  // Amount() adds the energy that has recovered
  if (needsUpdate) OnChangeEnergy();
}

void EnergyPanel::UpdateTimer() {
  // Energy may recover only to a part of its maximum, or not at all.
  const auto* const recovery = dynamic_cast<const Shared::RecoveryCounterData*>(&_energyCounter);
  const bool isRecovering = recovery && _energyCounter.Amount() < recovery->MaxRecoveryAmount() &&
                            recovery->RecoveryMs() > 0 && recovery->RecoveryAmount() > 0;
  _view->TimerState->SetState(isRecovering ? EnabledTimer : DisabledTimer);
  if (!isRecovering) return;

  // Energy comes at the end of each period of RecoveryMs. The current period began at the time Ts.
  _view->EnergyTimerReward.Get().SetValue(recovery->RecoveryAmount());
  const auto nextRecovery = recovery->RecoveryMs() + recovery->Ts().Value();
  _view->TimerView->Set(TimeSpan(nextRecovery - _user.Time().Now()));
}

}  // namespace Zendrik::Game
