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

constexpr std::size_t GraphicsRootIndex = 2;

}  // namespace

void PathSceneRoot::DeclareFields(Framework::Fields<PathSceneRoot> fields) {
  SceneRoot::DeclareFields(fields);
  fields("PathGenerator", &PathSceneRoot::PathGenerator);
  fields("PathDrawer", &PathSceneRoot::PathDrawer);

  // Who walks there
  fields("Character", &PathSceneRoot::Character);

  // Dice, steps and fights
  fields("DiceMono", &PathSceneRoot::DiceMono);
  fields("CharacterAnimationParameters", &PathSceneRoot::CharacterAnimationParameters);
  fields("CameraAnimationParameters", &PathSceneRoot::CameraAnimationParameters);
  fields("CombatSettings", &PathSceneRoot::CombatSettings);

  // Camera, light and weather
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

void PathSceneRoot::GeneratePath(const PathSceneSetup& setup) {
  const auto* const sounds = setup.Audio.References.PathAreaAudioDescriptions.TryGet(setup.Area.AudioKey);
  DiceMono->Init(setup.Audio, setup.Navigation, AudioGroupType::PathAreas, sounds ? sounds->DiceAudio.Key : "");
  setup.Navigation.Clear();
  CustomRandom::InitSeed(setup.AreaSeed);
  const CustomizationChunkData* const look = setup.Area.GetCustomizationChunkData(setup.DayCycleType);
  if (look && look->IsRealtimeReflections && setup.Quality) ReflectionSystemMono->Init(*setup.Quality);
}

void PathSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  // The sky that the fog leads into.
  if (auto* const camera = Engine::Camera::Main()) camera->Background = Engine::RenderSettings::Current().FogColor;
  Character->SetWeaponEnabled(true, false);
  ResetCharacter();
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

void PathSceneRoot::PlayAnimation(const ParallelScenarioWrapper& cameraAnimation) const {
  if (CameraHandScenario) CameraHandScenario->Add(cameraAnimation.Create(CameraSystem->HandChangers()));
}

void PathSceneRoot::Dispose() {
  DiceMono->Dispose();
}

void PathSceneRoot::UpdatePathDiceValues(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  PathDrawer->DrawingPathDice(views, user, tileId);
}

void PathSceneRoot::HidePath() const {
  PathDrawer->FadeIn();
}

void PathSceneRoot::HidePathFork(int forkDirection) const {
  PathDrawer->FadeInFork(forkDirection);
}

void PathSceneRoot::HideDiceNumbers(int diceNumberExclude) const {
  PathDrawer->FadeIn(diceNumberExclude);
}

}  // namespace Zendrik::Game
