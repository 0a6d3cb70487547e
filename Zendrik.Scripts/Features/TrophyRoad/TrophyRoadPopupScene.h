#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Session/Scenes/OverlaySceneLoader.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

namespace Engine {
class Animation;
class Canvas;
}  // namespace Engine

// Shows the player's character in a new set of clothes, in a scene of its own. It hides the place where the player is,
// such as the board.
namespace Zendrik::Game {

class GameStateMachineModel;
class IState;
class UILayerStackManager;

// While this scene ("CharacterTrophyRoadScene") is active, the camera stands still, and the HUD is hidden.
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

  Ref<UILayerStackManager> _layersWithoutHud;  // where this scene has hidden the HUD; null if it hasn't
};

class TrophyRoadPopupSceneLoader : public OverlaySceneLoader<TrophyRoadPopupSceneRoot> {
 public:
  TrophyRoadPopupSceneLoader(SceneManager& scenes, const SceneStage& stage, const GameStateMachineModel& states)
      : OverlaySceneLoader(scenes, stage, SceneKeys::TrophyRoadPopup), _states(states) {}

 private:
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

  // Returns true from Enter until Exit.
  bool IsActive() const { return _background != nullptr; }
  TrophyRoadPopupSceneRoot* Root() const { return _scene.Root(); }  // null if the scene isn't loaded

  // Always call Exit afterwards, even if Enter fails.
  Awaiter<> Enter();
  void Exit();

  bool BlocksCameraScenario() const override { return IsActive(); }

 private:
  void HideScreensBehindCharacter();
  void ReturnCamera(const IState& background);

  TrophyRoadPopupSceneProvider& _scene;
  GameStateMachineModel& _states;
  const SceneStage& _stage;
  IState* _background = nullptr;                    // where the player is while this scene is shown; otherwise null
  std::vector<Ref<Engine::Canvas>> _hiddenScreens;  // those that Exit shows again
};

}  // namespace Zendrik::Game
