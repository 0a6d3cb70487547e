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

bool LacksDirection(const Shared::RequirementResult& check) {
  if (check.IsRight()) return false;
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

// Lets the character walk, one step after the other. The action "make_step" is tried whenever something has changed
// that it depends on, such as the number of steps that are left, and as soon as no animation has to be waited for. If
// the action fails because the player stands at a fork, the fork screen asks for the way.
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
      _decisions.push_back(
          _user.Metadata().Actions.Get(decision).OnMade.Listen(Framework::On<&MakeStepController::OnDecision>(this)));
    }
    // A step that is left from the last run is taken unseen; one that is refused tells of a fork.
    if (const Shared::IMakeResult made = _makeStep.Make(_user); made.IsLeft()) TryShowForkView(made.AsLeft());
    _observer.emplace(_makeStep, _user, [this] { _influencingDataChanged = true; });
    // What is left of a step would look for the new path's tiles on the old board.
    _pathObserver.emplace(_user.CurrentPath().PathData, [this] { _scenarios.ForceDestroy(); });
    co_return;
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    UpdateEnvironmentToCurrentStep();
    co_return;
  }
  void StateDeactivate() override {}

  void StateTick() override {
    if (!_influencingDataChanged || _pathChange.IsBoardStale || _scenarios.NeedWait()) return;
    _influencingDataChanged = false;
    _splines.UpdateSpline();
    // Before the action, so that the counters of the HUD don't give away what it awards.
    Scene().IsStepPlaying.AddFlag(_stepFlag);
    Shared::IMakeResult made = _makeStep.Make(_user);
    if (made.IsLeft()) {
      Scene().IsStepPlaying.RemoveFlag(_stepFlag);
      TryShowForkView(made.AsLeft());
      return;
    }
    Play(std::move(made.AsRight().AwardResult));
    Scene().IsMakingDecision = false;
  }

  void Dispose() override {
    _decisions.clear();
    _selected = {};
    _observer.reset();
    _pathObserver.reset();
    _scenarios.ForceDestroy();
  }

 private:
  PathSceneRoot& Scene() const { return *_scene.Root(); }
  std::int64_t Direction() const { return _user.GetCounter("path_direction").Amount(); }

  void Play(Shared::SharedAwardResult award) {
    const auto step = std::make_shared<SequenceScenario>();
    step->Enqueue(_generator.Generate(std::move(award)));
    const auto blocks = std::make_shared<Shared::ConstFlag>(false);
    _commander.AddInteractableFlagToPathUIButtons(*blocks, BlockedByStep);
    step->Enqueue<ActionScenario>([this, blocks] {
      _idlePopups.TryAddBlocker();
      _commander.RemoveInteractableFlagFromPathUIButtons(*blocks, BlockedByStep);
      Scene().IsStepPlaying.RemoveFlag(_stepFlag);
    });
    _scenarios.Enqueue(step);
  }

  void TryShowForkView(const Shared::MakeLeft& refusal) {
    if (Scene().IsMakingDecision || !LacksDirection(refusal.CheckRequirement)) return;
    Scene().IsMakingDecision = true;
    _selected = _forkScreen.OnSelectPathEvent.Listen(Framework::On<&MakeStepController::OnSelectPath>(this));
    _forkScreen.ShowView(false);
    for (UIViewPresenterBase* panel : _panels) panel->HideView();
  }

  void OnSelectPath() {
    _selected = {};
    Scene().IsMakingDecision = false;
    for (UIViewPresenterBase* panel : _panels) panel->ShowView();
    DisableSkippedForks(false);
  }

  void OnDecision(const Shared::ActionDescription&, Shared::IUser&) {
    for (const int side : {0, 1}) {
      if (side != Direction()) Scene().HidePathFork(side);
    }
    // The fork screen tells only of a choice that is made on it.
    if (Scene().IsMakingDecision) OnSelectPath();
  }

  void DisableSkippedForks(bool immediately) const {
    if (Direction() < 0) return;
    const auto branches = _user.CurrentPath().GraphData.GetTilesForwardWithDistance(1);
    for (int side = 0; side < std::ssize(branches); ++side) {
      if (side != Direction()) _views.DisableTilesAfter(immediately, branches[side].TileId);
    }
  }

  void UpdateEnvironmentToCurrentStep() const {
    using namespace PathMovementHelper;
    PathSceneRoot& scene = Scene();
    _chunks.UpdateChunks();
    _splines.UpdateSpline();
    const PathSplineData& spline = *_splines.SplineData().Value();
    const TileViewPtr tile = _views.GetCurrentTileView();
    scene.UpdatePathDiceValues(_views, _user, tile->TileId());

    Engine::Object& character = scene.Character->LandingObjectTransform();
    character.SetPosition(tile->Position());
    character.SetRotation(GetViewDirectionByTangent(spline.PathSpline.Tangent(spline.StartPosValue), scene, false));

    const PathCameraAnimationParameters& camera = *scene.CameraAnimationParameters;
    scene.CameraSystem->SetRootPosition(tile->Position());
    scene.CameraSystem->SetRootRotation(
        GetCameraTargetRotation(_views.GetLastVisibleTile(tile, camera.ViewTileOffset)->Position(), tile->Position(),
                                character.Rotation() * Forward, camera.CameraCompensationDivider));

    if (tile->Tile().AsFork()) DisableSkippedForks(true);
    _views.DisableTilesBefore(true);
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
  std::optional<Shared::SharedDataObserver> _observer, _pathObserver;
  std::vector<Framework::Subscription> _decisions;
  Framework::Subscription _selected;
  bool _influencingDataChanged = true;
};

namespace {
const Services<MakeStepController> services;
}  // namespace

}  // namespace Zendrik::Game
