#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Features/Music/AudioBackgroundController.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"

// A base is shown by three states. It is built and repaired in one scene, which is loaded with the session and stays;
// one that is finished is loaded for each visit.
namespace Zendrik::Game {

class BuilderScreenUIPresenter;
class BuilderScreenUIPresenterBase;
class CameraObject;
class CompletedBuilderScreenUIPresenter;
class FeatureTutorialChecker;
class InputService;
class NextBuilderDescriptionContext;

class BuilderLoaderBase : public IStateSceneLoader<BuilderSceneRoot> {
 public:
  Awaiter<BuilderSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

 protected:
  explicit BuilderLoaderBase(Engine::Scope& session);

  virtual const Shared::BuilderDescription& GetBuilderDescription() const = 0;
  virtual LoadSceneDescription GetSceneDescription(std::string_view scene) const;
  // Leaves it switched off.
  virtual void InitSceneRoot(BuilderSceneRoot& root);

 private:
  SceneManager& _scenes;
  AudioManager& _audio;
  InputService& _input;
  CameraObject& _camera;
  FeatureTutorialChecker& _tutorial;
  SceneContainer _scene;
  Ref<BuilderViewDescription> _look;  // its sounds are preloaded
};

class BuilderLoader final : public BuilderLoaderBase {
 public:
  BuilderLoader(Engine::Scope& session, NextBuilderDescriptionContext& context)
      : BuilderLoaderBase(session), _context(context) {}

 private:
  const Shared::BuilderDescription& GetBuilderDescription() const override;

  NextBuilderDescriptionContext& _context;
};

struct BuilderSceneProvider : SceneProvider<BuilderLoader, BuilderSceneRoot>, IBuilderAudioProvider {
  explicit BuilderSceneProvider(BuilderLoader& loader) : SceneProvider(loader) {}

  // The scene has been changed in ways that only loading it anew takes back.
  bool IsStale = false;

  // Opens the base that the context names now.
  Awaiter<> ReloadBuilder();
  Awaiter<> Unload() override;
  const BuilderAudioDescription* BuilderAudio() const override;
};

class CompletedBuilderLoader;
struct CompletedBuilderSceneProvider : SceneProvider<BuilderLoaderBase, BuilderSceneRoot> {
  explicit CompletedBuilderSceneProvider(CompletedBuilderLoader& loader);
};

// What the present state shows, for those who work in all three.
class ShownBuilder {
 public:
  ShownBuilder(GameStateMachineModel& states, BuilderScreenUIPresenter& screen,
               CompletedBuilderScreenUIPresenter& completedScreen)
      : _states(states), _screen(screen), _completedScreen(completedScreen) {}

  IState& State() const { return *_states.State(); }
  // Null where its load has failed.
  BuilderSceneRoot* Root() const;
  BuilderScreenUIPresenterBase& Screen() const;

 private:
  GameStateMachineModel& _states;
  BuilderScreenUIPresenter& _screen;
  CompletedBuilderScreenUIPresenter& _completedScreen;
};

}  // namespace Zendrik::Game
