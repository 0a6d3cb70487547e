#pragma once

#include <memory>

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class AudioManager;
class CameraLandingMonoSystem;
class CameraSwayMono;
class DiceMono;
class DrawPath;
class FirstShowingCombatScenario;
struct GraphicsContainerMono;
class ICharacterObject;
struct LandingCombatSettings;
class NavigationSystem;
class ParallelScenario;
class PathViewManager;
struct PathAreaViewDescription;
class UserCharacterMono;
class RealtimeReflectionsRendererMono;
struct ParallelScenarioWrapper;
struct PathCameraAnimationParameters;
struct PathCharacterAnimationParameters;

// Marks the object below which the chunks, the tiles and all pools of the board lie.
struct PathGenerator : Engine::Component {};

// What the scene is made ready with.
struct PathSceneSetup {
  PathAreaViewDescription& Area;
  AudioManager& Audio;
  NavigationSystem& Navigation;
  DeviceQualitySettingModel* Quality;
  int AreaSeed;
  LandingZoneDayCycleType DayCycleType;
};

// The top of "PathScene": its parts, and what the board's controllers and scenarios have to know of each other.
class PathSceneRoot : public SceneRoot {
 public:
  // The place
  Ref<Game::PathGenerator> PathGenerator;
  Ref<DrawPath> PathDrawer;

  // Who walks there
  Ref<UserCharacterMono> Character;

  // Dice, steps and fights
  Ref<Game::DiceMono> DiceMono;
  Ref<PathCharacterAnimationParameters> CharacterAnimationParameters;
  Ref<PathCameraAnimationParameters> CameraAnimationParameters;
  Ref<LandingCombatSettings> CombatSettings;

  // Camera, light and weather
  Ref<CameraLandingMonoSystem> CameraSystem;
  Ref<Game::CameraSwayMono> CameraSwayMono;
  Ref<FirstShowingCombatScenario> ZombieFirstCombatAnimation, BossFirstCombatAnimation;
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;
  Ref<RealtimeReflectionsRendererMono> ReflectionSystemMono;
  Ref<Engine::Object> WeatherRoot;

  // While the game runs
  Shared::OrFlag IsStepPlaying{false};
  // The two lanes of the camera's scenarios; null while the board is not the current state.
  std::shared_ptr<ParallelScenario> CameraHandScenario, CameraRootScenario;
  bool IsMakingDecision = false;  // at a fork
  bool IsPveInProgress = false;
  Ref<ICharacterObject> LastPveDiedCharacter;

  Engine::Object& GraphicsRoot() const;

  void GeneratePath(const PathSceneSetup& setup);
  void Activate(const SceneStage& stage) override;
  // Lets its components begin anew.
  void ResetCharacter() const;
  void Dispose() override;

  // Moves the hand of the camera, while the board is the current state.
  void PlayAnimation(const ParallelScenarioWrapper& cameraAnimation) const;

  // The numbers on the tiles ahead; see DrawPath.
  void UpdatePathDiceValues(const PathViewManager& views, Shared::IUser& user, int tileId) const;
  void HidePath() const;
  void HidePathFork(int forkDirection) const;
  void HideDiceNumbers(int diceNumberExclude) const;

  static void DeclareFields(Framework::Fields<PathSceneRoot> fields);

 protected:
  ICameraPositionContext* AttachedCameraSystem() const override;
};

}  // namespace Zendrik::Game
