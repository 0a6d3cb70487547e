#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Board/Steps/IChanceCardEntry.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioGenerator.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

// A chance card has a scene of its own, which is shown in front of a still picture of the board.
namespace Zendrik::Game {

class UICommander;
struct CardChanceSceneProvider;
struct PathSceneProvider;
struct SceneStage;

// Keeps the player from using the board while a chance card is open, and until its award has been shown on the board.
class LockStepByCardChanceModel {
 public:
  LockStepByCardChanceModel(PathSceneProvider& board, UICommander& commander) : _board(board), _commander(commander) {}

  void Lock();
  void Unlock();

 private:
  PathSceneProvider& _board;
  UICommander& _commander;
  Shared::ConstFlag _stepFlag{true}, _buttonsFlag{false};
};

class CardChanceEntryService : public IChanceCardEntry, public BlurDemand, public IDisposable {
 public:
  CardChanceEntryService(Engine::Scope& scope, BlurController& blur, CardChanceSceneProvider& dialog,
                         PathSceneProvider& board, const SceneStage& stage, ScenariosService& scenarios,
                         LockStepByCardChanceModel& stepLock);

  Framework::Event<> OnExit;  // raised when the board is visible again
  bool IsActive() const { return _phase != Phase::Closed; }

  ScenarioPtr CreateEnterScenario() override;
  // Opens the player's chance card when the board has finished everything that is already in its queue, such as a walk.
  void EnterAsScenario();
  // Does nothing if no card is open, or if it is already being closed.
  Awaiter<> Exit();

  void Dispose() override;

 private:
  enum class Phase { Closed, Open, Exiting };

  Awaiter<> Enter(CancellationToken token);
  Awaiter<> OpenDialog(CancellationToken token);
  void ActivateBoard();

  Engine::Scope& _scope;
  BlurController& _blur;
  CardChanceSceneProvider& _dialog;
  PathSceneProvider& _board;
  const SceneStage& _stage;
  OwnScenarios _scenarios;
  LockStepByCardChanceModel& _stepLock;
  Phase _phase = Phase::Closed;
  Awaiter<> _opening = Framework::ToAsync();
};

// Keeps the award of a chance card, and shows it on the board when the card has been closed.
class CardChanceAwardApplyController : public IStateActivatable<PathState>, public IDisposable {
 public:
  CardChanceAwardApplyController(IStepScenarioGenerator& generator, ScenariosService& scenarios,
                                 CardChanceEntryService& entry, LockStepByCardChanceModel& stepLock)
      : _generator(generator), _scenarios(scenarios), _entry(entry), _stepLock(stepLock) {}

  void Store(Shared::SharedAwardResult awardResult) { _awardResult = std::move(awardResult); }

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override { _exits = {}; }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  void Apply();

  IStepScenarioGenerator& _generator;
  OwnScenarios _scenarios;
  CardChanceEntryService& _entry;
  LockStepByCardChanceModel& _stepLock;
  Shared::SharedAwardResult _awardResult;
  Framework::Subscription _exits;
};

// For the panel of the developers.
class CardChanceCheatsProvider {
 public:
  void Init(CardChanceEntryService* entry) { _entry = entry; }
  void Enter();
  void Exit();

 private:
  CardChanceEntryService* _entry = nullptr;  // null while the board isn't loaded
};

}  // namespace Zendrik::Game
