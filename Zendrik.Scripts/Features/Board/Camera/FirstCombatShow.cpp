#include "Zendrik.Scripts/Features/Board/Camera/FirstCombatShow.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

namespace Zendrik::Game {

const Engine::Register<FirstShowingCombatScenario> classes;

// The JSON files can set these members, under the same names.
void FirstShowingCombatScenario::DeclareFields(Framework::Fields<FirstShowingCombatScenario> fields) {
  using Self = FirstShowingCombatScenario;
  Members<&Self::CameraSystem, &Self::FocusCamera, &Self::Offset, &Self::CameraOffset, &Self::AnimationCamera,
          &Self::EnvironmentSystem, &Self::Vfx, &Self::PauseBeforeStarting, &Self::ImpactTime, &Self::CurveMoveToTarget,
          &Self::CurveCameraMove, &Self::CurveFOV, &Self::CurveTimeSlowMotion, &Self::CurveLightIntensity,
          &Self::LightColor, &Self::CurveColor, &Self::ZombieIntroLightingData, &Self::TotalTimeFogAnimation,
          &Self::CurveFog>()(fields);
}

void FirstShowingCombatScenario::OnCreated() {
  _focusStart = FocusCamera->Local().Position;
  _cameraStart = CameraSystem->CameraPoint->Local().Position;
}

// Returns how many seconds the camera takes to fly to the enemy and back.
float FirstShowingCombatScenario::TotalTimeMoveToTarget() const {
  return EndTimeOf(CurveMoveToTarget);
}

// Lets the camera fly to the enemy. `tweens` are animations of the fight's screen, such as the enemy's name, and are
// played at the same time.
void FirstShowingCombatScenario::PlayMove(ICharacterObject& zombie,
                                          const std::vector<Ref<DataBinding::TweenAnimation>>& tweens) {
  Abort();  // another enemy may still be being introduced
  _targetZombie = zombie;

  // The enemy may be walking, so the camera flies to where the enemy will be when the camera arrives. FocusCamera
  // carries the camera there, and needs a position relative to its parent.
  const auto* const enemy = dynamic_cast<const EnemyCommonMono*>(&zombie);
  const Vector3 meetingPoint = enemy ? enemy->PredictPositionAtTime(ImpactTime) : zombie.GetPosition();
  _focusAtEnemy = FocusCamera->Parent()->ToWorld().Inverse().Point(meetingPoint + Offset);

  _beginning = StartRoutine(Begin());
  for (const auto& tween : tweens) {
    tween->StopAndReset();
    tween->Play();
  }
}

// Starts everything that introduces the enemy.
Framework::Awaiter<> FirstShowingCombatScenario::Begin() {
  co_await Engine::Seconds(PauseBeforeStarting);
  Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) co_return;

  // Remember the present light, to which the scene returns at the end.
  const Engine::Light& sun = *EnvironmentSystem->GraphicsContainerMono->MainLight;
  _sceneLighting = SceneLightingSystem::CurrentLighting(*camera);
  _sceneLighting.DirectionalColor = sun.Color;
  _sceneLighting.DirectionalIntensity = sun.Intensity;

  // From now on, Update moves the camera and slows down time.
  _currentTime = _currentTimeSlowMotion = 0;

  if (AnimationCamera) AnimationCamera->Play();  // tilts or shakes the camera during its flight
  Vfx->Play();

  EnvironmentSystem->Play(_sceneLighting, ZombieIntroLightingData, TotalTimeFogAnimation, CurveFog, camera);
}

// The game must not stay slow, dark or zoomed in.
void FirstShowingCombatScenario::Abort() {
  _beginning.Stop();  // Begin may still be in its pause
  if (_currentTimeSlowMotion) EndSlowMotion();
  if (_currentTime) EndFlight();
}

// Ends the camera's flight to the enemy early. Camera and light are again as they were before.
void FirstShowingCombatScenario::EndFlight() {
  _currentTime.reset();
  if (!CameraSystem || !EnvironmentSystem) return;  // the scene is being closed
  ShowAt(TotalTimeMoveToTarget());                  // jumps to the end, when the camera has flown back

  // The fog may still be changing. Stop this, and give the scene its own fog again. The sun (`light`) is left out,
  // because ShowAt has already reset it, and so are the colours of the picture (`volume`), which haven't changed.
  EnvironmentSystem->StopAllRoutines();
  SceneLightingSystem::ApplyLightingToScene(_sceneLighting, Engine::Camera::Main(), /*light=*/nullptr,
                                            /*volume=*/nullptr);
}

void FirstShowingCombatScenario::Update() {
  // The camera's flight and the slow motion have clocks of their own. A clock is empty when its part is over.
  if (_currentTime) AdvanceFlight();
  if (_currentTimeSlowMotion) AdvanceSlowMotion();
}

void FirstShowingCombatScenario::AdvanceFlight() {
  const float endTime = TotalTimeMoveToTarget();
  *_currentTime = std::min(*_currentTime + Engine::Time::Delta(), endTime);
  ShowAt(*_currentTime);
  if (*_currentTime >= endTime) _currentTime.reset();
}

// Shows how the introduction looks this many seconds after its start.
void FirstShowingCombatScenario::ShowAt(float time) {
  MoveCamera(time);
  ChangeSunlight(time);
  if (_targetZombie) PlaceEffect();  // otherwise, the enemy has been destroyed meanwhile
}

// FocusCamera is the part of the camera system that flies to the enemy. The camera itself is at CameraPoint, which also
// moves relative to this part.
void FirstShowingCombatScenario::MoveCamera(float time) const {
  FocusCamera->SetLocalPosition(Vector3Lerp(_focusStart, _focusAtEnemy).Evaluate(CurveMoveToTarget.At(time)));
  CameraSystem->CameraPoint->SetLocalPosition(
      Vector3Lerp(_cameraStart, CameraOffset).Evaluate(CurveCameraMove.At(time)));
  CameraSystem->UpdateMoved();
  if (Engine::Camera* const camera = Engine::Camera::Main()) camera->FieldOfView = CurveFOV.At(time);
}

void FirstShowingCombatScenario::ChangeSunlight(float time) const {
  Engine::Light& sun = *EnvironmentSystem->GraphicsContainerMono->MainLight;
  sun.Intensity = CurveLightIntensity.At(time) * _sceneLighting.DirectionalIntensity;
  const float ownColorShare = std::clamp(CurveColor.At(time), 0.0f, 1.0f);
  sun.Color = DataBinding::Mix(LightColor, _sceneLighting.DirectionalColor, ownColorShare);
}

// Places the effect one unit behind the enemy, as the camera sees it.
void FirstShowingCombatScenario::PlaceEffect() const {
  const Engine::Object& zombie = _targetZombie->LandingObjectTransform();
  Vfx->Owner().SetPosition(zombie.Position() + CameraSystem->CameraRotation() * Vector3{0, 0, 1});
  Vfx->Owner().SetRotation(zombie.Rotation());
}

void FirstShowingCombatScenario::AdvanceSlowMotion() {
  // Count in real time, because the game's own time is the one that is being slowed down.
  *_currentTimeSlowMotion += Engine::Time::UnscaledDelta();
  const bool hasEnded = *_currentTimeSlowMotion >= EndTimeOf(CurveTimeSlowMotion);
  if (hasEnded) {
    EndSlowMotion();
  } else {
    Engine::Time::SetScale(std::max(CurveTimeSlowMotion.At(*_currentTimeSlowMotion), 0.0f));
  }
}

void FirstShowingCombatScenario::EndSlowMotion() {
  _currentTimeSlowMotion.reset();
  Engine::Time::SetScale(1);
}

}  // namespace Zendrik::Game
