#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Session/Scenes/OverlaySceneLoader.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

namespace Engine {
class Animation;
class Canvas;
}  // namespace Engine

// The character in a new set, over the blurred frame of whatever state is the current one.
namespace Zendrik::Game {

class GameStateMachineModel;
class IState;
class UILayerStackManager;

// The top of "CharacterTrophyRoadScene". While it is active the camera stands still, and the HUD is away.
class TrophyRoadPopupSceneRoot : public SceneRoot {
 public:
  Ref<Engine::Object> CameraTransform, GraphicsRoot, Character;
  Ref<Engine::Animation> AppearAnimation;

  void Activate(const SceneStage& stage) override;
  void Deactivate() override;
  void OnDestroyed() override { RestoreHud(); }

  static void DeclareFields(Framework::Fields<TrophyRoadPopupSceneRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return nullptr; }
  void RestoreHud();

  Ref<UILayerStackManager> _layersWithoutHud;
};

class TrophyRoadPopupSceneLoader : public OverlaySceneLoader<TrophyRoadPopupSceneRoot> {
 public:
  TrophyRoadPopupSceneLoader(SceneManager& scenes, const SceneStage& stage, const GameStateMachineModel& states)
      : OverlaySceneLoader(scenes, stage, SceneKeys::TrophyRoadPopup), _states(states) {}

 private:
  // Not where a chance card was dealt meanwhile, for that would lose its camera.
  bool MayShow() const override;

  const GameStateMachineModel& _states;
};

struct TrophyRoadPopupSceneProvider : SceneProvider<TrophyRoadPopupSceneLoader, TrophyRoadPopupSceneRoot> {
  explicit TrophyRoadPopupSceneProvider(TrophyRoadPopupSceneLoader& loader) : SceneProvider(loader) {}
};

class TrophyRoadPopupEntryService : public BlurDemand, public ICameraScenarioBlocker {
 public:
  TrophyRoadPopupEntryService(BlurController& blur, TrophyRoadPopupSceneProvider& scene, GameStateMachineModel& states,
                              const SceneStage& stage)
      : BlurDemand(blur), _scene(scene), _states(states), _stage(stage) {}

  bool IsActive() const { return _background != nullptr; }
  // Null unless it has been entered.
  TrophyRoadPopupSceneRoot* Root() const { return _scene.Root(); }

  // It is to be followed by Exit, however it ends.
  Awaiter<> Enter();
  // Gives the camera back to the state.
  void Exit();

  bool BlocksCameraScenario() const override { return IsActive(); }

 private:
  void HideScreensOfScene();

  TrophyRoadPopupSceneProvider& _scene;
  GameStateMachineModel& _states;
  const SceneStage& _stage;
  IState* _background = nullptr;
  std::vector<Ref<Engine::Canvas>> _hiddenScreens;
};

}  // namespace Zendrik::Game
