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

float FirstShowingCombatScenario::TotalTimeMoveToTarget() const {
  return EndTimeOf(CurveMoveToTarget);
}

void FirstShowingCombatScenario::PlayMove(ICharacterObject& zombie,
                                          const std::vector<Ref<DataBinding::TweenAnimation>>& tweens) {
  Abort();
  _targetZombie = zombie;
  const auto* const enemy = dynamic_cast<const EnemyCommonMono*>(&zombie);
  const Vector3 met = enemy ? enemy->PredictPositionAtTime(ImpactTime) : zombie.GetPosition();
  _impact = FocusCamera->Parent()->ToWorld().Inverse().Point(met + Offset);
  _beginning = StartRoutine(Begin());
  for (const auto& tween : tweens) {
    tween->StopAndReset();
    tween->Play();
  }
}

Framework::Awaiter<> FirstShowingCombatScenario::Begin() {
  co_await Engine::Seconds(PauseBeforeStarting);
  Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) co_return;
  const Engine::Light& sun = *EnvironmentSystem->GraphicsContainerMono->MainLight;
  _sceneLighting = SceneLightingSystem::CurrentLighting(*camera);
  _sceneLighting.DirectionalColor = sun.Color;
  _sceneLighting.DirectionalIntensity = sun.Intensity;
  _currentTime = _currentTimeSlowMotion = 0;

  if (AnimationCamera) AnimationCamera->Play();
  Vfx->Play();
  EnvironmentSystem->Play(_sceneLighting, ZombieIntroLightingData, TotalTimeFogAnimation, CurveFog, camera);
}

// A show that is cut short must not leave the game slow, dark or zoomed in.
void FirstShowingCombatScenario::Abort() {
  _beginning.Stop();
  if (std::exchange(_currentTimeSlowMotion, std::nullopt)) Engine::Time::SetScale(1);
  if (!std::exchange(_currentTime, std::nullopt) || !CameraSystem || !EnvironmentSystem) return;
  ShowAt(TotalTimeMoveToTarget());
  EnvironmentSystem->StopAllRoutines();
  SceneLightingSystem::ApplyLightingToScene(_sceneLighting, Engine::Camera::Main(), nullptr, nullptr);
}

void FirstShowingCombatScenario::Update() {
  if (_currentTime) {
    *_currentTime = std::min(*_currentTime + Engine::Time::Delta(), TotalTimeMoveToTarget());
    ShowAt(*_currentTime);
    if (*_currentTime >= TotalTimeMoveToTarget()) _currentTime.reset();
  }
  if (_currentTimeSlowMotion) AdvanceSlowMotion();
}

void FirstShowingCombatScenario::ShowAt(float time) {
  FocusCamera->SetLocalPosition(Vector3Lerp(_focusStart, _impact).Evaluate(CurveMoveToTarget.At(time)));
  CameraSystem->CameraPoint->SetLocalPosition(
      Vector3Lerp(_cameraStart, CameraOffset).Evaluate(CurveCameraMove.At(time)));
  CameraSystem->UpdateMoved();
  if (Engine::Camera* const camera = Engine::Camera::Main()) camera->FieldOfView = CurveFOV.At(time);

  Engine::Light& sun = *EnvironmentSystem->GraphicsContainerMono->MainLight;
  sun.Intensity = CurveLightIntensity.At(time) * _sceneLighting.DirectionalIntensity;
  sun.Color =
      DataBinding::Mix(LightColor, _sceneLighting.DirectionalColor, std::clamp(CurveColor.At(time), 0.0f, 1.0f));

  if (!_targetZombie) return;
  const Engine::Object& zombie = _targetZombie->LandingObjectTransform();
  Vfx->Owner().SetPosition(zombie.Position() + CameraSystem->CameraRotation() * Vector3{0, 0, 1});
  Vfx->Owner().SetRotation(zombie.Rotation());
}

// To its own end, also where the camera is back before it.
void FirstShowingCombatScenario::AdvanceSlowMotion() {
  *_currentTimeSlowMotion += Engine::Time::UnscaledDelta();
  if (*_currentTimeSlowMotion >= EndTimeOf(CurveTimeSlowMotion)) _currentTimeSlowMotion.reset();
  Engine::Time::SetScale(_currentTimeSlowMotion ? std::max(CurveTimeSlowMotion.At(*_currentTimeSlowMotion), 0.0f) : 1);
}

}  // namespace Zendrik::Game
