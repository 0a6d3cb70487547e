#include "Zendrik.Scripts/Features/ChanceCards/Entry/CardChanceEntryService.h"

#include "Engine/Objects/World.h"
#include "Engine/Scopes/LifetimeScope.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardsSceneRoot.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Blur/BlurSettings.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {

void LockStepByCardChanceModel::Lock() {
  _board.Root()->IsStepPlaying.AddUniqueFlag(_stepFlag);
  _commander.AddInteractableFlagToPathUIButtons(_buttonsFlag, BlockedByStep);
}

void LockStepByCardChanceModel::Unlock() {
  if (PathSceneRoot* const root = _board.Root()) root->IsStepPlaying.RemoveFlag(_stepFlag);
  _commander.RemoveInteractableFlagFromPathUIButtons(_buttonsFlag, BlockedByStep);
}

CardChanceEntryService::CardChanceEntryService(Engine::Scope& scope, BlurController& blur,
                                               CardChanceSceneProvider& dialog, PathSceneProvider& board,
                                               const SceneStage& stage, ScenariosService& scenarios,
                                               LockStepByCardChanceModel& stepLock)
    : BlurDemand(blur),
      _scope(scope),
      _blur(blur),
      _dialog(dialog),
      _board(board),
      _stage(stage),
      _scenarios(scenarios),
      _stepLock(stepLock) {}

ScenarioPtr CardChanceEntryService::CreateEnterScenario() {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return Enter(token); }, true);
  sequence->Enqueue<CustomScenario>([this] { return !IsActive(); }, true);
  return sequence;
}

void CardChanceEntryService::EnterAsScenario() {
  _scenarios.Enqueue(CreateEnterScenario());
}

Awaiter<> CardChanceEntryService::Enter(CancellationToken token) {
  _phase = Phase::Open;
  _stepLock.Lock();
  return _opening = OpenDialog(std::move(token));
}

Awaiter<> CardChanceEntryService::OpenDialog(CancellationToken token) {
  if (!BlurSettingsData) {
    BlurSettingsData = co_await ViewDescriptionManager::GetViewDescription<BlurSettingsViewDescription>(
        BlurSettingsIds::CHANCE_CARD_BLUR_SETTINGS_ID);
  }
  if (!co_await DemandBlur() || token.IsCancelled()) co_return;
  const Engine::LifetimeScope::ParentOverride parent(_scope);
  co_await _dialog.Load();
  if (!token.IsCancelled()) _board.Root()->GraphicsRoot().SetActive(false);
}

Awaiter<> CardChanceEntryService::Exit() {
  if (_phase != Phase::Open) co_return;
  _phase = Phase::Exiting;
  // The dialog's scope may start, and find no card, while the entry is still under way.
  if (!_opening.IsCompleted()) co_await Framework::CancellableWait(_opening.Waiters());

  if (ChanceCardsSceneRoot* const dialog = _dialog.Root()) dialog->Deactivate();
  PathSceneRoot& board = *_board.Root();
  board.Activate(_stage);
  _blur.KeepWorldHidden();
  Engine::Scene& scene = *board.Owner().Scene();
  scene.InWorld().SetActiveScene(scene);
  co_await _dialog.Unload();
  WithdrawBlur();
  co_await _blur.WaitUntilGone();
  OnExit.Raise();
  _phase = Phase::Closed;
}

void CardChanceEntryService::Dispose() {
  _scenarios.ForceDestroy();
  if (!IsActive()) return;
  Forget(_dialog.Unload());
  WithdrawBlur();
}

Awaiter<> CardChanceAwardApplyController::StateActivateAsync(CancellationToken) {
  _exits = _entry.OnExit.Listen(Framework::On<&CardChanceAwardApplyController::Apply>(this));
  return Framework::ToAsync();
}

void CardChanceAwardApplyController::Apply() {
  if (!_awardResult) return _stepLock.Unlock();
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(_generator.Generate(std::move(_awardResult)));
  sequence->Enqueue<ActionScenario>([this] { _stepLock.Unlock(); }, true);
  _scenarios.Enqueue(sequence);
}

// If the game was closed while a chance card was open, opens this card again when the player comes back to the board.
class CardChanceRestoreStateController : public IStateActivatable<PathState> {
 public:
  CardChanceRestoreStateController(Shared::IUser& user, CardChanceEntryService& entry) : _user(user), _entry(entry) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    if (_user.TryGetActiveChance()) _entry.EnterAsScenario();
    return Framework::ToAsync();
  }
  void StateDeactivate() override {}

 private:
  Shared::IUser& _user;
  CardChanceEntryService& _entry;
};

void CardChanceCheatsProvider::Enter() {
  if (_entry) _entry->EnterAsScenario();
}

void CardChanceCheatsProvider::Exit() {
  if (_entry) Forget(_entry->Exit());
}

// Tells CardChanceCheatsProvider when the board has been loaded and unloaded.
class CardChanceCheatsInitializer : public IStartable, public IDisposable {
 public:
  CardChanceCheatsInitializer(CardChanceCheatsProvider& cheats, CardChanceEntryService& entry)
      : _cheats(cheats), _entry(entry) {}

  void Start() override { _cheats.Init(&_entry); }
  void Dispose() override { _cheats.Init(nullptr); }

 private:
  CardChanceCheatsProvider& _cheats;
  CardChanceEntryService& _entry;
};

namespace {

const Services<LockStepByCardChanceModel, CardChanceEntryService, CardChanceAwardApplyController,
               CardChanceRestoreStateController, CardChanceCheatsProvider, CardChanceCheatsInitializer>
    services;

}  // namespace
}  // namespace Zendrik::Game
