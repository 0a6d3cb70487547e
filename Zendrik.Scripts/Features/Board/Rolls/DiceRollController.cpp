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
    if (IsExecuting()) return;  // the last roll is still being shown
    const bool isOnBoard = _diceRoll != nullptr;
    const bool isBoardStale = _pathChange.IsBoardStale;  // the board of another path is about to replace this one
    if (!isOnBoard || isBoardStale) return;
    if (!CanExecute) return;  // some popups don't let the player roll

    // The result is Right if the rules have made the roll, and Left if they have refused it.
    const Shared::IMakeResult made = _diceRoll->Make(_user);
    if (made.IsRight()) {
      _isExecuting = true;
      ShowRoll(_generator.Generate(*made.AsRight().AwardResult, /*isHideDice=*/false));
      return;
    }

    // EndRoll raises an event, and the game then offers more energy.
    const Shared::PriceResult& price = made.AsLeft().CheckPrice;
    const bool hasTooLittleEnergy = price.IsLeft();
    if (hasTooLittleEnergy) {
      DisableAuto();
      EndRoll(price);
    }
  }

  void EnableAuto() override { _isAuto.SetValue(true); }
  void DisableAuto() override {
    _isAuto.SetValue(false);
    AutoDisabled.Raise();
  }
  // Called when the player wants to skip the animations of a roll.
  void SpeedUp() override {
    if (IsExecuting()) _animations.SpeedUp();
  }

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    // The button's view may still be loading, and Initialize throws without it.
    for (int frames = 0; frames < MaxFramesForButton && !_button.HasViewInstance(); ++frames) {
      co_await Engine::NextFrame(token);
    }
    ContinueInterruptedRoll();
    _diceRoll = &_user.Metadata().Actions.Get("dice_roll");  // from now on, Roll can make this action
    _button.Initialize(*this);
    _button.SetGoButtonEnabled(true);
  }

  // If there are steps left, StateActivateAsync continues the roll when the player comes back.
  void StateDeactivate() override {
    if (IsExecuting()) EndRoll(/*canPayNextRoll=*/_diceRoll->Price->Check(_user));
    _diceRoll = nullptr;
  }

  // Ends the present roll when everything has been shown. During auto roll, also starts the next one.
  void StateTick() override {
    const bool isOnBoard = _diceRoll != nullptr;
    if (!isOnBoard || _scenarios.NeedWait()) return;  // what has been started is still being shown

    // The action "dice_roll" is only allowed again after the last step of a roll.
    const bool hasRollEnded = IsExecuting() && _diceRoll->Requirement->IsMet(_user);
    if (hasRollEnded) EndRoll(/*canPayNextRoll=*/_diceRoll->Price->Check(_user));

    if (!_isAuto.Value()) return;
    const bool isMeetingPlayer = _user.PvpData().PvpAwaiting.Value() >= 0;  // -1 means that there is nobody
    const bool hasPopups = _popups.IsExecutingPopups() || _popups.HasAwaitingPopups();
    if (!isMeetingPlayer && !hasPopups) Roll();  // does nothing if the present roll hasn't ended
  }

  void Dispose() override {
    _focus = {};
    _errors = {};
    _diceRoll = nullptr;
    _scenarios.ForceDestroy();
  }

 private:
  static constexpr int MaxFramesForButton = 100;

  // The player can't roll again until the interrupted roll has ended. MakeStepController makes the steps that are left.
  void ContinueInterruptedRoll() {
    const bool hasStepsLeft = _user.GetCounter("step").Amount() > 0;
    _isExecuting = hasStepsLeft || _user.TryGetActiveChance();  // an open chance card also belongs to its roll
    MarkTarget();
  }

  void MarkTarget() {
    // The generator marks the tile whenever it shows a roll. So let it show the steps that are left as if they had just
    // been rolled, but without throwing the die (isHideDice).
    Shared::ICounterData& steps = _user.GetCounter("step");
    const Shared::CounterReward::Result::Long roll(steps.Description, /*valueWas=*/0, /*valueNew=*/steps.Amount());
    _scenarios.Enqueue(_generator.Generate(roll, /*isHideDice=*/true));
  }

  void ShowRoll(ScenarioPtr roll) {
    // A button can only be pressed while all of its flags are true. This flag is false, so the buttons are blocked
    // until the end of the sequence removes it.
    const auto areButtonsEnabled = std::make_shared<Shared::ConstFlag>(false);
    _commander.AddInteractableFlagToPathUIButtons(*areButtonsEnabled, BlockedByRoll);
    _bottomPanel.ReactToDiceRoll();  // during auto roll, the roll button flashes

    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(std::move(roll));
    sequence->Enqueue<ActionScenario>([this, areButtonsEnabled] {
      _commander.RemoveInteractableFlagFromPathUIButtons(*areButtonsEnabled, BlockedByRoll);
    });
    _scenarios.Enqueue(sequence);
  }

  void EndRoll(const Shared::PriceResult& canPayNextRoll) {
    _isExecuting = false;
    _animations.EndSpeedUp();  // the player may have skipped the animations of this roll
    RollEnded.Raise(canPayNextRoll);
    if (canPayNextRoll.IsLeft()) OnOutOfEnergyRoll.Raise();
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

  const Shared::ActionDescription* _diceRoll = nullptr;  // null while the player isn't on the board
  bool _isExecuting = false;                             // whether a roll has begun and not yet ended
};

namespace {
const Services<DiceRollController> services;
}  // namespace

}  // namespace Zendrik::Game
