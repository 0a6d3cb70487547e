#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Features/Music/AudioBackgroundController.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"

// A base is shown in three game states. BuilderState, in which it is built, and FixingBuilderState, in which it is
// repaired, share one scene, which stays loaded. CompletedBuilderState shows a finished base, whose scene is loaded for
// each visit.
namespace Zendrik::Game {

class BuilderScreenUIPresenter;
class BuilderScreenUIPresenterBase;
class CameraObject;
class CompletedBuilderScreenUIPresenter;
class FeatureTutorialChecker;
class InputService;
class NextBuilderDescriptionContext;

// Loads the scene of a base and its sounds, and prepares the scene to be shown. Derived classes say which base to load.
class BuilderLoaderBase : public IStateSceneLoader<BuilderSceneRoot> {
 public:
  Awaiter<BuilderSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

 protected:
  explicit BuilderLoaderBase(Engine::Scope& session);

  virtual const Shared::BuilderDescription& GetBuilderDescription() const = 0;
  virtual LoadSceneDescription GetSceneDescription(std::string_view scene) const;
  // The scene stays hidden until its game state shows it.
  virtual void InitSceneRoot(BuilderSceneRoot& root);

 private:
  BuilderSceneRoot& PrepareRoot(const Shared::BuilderDescription& builder, const Ref<BuilderViewDescription>& look);

  SceneManager& _scenes;
  AudioManager& _audio;
  InputService& _input;
  CameraObject& _camera;
  FeatureTutorialChecker& _tutorial;
  SceneContainer _scene;
  Ref<BuilderViewDescription> _look;  // the base whose scene and sounds are loaded
};

// Loads the base that the player builds or repairs.
class BuilderLoader final : public BuilderLoaderBase {
 public:
  BuilderLoader(Engine::Scope& session, NextBuilderDescriptionContext& context)
      : BuilderLoaderBase(session), _context(context) {}

 private:
  const Shared::BuilderDescription& GetBuilderDescription() const override;

  NextBuilderDescriptionContext& _context;
};

// Holds the scene of the base that the player builds or repairs.
struct BuilderSceneProvider : SceneProvider<BuilderLoader, BuilderSceneRoot>, IBuilderAudioProvider {
  explicit BuilderSceneProvider(BuilderLoader& loader) : SceneProvider(loader) {}

  // True if the scene has to be loaded again before it can be shown, because it was changed for a repair.
  bool IsStale = false;

  // Unloads the scene, and loads the base that NextBuilderDescriptionContext names now.
  Awaiter<> ReloadBuilder();
  Awaiter<> Unload() override;
  const BuilderAudioDescription* BuilderAudio() const override;
};

class CompletedBuilderLoader;
// Holds the scene of a finished base that the player visits.
struct CompletedBuilderSceneProvider : SceneProvider<BuilderLoaderBase, BuilderSceneRoot> {
  explicit CompletedBuilderSceneProvider(CompletedBuilderLoader& loader);
};

// The base that the player sees now: the one that they build or repair, or a finished one that they visit.
class ShownBuilder {
 public:
  ShownBuilder(GameStateMachineModel& states, BuilderScreenUIPresenter& screen,
               CompletedBuilderScreenUIPresenter& completedScreen)
      : _states(states), _screen(screen), _completedScreen(completedScreen) {}

  IState& State() const { return *_states.State(); }
  BuilderSceneRoot* Root() const;  // null if the scene couldn't be loaded
  BuilderScreenUIPresenterBase& Screen() const;

 private:
  GameStateMachineModel& _states;
  BuilderScreenUIPresenter& _screen;
  CompletedBuilderScreenUIPresenter& _completedScreen;
};

}  // namespace Zendrik::Game
