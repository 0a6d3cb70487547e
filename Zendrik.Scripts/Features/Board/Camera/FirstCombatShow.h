#pragma once

#include <optional>
#include <vector>

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

namespace DataBinding {
class TweenAnimation;
}
namespace Engine {
class Animation;
class ParticleSystem;
}  // namespace Engine

namespace Zendrik::Game {

class CameraMonoSystem;
class EnvironmentMonoSystem;
class ICharacterObject;

// Introduces a boss, or an enemy that looks new to the player: the camera flies to the enemy and back, the light
// changes, and time slows down.
//
// Each curve must end with the usual value, because only time is reset afterwards. In the curves, time is in seconds,
// except in CurveFog, where it goes from 0 to 1.
class FirstShowingCombatScenario : public Engine::Component {
 public:
  Ref<CameraMonoSystem> CameraSystem;
  Ref<Engine::Object> FocusCamera;  // the part of the camera system that moves to the enemy
  Vector3 Offset;                   // from the enemy to where FocusCamera goes
  Vector3 CameraOffset;             // where CameraSystem's CameraPoint goes, relative to its parent
  Ref<Engine::Animation> AnimationCamera;
  Ref<EnvironmentMonoSystem> EnvironmentSystem;
  Ref<Engine::ParticleSystem> Vfx;  // an effect that follows the enemy

  float PauseBeforeStarting = 0.22f;
  float ImpactTime = 0;  // when the camera reaches the enemy, in seconds after the start
  Curve CurveMoveToTarget, CurveCameraMove, CurveFOV;
  Curve CurveTimeSlowMotion;  // runs in real time, which doesn't slow down

  Curve CurveLightIntensity;
  Color LightColor;
  Curve CurveColor;  // at 0 the sun has LightColor, at 1 its own colour
  LightingData ZombieIntroLightingData;
  float TotalTimeFogAnimation = 0.6f;
  Curve CurveFog;

  // Starts to introduce the enemy. `tweens` are the animations of the combat screen that are played meanwhile.
  void PlayMove(ICharacterObject& zombie, const std::vector<Ref<DataBinding::TweenAnimation>>& tweens);
  float TotalTimeMoveToTarget() const;

  void OnCreated() override;
  void OnDisabled() override { Abort(); }
  void Update() override;
  static void DeclareFields(Framework::Fields<FirstShowingCombatScenario> fields);

 private:
  Framework::Awaiter<> Begin();
  void Abort();
  void EndFlight();
  void ShowAt(float time);
  void MoveCamera(float time) const;
  void ChangeSunlight(float time) const;
  void PlaceEffect() const;
  void AdvanceFlight();
  void AdvanceSlowMotion();
  void EndSlowMotion();

  Vector3 _focusStart, _cameraStart, _focusAtEnemy;
  Ref<ICharacterObject> _targetZombie;
  Engine::Routine _beginning;
  std::optional<float> _currentTime, _currentTimeSlowMotion;  // seconds since the start; empty when it is over
  LightingData _sceneLighting;                                // the light before the enemy was introduced
};

}  // namespace Zendrik::Game
