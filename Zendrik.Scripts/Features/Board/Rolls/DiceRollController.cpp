#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Rolls/DiceRollScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Rolls the dice when the player or auto roll asks for it, and shows the roll. MakeStepController then makes the steps.
// A roll has ended when all of its steps have been shown, and the player may roll again.
class DiceRollController : public IDiceRollProvider,
                           public IStateActivatable<PathState>,
                           public IStateTickable<PathState>,
                           public IDisposable {
 public:
  DiceRollController(Shared::IUser& user, ClientData& clientData, ExceptionsModel& errors,
                     IPathAnimationsProvider& animations, DiceRollScenarioGenerator& generator,
                     ScenariosService& scenarios, PopupManager& popups, ChangePathModel& pathChange,
                     UICommander& commander, BottomPanelUIPresenter& bottomPanel, DiceRollUIPresenter& button)
      : _user(user),
        _isAuto(clientData.IsAutoDiceRoll),
        _animations(animations),
        _generator(generator),
        _scenarios(scenarios),
        _popups(popups),
        _pathChange(pathChange),
        _commander(commander),
        _bottomPanel(bottomPanel),
        _button(button),
        _focus(Engine::Application::Current().FocusChanged.Listen(
            Framework::On<&DiceRollController::OnFocusChanged>(this))),
        _errors(errors.ExceptionReceived().OnCall.Listen(Framework::On<&DiceRollController::OnError>(this))) {}

  bool IsExecuting() const override { return _isExecuting; }
  bool IsCanMakeRoll() const override { return _diceRoll && _diceRoll->Price->Check(_user).IsRight(); }

  void Roll() override {
    if (IsExecuting() || !CanExecute || !_diceRoll || _pathChange.IsBoardStale) return;
    const Shared::IMakeResult made = _diceRoll->Make(_user);
    if (made.IsRight()) {
      _isExecuting = true;
      Play(_generator.Generate(*made.AsRight().AwardResult, false));
    } else if (made.AsLeft().CheckPrice.IsLeft()) {
      DisableAuto();
      EndRoll(made.AsLeft().CheckPrice);
    }
  }

  void EnableAuto() override { _isAuto.SetValue(true); }
  void DisableAuto() override {
    _isAuto.SetValue(false);
    AutoDisabled.Raise();
  }
  void SpeedUp() override {
    if (IsExecuting()) _animations.SpeedUp();
  }

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    for (int frames = 0; frames < MaxFramesForButton && !_button.HasViewInstance(); ++frames) {
      co_await Engine::NextFrame(token);
    }
    // A roll of the last run goes on: its walk, for which the tile that it was on its way to is marked, or its card.
    Shared::ICounterData& steps = _user.GetCounter("step");
    _isExecuting = steps.Amount() > 0 || _user.TryGetActiveChance();
    _scenarios.Enqueue(_generator.Generate(
        Shared::CounterReward::Result::Long(steps.Description, steps.Amount(), steps.Amount()), true));
    _diceRoll = &_user.Metadata().Actions.Get("dice_roll");
    _button.Initialize(*this);
    _button.SetGoButtonEnabled(true);
  }

  void StateDeactivate() override {
    if (IsExecuting()) EndRoll(_diceRoll->Price->Check(_user));
    _diceRoll = nullptr;
  }

  void StateTick() override {
    if (!_diceRoll || _scenarios.NeedWait()) return;
    if (IsExecuting() && _diceRoll->Requirement->IsMet(_user)) EndRoll(_diceRoll->Price->Check(_user));
    if (_isAuto.Value() && _user.PvpData().PvpAwaiting.Value() < 0 && !_popups.IsExecutingPopups() &&
        !_popups.HasAwaitingPopups()) {
      Roll();
    }
  }

  void Dispose() override {
    _focus = {};
    _errors = {};
    _diceRoll = nullptr;
    _scenarios.ForceDestroy();
  }

 private:
  static constexpr int MaxFramesForButton = 100;

  void Play(ScenarioPtr roll) {
    const auto blocks = std::make_shared<Shared::ConstFlag>(false);
    _commander.AddInteractableFlagToPathUIButtons(*blocks, BlockedByRoll);
    _bottomPanel.ReactToDiceRoll();
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(std::move(roll));
    sequence->Enqueue<ActionScenario>(
        [this, blocks] { _commander.RemoveInteractableFlagFromPathUIButtons(*blocks, BlockedByRoll); });
    _scenarios.Enqueue(sequence);
  }

  void EndRoll(const Shared::PriceResult& nextPrice) {
    _isExecuting = false;
    _animations.EndSpeedUp();
    RollEnded.Raise(nextPrice);
    if (nextPrice.IsLeft()) OnOutOfEnergyRoll.Raise();
  }

  void OnFocusChanged(bool hasFocus) {
    if (!hasFocus && _isAuto.Value()) DisableAuto();
  }
  void OnError(const ExceptionParameters&) { DisableAuto(); }

  Shared::IUser& _user;
  Tools::Property<bool>& _isAuto;
  IPathAnimationsProvider& _animations;
  DiceRollScenarioGenerator& _generator;
  OwnScenarios _scenarios;
  PopupManager& _popups;
  ChangePathModel& _pathChange;
  UICommander& _commander;
  BottomPanelUIPresenter& _bottomPanel;
  DiceRollUIPresenter& _button;
  Framework::Subscription _focus, _errors;

  const Shared::ActionDescription* _diceRoll = nullptr;  // while the board is the current state
  bool _isExecuting = false;
};

namespace {
const Services<DiceRollController> services;
}  // namespace

}  // namespace Zendrik::Game
