#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Board/Steps/IChanceCardEntry.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioGenerator.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

// A chance card is played in a scene of its own, over a frozen frame of the board, without leaving the board's state.
// All but the last are services of the board's scope.
namespace Zendrik::Game {

class UICommander;
struct CardChanceSceneProvider;
struct PathSceneProvider;
struct SceneStage;

// Has the board count as playing a step, and its buttons rest, from the card's coming until its award has been shown.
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

// It demands the blur like any screen, so that one which was open before may close over the card.
class CardChanceEntryService : public IChanceCardEntry, public BlurDemand, public IDisposable {
 public:
  CardChanceEntryService(Engine::Scope& scope, BlurController& blur, CardChanceSceneProvider& dialog,
                         PathSceneProvider& board, const SceneStage& stage, ScenariosService& scenarios,
                         LockStepByCardChanceModel& stepLock);

  // The board is back.
  Framework::Event<> OnExit;
  bool IsActive() const { return _phase != Phase::Closed; }

  ScenarioPtr CreateEnterScenario() override;
  void EnterAsScenario();
  // Once for each entry: every further call does nothing.
  Awaiter<> Exit();

  void Dispose() override;

 private:
  enum class Phase { Closed, Open, Exiting };

  Awaiter<> Enter(CancellationToken token);
  Awaiter<> OpenDialog(CancellationToken token);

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

// Keeps what a card has paid, and shows it on the board once the card has been left.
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

// For a developer's panel; a service of the session, which does nothing while the board's scope is closed.
class CardChanceCheatsProvider {
 public:
  void Init(CardChanceEntryService* entry) { _entry = entry; }
  void Enter();
  void Exit();

 private:
  CardChanceEntryService* _entry = nullptr;
};

}  // namespace Zendrik::Game
