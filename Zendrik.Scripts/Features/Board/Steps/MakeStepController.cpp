#include <algorithm>
#include <array>
#include <optional>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/Forks.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunksManager.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSplineProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Steps/PopupTriggers.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// Returns whether a requirement is not met because the player stands at a fork and hasn't chosen a way yet.
bool LacksDirection(const Shared::RequirementResult& check) {
  if (check.IsRight()) return false;  // the requirement is met

  const Shared::ICheckRequirementLeft* const failure = &check.AsLeft();
  if (const auto* all = dynamic_cast<const Shared::AndRequirement::CheckLeft*>(failure)) {
    return std::ranges::any_of(all->Results, LacksDirection);
  }
  if (const auto* any = dynamic_cast<const Shared::OrRequirement::CheckLeft*>(failure)) {
    return std::ranges::any_of(any->Results, LacksDirection);
  }
  return dynamic_cast<const Shared::HasPathDirectionRequirement::CheckLeft*>(failure) != nullptr;
}

}  // namespace

// Lets the character walk, one step after the other. Tries the action "make_step" whenever something has changed on
// which it depends, such as the number of steps that are left. If the action fails because the player stands at a fork,
// opens the fork screen.
class MakeStepController : public IScopeStarter<PathInstaller>,
                           public IStateActivatable<PathState>,
                           public IStateTickable<PathState>,
                           public IDisposable {
 public:
  MakeStepController(Shared::IUser& user, PathSceneProvider& scene, PathSplineProvider& splines, ChunksManager& chunks,
                     PathViewManager& views, ScenariosService& scenarios, IStepScenarioGenerator& generator,
                     ChangePathModel& pathChange, UICommander& commander, ForkScreenUIPresenter& forkScreen,
                     DungeonScreenUIPresenter& dungeonScreen, BottomPanelUIPresenter& bottomPanel,
                     MapBtnUIPresenter& mapButton, PathIdleTriggerController& idlePopups)
      : _user(user),
        _scene(scene),
        _splines(splines),
        _chunks(chunks),
        _views(views),
        _scenarios(scenarios),
        _generator(generator),
        _pathChange(pathChange),
        _commander(commander),
        _forkScreen(forkScreen),
        _panels{&dungeonScreen, &bottomPanel, &mapButton},
        _idlePopups(idlePopups),
        _makeStep(user.Metadata().Actions.Get("make_step")) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const char* decision : {"path_decision_left", "path_decision_right"}) {
      const Shared::ActionDescription& action = _user.Metadata().Actions.Get(decision);
      _decisions.push_back(action.OnMade.Listen(Framework::On<&MakeStepController::OnDecision>(this)));
    }

    MakeStepOfLastRun();  // the game may have been closed during a walk

    // StateTick tries the next step only if something has changed on which the action "make_step" depends.
    _makeStepObserver.emplace(_makeStep, _user, [this] { _influencingDataChanged = true; });
    // When the player moves to another path, the scenario of the last step has to end: it would look for the tiles of
    // the new path on the old board.
    _pathObserver.emplace(_user.CurrentPath().PathData, [this] { _scenarios.ForceDestroy(); });
    co_return;
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    UpdateEnvironmentToCurrentStep();  // places the character, the camera and what lies on the tiles
    co_return;
  }
  void StateDeactivate() override {}

  void StateTick() override {
    // If nothing has changed since the last try, such as the number of steps that are left, the step would fail again.
    if (!_influencingDataChanged) return;
    // The board may be about to be replaced by that of another path, or the step before may still be shown.
    const bool mustWait = _pathChange.IsBoardStale || _scenarios.NeedWait();
    if (mustWait) return;

    _influencingDataChanged = false;
    TryMakeStep();
  }

  // Called when the board is unloaded. From now on, no steps are made, and ForceDestroy ends the one that is being
  // shown.
  void Dispose() override {
    _decisions.clear();
    _selected = {};
    _makeStepObserver.reset();
    _pathObserver.reset();
    _scenarios.ForceDestroy();
  }

 private:
  PathSceneRoot& Scene() const { return *_scene.Root(); }
  // At a fork, this is 0 for left, 1 for right, and -1 before the choice.
  std::int64_t ChosenWay() const { return _user.GetCounter("path_direction").Amount(); }

  // The game may have been closed during a walk. The next step is then made now, without showing it.
  void MakeStepOfLastRun() {
    const Shared::IMakeResult made = _makeStep.Make(_user);
    if (made.IsLeft()) TryShowForkView(made.AsLeft());
  }

  void TryMakeStep() {
    _splines.UpdateSpline();  // the line along which the character walks

    // When the rules make the step, the player has its prize at once. But the HUD's counters must not show the prize
    // before the character has arrived. So SetStepPlaying stops them first, and FinishStep lets them change again.
    SetStepPlaying(true);
    Shared::IMakeResult made = _makeStep.Make(_user);
    const bool isRefused = made.IsLeft();
    if (isRefused) {
      SetStepPlaying(false);
      TryShowForkView(made.AsLeft());
      return;
    }
    ShowStep(std::move(made.AsRight().AwardResult));
    Scene().IsMakingDecision = false;  // if the player was at a fork, the way is chosen now
  }

  // As long as a step of the character is shown, the HUD's counters, such as energy, don't change, and no popups open.
  void SetStepPlaying(bool isPlaying) {
    if (isPlaying) {
      Scene().IsStepPlaying.AddFlag(_stepFlag);
    } else {
      Scene().IsStepPlaying.RemoveFlag(_stepFlag);
    }
  }

  // Shows how the character makes a step, and what this has given (`award`).
  void ShowStep(Shared::SharedAwardResult award) {
    const auto step = std::make_shared<SequenceScenario>();
    step->Enqueue(_generator.Generate(std::move(award)));

    // A button can only be pressed while all of its flags are true. This flag is false, so the buttons are blocked
    // until FinishStep removes it.
    const auto buttonBlock = std::make_shared<Shared::ConstFlag>(false);
    _commander.AddInteractableFlagToPathUIButtons(*buttonBlock, BlockedByStep);
    step->Enqueue<ActionScenario>([this, buttonBlock] { FinishStep(*buttonBlock); });
    _scenarios.Enqueue(step);
  }

  void FinishStep(Shared::ConstFlag& buttonBlock) {
    // SetStepPlaying lets the HUD's counters, such as energy, change again. But if a popup is about to show a prize,
    // they have to wait for the popup. TryAddBlocker sees to that, and so has to come first.
    _idlePopups.TryAddBlocker();
    _commander.RemoveInteractableFlagFromPathUIButtons(buttonBlock, BlockedByStep);
    SetStepPlaying(false);
  }

  // Called when the rules have refused a step. If the reason is that the player has to choose a way at a fork first,
  // lets the player choose. (A MakeLeft is any refusal, and not about the way on the left.)
  void TryShowForkView(const Shared::MakeLeft& refusal) {
    const bool isScreenOpen = Scene().IsMakingDecision;
    if (isScreenOpen || !LacksDirection(refusal.CheckRequirement)) return;
    Scene().IsMakingDecision = true;
    _selected = _forkScreen.OnSelectPathEvent.Listen(Framework::On<&MakeStepController::OnSelectPath>(this));
    _forkScreen.ShowView(/*useAnimation=*/false);
    for (UIViewPresenterBase* panel : _panels) panel->HideView();
  }

  void OnSelectPath() {
    _selected = {};
    Scene().IsMakingDecision = false;
    for (UIViewPresenterBase* panel : _panels) panel->ShowView();
    DisableSkippedForks(/*immediately=*/false);
  }

  void OnDecision(const Shared::ActionDescription&, Shared::IUser&) {
    // Hide the dice numbers on the other way: 0 is left, and 1 is right.
    for (const int way : {0, 1}) {
      if (way != ChosenWay()) Scene().HidePathFork(way);
    }
    // If the fork screen has asked for this choice, the board's usual panels come back now.
    const bool isForkScreenOpen = Scene().IsMakingDecision;
    if (isForkScreenOpen) OnSelectPath();
  }

  // Marks as passed the tiles of the way that the player hasn't chosen.
  void DisableSkippedForks(bool immediately) const {
    const std::int64_t chosenWay = ChosenWay();
    if (chosenWay < 0) return;  // not chosen yet

    // The tiles that are one step away are the first tile of the left way, and then that of the right way.
    const auto firstTiles = _user.CurrentPath().GraphData.GetTilesForwardWithDistance(1);
    for (int way = 0; way < std::ssize(firstTiles); ++way) {
      if (way != chosenWay) _views.DisableTilesAfter(immediately, firstTiles[way].TileId);
    }
  }

  // Called when the player enters the board: puts everything where it belongs, without any animation.
  void UpdateEnvironmentToCurrentStep() const {
    _chunks.UpdateChunks();   // the parts of the path around the player
    _splines.UpdateSpline();  // the line along which the character will walk
    const TileViewPtr tile = _views.GetCurrentTileView();
    Scene().UpdatePathDiceValues(_views, _user, tile->TileId());  // the dice numbers on the tiles ahead
    PlaceCharacter(*tile);
    PlaceCamera(tile);

    const bool isAtFork = tile->Tile().AsFork();
    if (isAtFork) DisableSkippedForks(/*immediately=*/true);  // if a way is chosen already, marks the other one
    _views.DisableTilesBefore(/*immediately=*/true);          // marks the tiles that the player has passed
  }

  void PlaceCharacter(const TileView& tile) const {
    // The spline is the line along which the character will walk, from StartPosValue on. Without useCorrection, the
    // character looks along this line at once, even if it has to turn a lot.
    const PathSplineData& spline = *_splines.SplineData().Value();
    const Vector3 alongPath = spline.PathSpline.Tangent(spline.StartPosValue);
    Engine::Object& character = Scene().Character->LandingObjectTransform();
    character.SetPosition(tile.Position());
    character.SetRotation(PathMovementHelper::GetViewDirectionByTangent(alongPath, Scene(), /*useCorrection=*/false));
  }

  // Places the camera behind the character. It looks towards a tile some steps ahead.
  void PlaceCamera(const TileViewPtr& tile) const {
    const PathCameraAnimationParameters& settings = *Scene().CameraAnimationParameters;
    const Vector3 ahead = _views.GetPointAhead(tile, settings.ViewTileOffset);
    const Vector3 characterLooksTo =
        Scene().Character->LandingObjectTransform().Rotation() * PathMovementHelper::Forward;

    // If that point lies at least this many degrees to the side, the camera looks straight at it. For smaller angles,
    // it only turns a part of the way, so that it stays calm where the path bends a little.
    const float degreesForFullTurn = settings.CameraCompensationDivider;
    CameraLandingMonoSystem& camera = *Scene().CameraSystem;
    camera.SetRootPosition(tile->Position());
    camera.SetRootRotation(
        PathMovementHelper::GetCameraTargetRotation(ahead, tile->Position(), characterLooksTo, degreesForFullTurn));
  }

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  PathSplineProvider& _splines;
  ChunksManager& _chunks;
  PathViewManager& _views;
  OwnScenarios _scenarios;
  IStepScenarioGenerator& _generator;
  ChangePathModel& _pathChange;
  UICommander& _commander;
  ForkScreenUIPresenter& _forkScreen;
  const std::array<UIViewPresenterBase*, 3> _panels;  // hidden while the fork screen is open
  PathIdleTriggerController& _idlePopups;
  const Shared::ActionDescription& _makeStep;

  Shared::ConstFlag _stepFlag{true};
  std::optional<Shared::SharedDataObserver> _makeStepObserver, _pathObserver;
  std::vector<Framework::Subscription> _decisions;
  Framework::Subscription _selected;
  bool _influencingDataChanged = true;  // whether "make_step" might succeed now, so that it has to be tried
};

namespace {
const Services<MakeStepController> services;
}  // namespace

}  // namespace Zendrik::Game
