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

// The board may have been unloaded since Lock was called.
void LockStepByCardChanceModel::Unlock() {
  PathSceneRoot* const root = _board.Root();
  if (root) root->IsStepPlaying.RemoveFlag(_stepFlag);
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

// A scenario is something that the board plays, such as a walk. This one lasts until the card has been closed.
ScenarioPtr CardChanceEntryService::CreateEnterScenario() {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return Enter(token); }, /*needWait=*/true);
  sequence->Enqueue<CustomScenario>([this] { return !IsActive(); }, /*needWait=*/true);
  return sequence;
}

void CardChanceEntryService::EnterAsScenario() {
  _scenarios.Enqueue(CreateEnterScenario());
}

Awaiter<> CardChanceEntryService::Enter(CancellationToken token) {
  _phase = Phase::Open;
  _stepLock.Lock();
  _opening = OpenDialog(std::move(token));
  return _opening;
}

// Covers the board with a blurred picture of it, and loads the scene of the chance card in front.
Awaiter<> CardChanceEntryService::OpenDialog(CancellationToken token) {
  if (!BlurSettingsData) {
    BlurSettingsData = co_await ViewDescriptionManager::GetViewDescription<BlurSettingsViewDescription>(
        BlurSettingsIds::CHANCE_CARD_BLUR_SETTINGS_ID);
  }
  const bool isPictureShown = co_await DemandBlur();  // false if the picture isn't needed any more
  if (!isPictureShown || token.IsCancelled()) co_return;

  // The services of the card's scene can use those of the board, whose scope becomes the parent of theirs.
  const Engine::LifetimeScope::ParentOverride parent(_scope);
  co_await _dialog.Load();

  // This switches off the board's light and camera system, until Exit activates the board again.
  if (!token.IsCancelled()) _board.Root()->GraphicsRoot().SetActive(false);
}

// Closes the chance card and shows the board again. While the card is open, the board is hidden, and a still, blurred
// picture of it is shown behind the card.
Awaiter<> CardChanceEntryService::Exit() {
  if (_phase != Phase::Open) co_return;  // the card is closed already, or is being closed
  _phase = Phase::Exiting;

  // The card's scene may still be opening. It can only be closed when it is open.
  if (!_opening.IsCompleted()) co_await Framework::CancellableWait(_opening.Waiters());

  // The blurred picture covers the board until WithdrawBlur removes it.
  if (ChanceCardsSceneRoot* const dialog = _dialog.Root()) dialog->Deactivate();
  ActivateBoard();
  co_await _dialog.Unload();

  WithdrawBlur();
  co_await _blur.WaitUntilGone();
  OnExit.Raise();  // the board now shows the card's award
  _phase = Phase::Closed;
}

// Called when the chance card is being closed.
void CardChanceEntryService::ActivateBoard() {
  PathSceneRoot& board = *_board.Root();
  board.Activate(_stage);   // gives the camera back to the board
  _blur.KeepWorldHidden();  // the player still sees only a blurred picture of it, until Exit removes this

  // New objects are always added to the active scene, which was the card's until now.
  Engine::Scene& scene = *board.Owner().Scene();
  scene.InWorld().SetActiveScene(scene);
}

// Called when the board is unloaded.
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

// Shows on the board what the card has given. The board has been locked since the card was opened.
void CardChanceAwardApplyController::Apply() {
  if (!_awardResult) {  // there is nothing to show
    _stepLock.Unlock();
    return;
  }
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(_generator.Generate(std::move(_awardResult)));  // shows the reward
  sequence->Enqueue<ActionScenario>([this] { _stepLock.Unlock(); }, /*needWait=*/true);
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
