#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/CompletedBuildersModel.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

BuilderLoaderBase::BuilderLoaderBase(Engine::Scope& session)
    : _scenes(session.Resolve<SceneManager>()),
      _audio(session.Resolve<AudioManager>()),
      _input(session.Resolve<InputService>()),
      _camera(session.Resolve<CameraObject>()),
      _tutorial(session.Resolve<FeatureTutorialChecker>()) {}

Awaiter<BuilderSceneRoot*> BuilderLoaderBase::Load(CancellationToken token, LoadProgress progress) {
  const Shared::BuilderDescription& builder = GetBuilderDescription();
  const auto look = co_await ViewDescriptionManager::GetViewDescription<BuilderViewDescription>(builder.Id());
  if (token.IsCancelled()) {
    ViewDescriptionManager::Release(look);  // Unload doesn't know this look yet
    co_return nullptr;
  }

  // If an earlier load has failed, remove what it has left. Unload does this at once, before `_look` gets the new look.
  Framework::Forget(Unload());
  _look = look;  // from now on, Unload releases the look and its sounds
  co_await _audio.Preload(look->AudioDescription.Get());
  if (token.IsCancelled()) co_return nullptr;

  const SceneContainer scene =
      co_await _scenes.OpenScene(GetSceneDescription(look->Scene.Key), /*activateOnLoad=*/true, progress);
  if (token.IsCancelled()) {
    co_await _scenes.CloseSceneAsync(scene);
    co_return nullptr;
  }
  _scene = scene;
  co_return &PrepareRoot(builder, look);
}

BuilderSceneRoot& BuilderLoaderBase::PrepareRoot(const Shared::BuilderDescription& builder,
                                                 const Ref<BuilderViewDescription>& look) {
  BuilderSceneRoot* const root = _scene.SceneInstance->Find<BuilderSceneRoot>();
  if (!root) throw Framework::InvalidOperationError("The scene of " + builder.Id() + " has no root.");
  root->BuilderDescription = &builder;
  root->BuilderViewDescription = look;
  InitSceneRoot(*root);
  return *root;
}

Awaiter<> BuilderLoaderBase::Unload() {
  if (_scene.SceneInstance) _scenes.CloseSceneAndForget(std::exchange(_scene, {}));
  const Ref<BuilderViewDescription> look = std::exchange(_look, nullptr);
  if (look) {
    _audio.Free(look->AudioDescription.Get());
    ViewDescriptionManager::Release(look);
  }
  co_return;
}

LoadSceneDescription BuilderLoaderBase::GetSceneDescription(std::string_view scene) const {
  return SceneDescriptions::GetBuilderSceneDescription(scene);
}

void BuilderLoaderBase::InitSceneRoot(BuilderSceneRoot& root) {
  root.InitFeatureChecker(&_tutorial);
  root.InitCameraScenario(_input, _camera, BuilderCameraScenarioType::FreeMove);
  root.SetInitialChestsState();
  root.Deactivate();  // until its game state shows the scene
}

const Shared::BuilderDescription& BuilderLoader::GetBuilderDescription() const {
  return _context.GetDescription();
}

Awaiter<> BuilderSceneProvider::ReloadBuilder() {
  co_await Unload();
  co_await Load();
}

Awaiter<> BuilderSceneProvider::Unload() {
  IsStale = false;
  if (Root()) Root()->Dispose();
  return SceneProvider::Unload();
}

const BuilderAudioDescription* BuilderSceneProvider::BuilderAudio() const {
  const Ref<BuilderViewDescription> look = Root() ? Root()->BuilderViewDescription : nullptr;
  return look && look->AudioDescription ? &look->AudioDescription->Description : nullptr;
}

// Loads the finished base that the player has picked on the map, and shows it fully built.
class CompletedBuilderLoader final : public BuilderLoaderBase {
 public:
  CompletedBuilderLoader(Engine::Scope& session, Shared::IUser& user, CompletedBuildersModel& picked)
      : BuilderLoaderBase(session), _user(user), _picked(picked) {}

 private:
  const Shared::BuilderDescription& GetBuilderDescription() const override {
    return _user.Metadata().Builders.Get(_picked.ClickedBuilderId.Value());
  }
  LoadSceneDescription GetSceneDescription(std::string_view scene) const override {
    return SceneDescriptions::GetCompletedBuilderSceneDescription(scene);
  }
  // This base is finished, so all of its buildings have their last grade.
  void InitSceneRoot(BuilderSceneRoot& root) override {
    BuilderLoaderBase::InitSceneRoot(root);
    std::vector<std::pair<std::string, int>> buildings;  // each with its grade
    for (const std::string& id : root.BuilderDescription->Buildings) {
      const int lastGrade = _user.Metadata().Buildings.Get(id).TotalGrades() - 1;  // grades are numbered from 0
      buildings.emplace_back(id, lastGrade);
    }
    root.ShowBuildings(buildings);
    root.BuilderObject->SetAllFloorsAvailable();
    root.BuilderObject->GoToFloor(/*floor=*/0, /*immediately=*/true);
  }

  Shared::IUser& _user;
  CompletedBuildersModel& _picked;
};

CompletedBuilderSceneProvider::CompletedBuilderSceneProvider(CompletedBuilderLoader& loader) : SceneProvider(loader) {}

BuilderSceneRoot* ShownBuilder::Root() const {
  const ISceneProvider* const scene = State().AnySceneProvider();
  return scene ? dynamic_cast<BuilderSceneRoot*>(scene->AnyRoot()) : nullptr;
}

BuilderScreenUIPresenterBase& ShownBuilder::Screen() const {
  if (_states.IsIn<CompletedBuilderState>()) return _completedScreen;
  return _screen;
}

// Every base's scene contains a raider and a thief. When the scene is shown, they are prepared and hidden.
template <class TProvider>
class BuilderSceneRootControllerBase : public SceneRootController<TProvider> {
 public:
  BuilderSceneRootControllerBase(const SceneStage& stage, TProvider& provider, CameraObject& camera)
      : SceneRootController<TProvider>(stage, provider), _camera(camera) {}

 protected:
  void OnActivate(BuilderSceneRoot& root) override { root.PrepareCharacters(_camera); }

 private:
  CameraObject& _camera;
};

struct BuilderSceneRootController : BuilderSceneRootControllerBase<BuilderSceneProvider> {
  using BuilderSceneRootControllerBase::BuilderSceneRootControllerBase;
};
struct CompletedBuilderSceneRootController : BuilderSceneRootControllerBase<CompletedBuilderSceneProvider> {
  using BuilderSceneRootControllerBase::BuilderSceneRootControllerBase;
};

// Shows the scene of a damaged base. The camera looks at the raided building.
class FixingBuilderSceneRootController final : public BuilderSceneRootController {
 public:
  FixingBuilderSceneRootController(const SceneStage& stage, BuilderSceneProvider& provider, CameraObject& camera,
                                   Shared::IUser& user)
      : BuilderSceneRootController(stage, provider, camera), _user(user) {}

 private:
  void OnActivate(BuilderSceneRoot& root) override {
    BuilderSceneRootController::OnActivate(root);
    root.SetCameraToRaidedBuilding(_user.RaidChestsDamage());
  }

  Shared::IUser& _user;
};

// What BuilderState and FixingBuilderState have in common: they share a scene. If this scene still shows another base
// than the one that the player enters, the scene is loaded again.
class WorkedBuilderState : public SceneState<BuilderSceneProvider> {
 protected:
  WorkedBuilderState(BuilderSceneProvider& scene, ISceneRootController& root, IStateStrategy& strategy,
                     std::string_view scopeName, NextBuilderDescriptionContext& context)
      : SceneState(scene, root, strategy, scopeName), Context(context) {}

  // The member `Context` says which base the player enters.
  Awaiter<> OnEnter(CancellationToken token) override {
    BuilderSceneProvider& scene = SceneProvider();
    if (!scene.IsSceneLoaded().Value()) co_await scene.Load();
    if (token.IsCancelled()) co_return;

    // A scene that was loaded earlier may show another base, or may have been changed for a repair (IsStale).
    const bool isRightScene =
        scene.Root() && !scene.IsStale && scene.Root()->BuilderDescription == &Context.GetDescription();
    if (!isRightScene) co_await scene.ReloadBuilder();
    if (!token.IsCancelled()) co_await SceneState::OnEnter(token);
  }

  NextBuilderDescriptionContext& Context;
};

class BuilderState final : public WorkedBuilderState {
 public:
  BuilderState(BuilderSceneProvider& scene, BuilderSceneRootController& root, DefaultStateStrategy& strategy,
               NextBuilderDescriptionContext& context, Shared::IUser& user)
      : WorkedBuilderState(scene, root, strategy, ScopeNames::Builder, context), _user(user) {}

 private:
  // The player can only build in their current base. If `Context` leads to another one, SetNoneContext corrects this.
  Awaiter<> OnEnter(CancellationToken token) override {
    const bool isCurrentBase = &Context.GetDescription() == &Shared::GetCurrentBuilder(_user).Description;
    if (!isCurrentBase) Context.SetNoneContext();
    return WorkedBuilderState::OnEnter(std::move(token));
  }

  Shared::IUser& _user;
};

class FixingBuilderState final : public WorkedBuilderState {
 public:
  FixingBuilderState(BuilderSceneProvider& scene, FixingBuilderSceneRootController& root,
                     SelfScopeManagerStateStrategy& strategy, NextBuilderDescriptionContext& context)
      : WorkedBuilderState(scene, root, strategy, ScopeNames::FixingBuilder, context) {}

 private:
  // After SetManualContext, `Context` leads to the damaged base, and not to the one that the player is building.
  Awaiter<> OnEnter(CancellationToken token) override {
    Context.SetManualContext();
    return WorkedBuilderState::OnEnter(std::move(token));
  }
  // The scene has been changed for the repair, so it has to be loaded again before it is shown the next time.
  void OnExit(IState& next) override {
    WorkedBuilderState::OnExit(next);
    SceneProvider().IsStale = true;
  }
};

class CompletedBuilderState final : public SceneState<CompletedBuilderSceneProvider> {
 public:
  CompletedBuilderState(CompletedBuilderSceneProvider& scene, CompletedBuilderSceneRootController& root,
                        SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::CompletedBuilder) {}

 private:
  void OnExit(IState& next) override {
    SceneState::OnExit(next);
    Framework::Forget(SceneProvider().Unload());
  }
};

const Services<BuilderLoader, CompletedBuilderLoader, BuilderSceneProvider, CompletedBuilderSceneProvider,
               BuilderSceneRootController, CompletedBuilderSceneRootController, FixingBuilderSceneRootController,
               BuilderState, FixingBuilderState, CompletedBuilderState, ShownBuilder>
    services;

}  // namespace Zendrik::Game
