#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// Components that move or shake the camera, as JSON files describe. Animation clips can call the functions that are
// listed in DeclareMethods.
namespace Engine {
class Animation;
class Camera;
}  // namespace Engine

namespace Zendrik::Game {

class CameraMonoSystem;
class CameraObject;

inline float EndTimeOf(const Engine::Curve& curve) {
  return curve.Keys.empty() ? 0 : curve.Keys.back().Time;
}

// A clip that moves the camera.
struct AnimationScenario {
  std::string ClipName;
  Engine::Curve CurveFOV;  // the field of view in degrees after how many seconds; it may last longer than the clip

  static constexpr Framework::Members<&AnimationScenario::ClipName, &AnimationScenario::CurveFOV> DeclareFields;
};

// The flight of the camera when the player leaves the board for a raid, or to meet another survivor.
class CameraScenariosMono : public Engine::Component {
 public:
  enum class ScenarioType { Raid, Pvp };

  Engine::Ref<Engine::Animation> RootAnimation;
  std::vector<AnimationScenario> AnimationScenarios;  // in the order of ScenarioType

  void Play(ScenarioType type);
  // Puts the camera back, but leaves the field of view as it is.
  void Stop();
  bool AnimationIsPlaying() const;

  void Update() override;
  static void DeclareFields(Framework::Fields<CameraScenariosMono> fields);

 private:
  const AnimationScenario* _scenario = nullptr;
  float _currentTime = 0;
};

// This component is needed while an animation clip moves the objects of the camera system. At all other times, the
// system itself tells the camera when it has to move, by the event CameraPointUpdated.
class CameraTransitionScenario : public Engine::Component {
 public:
  void Play(CameraObject& camera, CameraMonoSystem& system);
  void Stop() { _cameraSystem = nullptr; }

  void LateUpdate() override;

 private:
  Engine::Ref<CameraObject> _camera;
  Engine::Ref<CameraMonoSystem> _cameraSystem;
};

struct AnimationMove {
  float TimeForward = 1, TimeBackward = 1;  // how many seconds it takes there, and back
  // These curves give the position relative to the parent, and the angles in degrees. Their time goes from 0 at the
  // start of the movement to 1 at its end.
  VectorAnimationCurve Position, Rotation;

  using Self = AnimationMove;
  static constexpr Framework::Members<&Self::TimeForward, &Self::TimeBackward, &Self::Position, &Self::Rotation>
      DeclareFields;
};

// Play moves an object along curves, and ReturnPlay moves it back again.
class CameraMovementEventMono : public Engine::Component {
 public:
  Game::AnimationMove AnimationMove;
  Engine::Ref<Engine::Object> AnimationRoot;

  void Play();
  void ReturnPlay();

  void OnDisabled() override { PutBack(); }

  using Self = CameraMovementEventMono;
  static constexpr Framework::Members<&Self::AnimationMove, &Self::AnimationRoot> DeclareFields;
  static void DeclareMethods(Engine::Methods<CameraMovementEventMono> methods);

 private:
  Framework::Awaiter<> Run(bool isBack);
  void PutBack();

  Engine::Routine _run;
  std::optional<Engine::Placement> _previous;  // where the object was before; empty after it has been put back
};

// Shakes its own object up and down for a moment.
class CameraShakeEventMono : public Engine::Component {
 public:
  void ShakeCamera();

  void OnDisabled() override { PutBack(); }
  static void DeclareMethods(Engine::Methods<CameraShakeEventMono> methods);

 private:
  Framework::Awaiter<> Shake(float magnitude, float wayLength);
  void PutBack();

  Engine::Routine _shake;
  std::optional<Engine::Vector3> _rest;  // where the object was before; empty unless it shakes
};

// Shakes an object forwards and backwards along the Z axis of its parent.
class CameraShakeSystem : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> CameraRoot;
  Engine::Curve CameraShakeRule;  // how far the object is moved after how many seconds

  void StartShake() { _currentTime = 0; }

  void Update() override;
  static constexpr Framework::Members<&CameraShakeSystem::CameraRoot, &CameraShakeSystem::CameraShakeRule>
      DeclareFields;
  static void DeclareMethods(Engine::Methods<CameraShakeSystem> methods);

 private:
  std::optional<float> _currentTime;  // the seconds since the start; empty unless it shakes
  float _offset = 0;                  // by how much the object is moved at the moment
};

}  // namespace Zendrik::Game
