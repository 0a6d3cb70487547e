#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// Authored moves of a camera's rig. Those with methods for content are started by the events of clips.
namespace Engine {
class Animation;
class Camera;
}  // namespace Engine

namespace Zendrik::Game {

class CameraMonoSystem;
class CameraObject;

// How long a curve over seconds lasts.
inline float EndTimeOf(const Engine::Curve& curve) {
  return curve.Keys.empty() ? 0 : curve.Keys.back().Time;
}

struct AnimationScenario {
  std::string ClipName;
  Engine::Curve CurveFOV;  // over seconds; it runs for its own length, whatever the clip's

  static constexpr Framework::Members<&AnimationScenario::ClipName, &AnimationScenario::CurveFOV> DeclareFields;
};

// The flight with which the camera leaves the board for a raid or a duel.
class CameraScenariosMono : public Engine::Component {
 public:
  enum class ScenarioType { Raid, Pvp };

  Engine::Ref<Engine::Animation> RootAnimation;
  std::vector<AnimationScenario> AnimationScenarios;  // by type

  void Play(ScenarioType type);
  // Rewinds the clip; the field of view stays as it is.
  void Stop();
  bool AnimationIsPlaying() const;

  void Update() override;
  static void DeclareFields(Framework::Fields<CameraScenariosMono> fields);

 private:
  const AnimationScenario* _scenario = nullptr;
  float _currentTime = 0;
};

// Keeps the camera at a system's point while a clip moves the rig, which tells nobody.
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
  float TimeForward = 1, TimeBackward = 1;
  VectorAnimationCurve Position, Rotation;  // local, from 0 to 1; the angles in degrees

  using Self = AnimationMove;
  static constexpr Framework::Members<&Self::TimeForward, &Self::TimeBackward, &Self::Position, &Self::Rotation>
      DeclareFields;
};

// Moves an object along curves, and later back along them to where it was; at once when it is switched off meanwhile.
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
  std::optional<Engine::Placement> _previous;
};

// Bumps its own object up and down for a moment.
class CameraShakeEventMono : public Engine::Component {
 public:
  void ShakeCamera();

  void OnDisabled() override { PutBack(); }
  static void DeclareMethods(Engine::Methods<CameraShakeEventMono> methods);

 private:
  Framework::Awaiter<> Shake(float magnitude, float noiseScale);
  void PutBack();

  Engine::Routine _shake;
  std::optional<Engine::Vector3> _rest;  // while it shakes
};

// Pushes an object along its parent's Z by a curve over seconds, and puts it back.
class CameraShakeSystem : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> CameraRoot;
  Engine::Curve CameraShakeRule;

  void StartShake() { _currentTime = 0; }

  void Update() override;
  static constexpr Framework::Members<&CameraShakeSystem::CameraRoot, &CameraShakeSystem::CameraShakeRule>
      DeclareFields;
  static void DeclareMethods(Engine::Methods<CameraShakeSystem> methods);

 private:
  std::optional<float> _currentTime;
  float _offset = 0;
};

}  // namespace Zendrik::Game
