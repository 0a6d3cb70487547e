#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Zendrik.Scripts/Common/Random/CustomRandom.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Camera/FirstCombatShow.h"
#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"
#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Environment/Reflections.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<PathSceneRoot, PathGenerator> classes;

constexpr std::size_t GraphicsRootIndex = 2;  // among the RootObjects of the board's scene

}  // namespace

void PathSceneRoot::DeclareFields(Framework::Fields<PathSceneRoot> fields) {
  SceneRoot::DeclareFields(fields);
  fields("PathGenerator", &PathSceneRoot::PathGenerator);
  fields("PathDrawer", &PathSceneRoot::PathDrawer);
  fields("Character", &PathSceneRoot::Character);
  fields("DiceMono", &PathSceneRoot::DiceMono);
  fields("CharacterAnimationParameters", &PathSceneRoot::CharacterAnimationParameters);
  fields("CameraAnimationParameters", &PathSceneRoot::CameraAnimationParameters);
  fields("CombatSettings", &PathSceneRoot::CombatSettings);
  fields("CameraSystem", &PathSceneRoot::CameraSystem);
  fields("CameraSwayMono", &PathSceneRoot::CameraSwayMono);
  fields("ZombieFirstCombatAnimation", &PathSceneRoot::ZombieFirstCombatAnimation);
  fields("BossFirstCombatAnimation", &PathSceneRoot::BossFirstCombatAnimation);
  fields("GraphicsContainerMono", &PathSceneRoot::GraphicsContainerMono);
  fields("ReflectionSystemMono", &PathSceneRoot::ReflectionSystemMono);
  fields("WeatherRoot", &PathSceneRoot::WeatherRoot);
}

Engine::Object& PathSceneRoot::GraphicsRoot() const {
  if (RootObjects.size() <= GraphicsRootIndex) throw Framework::IndexError();
  return *RootObjects[GraphicsRootIndex];
}

// Despite its name, this only prepares the scene for the area in which the player is. The tiles, the road and the trees
// come later (PathViewManager).
void PathSceneRoot::GeneratePath(const PathSceneSetup& setup) {
  const auto* const sounds = setup.Audio.References.PathAreaAudioDescriptions.TryGet(setup.Area.AudioKey);
  DiceMono->Init(setup.Audio, setup.Navigation, AudioGroupType::PathAreas, sounds ? sounds->DiceAudio.Key : "");
  setup.Navigation.Clear();                // forgets where characters could walk on the last board
  CustomRandom::InitSeed(setup.AreaSeed);  // for the scenery, which is chosen at random

  const CustomizationChunkData* const look = setup.Area.GetCustomizationChunkData(setup.DayCycleType);
  const bool hasReflections = look && look->IsRealtimeReflections;
  if (hasReflections && setup.Quality) ReflectionSystemMono->Init(*setup.Quality);
}

void PathSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);

  // The background has the colour of the fog, so that distant ground fades into the sky.
  Engine::Camera* const camera = Engine::Camera::Main();
  if (camera) camera->Background = Engine::RenderSettings::Current().FogColor;

  Character->SetWeaponEnabled(/*isEnabled=*/true, /*isInventory=*/false);
  ResetCharacter();  // so that all its components start again
}

void PathSceneRoot::ResetCharacter() const {
  Engine::Object& character = Character->Owner();
  if (!character.IsActive()) return;
  character.SetActive(false);
  character.SetActive(true);
}

ICameraPositionContext* PathSceneRoot::AttachedCameraSystem() const {
  return CameraSystem.Get();
}

// CameraHandScenario is null while the player isn't on the board.
void PathSceneRoot::PlayAnimation(const ParallelScenarioWrapper& cameraAnimation) const {
  if (CameraHandScenario) CameraHandScenario->Add(cameraAnimation.Create(CameraSystem->HandChangers()));
}

void PathSceneRoot::Dispose() {
  DiceMono->Dispose();
}

void PathSceneRoot::UpdatePathDiceValues(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  PathDrawer->DrawingPathDice(views, user, tileId);
}

// Hides the numbers on all tiles ahead.
void PathSceneRoot::HidePath() const {
  PathDrawer->FadeIn();
}

// Hides the numbers on one way of a fork: 0 is left, 1 is right.
void PathSceneRoot::HidePathFork(int forkDirection) const {
  PathDrawer->FadeInFork(forkDirection);
}

void PathSceneRoot::HideDiceNumbers(int diceNumberExclude) const {
  PathDrawer->FadeIn(diceNumberExclude);
}

}  // namespace Zendrik::Game
