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

// Marks the object in the scene that is the parent of all chunks, tiles and pools of the board.
struct PathGenerator : Engine::Component {};

struct PathSceneSetup {
  PathAreaViewDescription& Area;
  AudioManager& Audio;
  NavigationSystem& Navigation;
  DeviceQualitySettingModel* Quality;
  int AreaSeed;
  LandingZoneDayCycleType DayCycleType;
};

// The component at the top of the board's scene.
class PathSceneRoot : public SceneRoot {
 public:
  Ref<Game::PathGenerator> PathGenerator;
  Ref<DrawPath> PathDrawer;

  Ref<UserCharacterMono> Character;
  Ref<Game::DiceMono> DiceMono;
  Ref<PathCharacterAnimationParameters> CharacterAnimationParameters;
  Ref<PathCameraAnimationParameters> CameraAnimationParameters;
  Ref<LandingCombatSettings> CombatSettings;
  Ref<CameraLandingMonoSystem> CameraSystem;
  Ref<Game::CameraSwayMono> CameraSwayMono;
  Ref<FirstShowingCombatScenario> ZombieFirstCombatAnimation, BossFirstCombatAnimation;
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;
  Ref<RealtimeReflectionsRendererMono> ReflectionSystemMono;
  Ref<Engine::Object> WeatherRoot;

  // True while a step is being shown, or something that the step has led to, such as a fight.
  Shared::OrFlag IsStepPlaying{false};
  // The movements of the camera that are being played: CameraRootScenario lets the camera follow the character, and
  // CameraHandScenario adds short movements, such as a shake at a shot. Both are null while the player isn't on the
  // board.
  std::shared_ptr<ParallelScenario> CameraHandScenario, CameraRootScenario;
  bool IsMakingDecision = false;               // whether the player has to choose a way at a fork
  bool IsPveInProgress = false;                // whether the character is fighting enemies
  Ref<ICharacterObject> LastPveDiedCharacter;  // the enemy that has fallen last

  // Returns the object that carries the board's light and camera system.
  Engine::Object& GraphicsRoot() const;

  // Prepares the scene for the area in which the player is.
  void GeneratePath(const PathSceneSetup& setup);
  void Activate(const SceneStage& stage) override;
  // Switches the character off and on again, so that all its components start again.
  void ResetCharacter() const;
  void Dispose() override;

  // Adds a short movement to the camera, which still follows the character meanwhile.
  void PlayAnimation(const ParallelScenarioWrapper& cameraAnimation) const;

  // These functions show and hide the numbers on the tiles ahead. The 3 lies on the tile that the character reaches
  // with a throw of 3.
  void UpdatePathDiceValues(const PathViewManager& views, Shared::IUser& user, int tileId) const;
  void HidePath() const;
  void HidePathFork(int forkDirection) const;
  void HideDiceNumbers(int diceNumberExclude) const;

  static void DeclareFields(Framework::Fields<PathSceneRoot> fields);

 protected:
  ICameraPositionContext* AttachedCameraSystem() const override;
};

}  // namespace Zendrik::Game
