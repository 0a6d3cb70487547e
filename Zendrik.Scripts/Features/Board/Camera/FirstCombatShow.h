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

// Introduces an enemy that the player meets for the first time: the camera swoops to it, the light turns, time slows.
// Nothing is put back afterwards, so every curve ends at rest. They run over seconds, but for the fog's.
class FirstShowingCombatScenario : public Engine::Component {
 public:
  Ref<CameraMonoSystem> CameraSystem;
  Ref<Engine::Object> FocusCamera;  // the joint of the rig that goes to the enemy
  Vector3 Offset;                   // of that joint from the enemy
  Vector3 CameraOffset;             // where the rig's point goes, below its parent
  Ref<Engine::Animation> AnimationCamera;
  Ref<EnvironmentMonoSystem> EnvironmentSystem;
  Ref<Engine::ParticleSystem> Vfx;  // stays just behind the enemy

  float PauseBeforeStarting = 0.22f;
  float ImpactTime = 0;  // when the camera reaches the enemy
  Curve CurveMoveToTarget, CurveCameraMove, CurveFOV;
  Curve CurveTimeSlowMotion;  // over real time

  Curve CurveLightIntensity;
  Color LightColor;
  Curve CurveColor;  // 0 for that colour, 1 for the sun's own
  LightingData ZombieIntroLightingData;
  float TotalTimeFogAnimation = 0.6f;
  Curve CurveFog;

  // The tweens are those of the combat screen. A show that runs begins anew.
  void PlayMove(ICharacterObject& zombie, const std::vector<Ref<DataBinding::TweenAnimation>>& tweens);
  float TotalTimeMoveToTarget() const;

  void OnCreated() override;
  void OnDisabled() override { Abort(); }
  void Update() override;
  static void DeclareFields(Framework::Fields<FirstShowingCombatScenario> fields);

 private:
  Framework::Awaiter<> Begin();
  void Abort();
  void ShowAt(float time);
  void AdvanceSlowMotion();

  Vector3 _focusStart, _cameraStart, _impact;
  Ref<ICharacterObject> _targetZombie;
  Engine::Routine _beginning;
  std::optional<float> _currentTime, _currentTimeSlowMotion;  // while they run
  LightingData _sceneLighting;                                // as it was before
};

}  // namespace Zendrik::Game
