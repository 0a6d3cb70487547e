#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"

#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {

const Engine::Register<NpcIdleBehaviour, NpcMovementBehaviour, NpcRotateBehaviour, NpcRandomCompleteAction> classes;

// Returns the rotation of somebody who stands upright and looks in this direction.
Engine::Rotation FacingOnGround(const Vector3& direction) {
  const Vector3 level{direction.X, 0, direction.Z};
  const bool hasDirection = Engine::Length(level) > 1e-5f;  // false if the direction is straight up or zero
  return hasDirection ? Engine::Rotation::Looking(level) : Engine::Rotation();
}

// Returns by how many degrees somebody has to turn clockwise to look in the direction `to` instead of `from`.
float AngleOnGround(const Vector3& from, const Vector3& to) {
  const float cross = from.Z * to.X - from.X * to.Z;
  const float dot = from.X * to.X + from.Z * to.Z;
  return std::atan2(cross, dot) * 180 / std::numbers::pi_v<float>;
}

// Prepares a walk along this path, which takes moveTime seconds. The person then turns to the target, if there is one.
void NpcMovementBehaviour::Init(Engine::Object& npc, Engine::Spline spline, float moveTime, Engine::Object* target) {
  _npcTransform = npc;
  _spline = std::move(spline);
  _moveTime = moveTime;
  _currentTime = moveTime;  // counts down to 0
  _targetDirection = target;
}

// Moves the person a bit further on their path. This is called in every frame.
void NpcMovementBehaviour::OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) {
  const bool hasArrived = _currentTime < 0;
  if (!_npcTransform || hasArrived) return;

  _currentTime -= Engine::Time::Delta();
  const float share = _currentTime > 0 ? 1 - _currentTime / _moveTime : 1;
  _npcTransform->SetPosition(_spline.Position(share));
  _npcTransform->SetRotation(FacingOnGround(_spline.Tangent(share)));
  if (_currentTime >= 0) return;

  animator.SetBool("IsMove", false);
  if (_targetDirection) TurnToTarget(animator);
}

// Called at the end of the path: lets the person turn to the target, unless they look there already.
void NpcMovementBehaviour::TurnToTarget(Engine::Animator& animator) const {
  const float angle = AngleOnGround(_spline.Tangent(1), _targetDirection->Position() - _npcTransform->Position());
  const bool isNearlyRight = std::abs(angle) <= 5;
  if (isNearlyRight) return;

  // The animator goes on to a state in which NpcRotateBehaviour turns the person.
  for (auto* const turn : animator.Behaviours<NpcRotateBehaviour>()) turn->Init(*_npcTransform, angle);
  animator.SetTrigger("Rotate");
  animator.SetFloat("ClockwiseRotateAngle", angle);
}

void NpcRotateBehaviour::Init(Engine::Object& npc, float angle) {
  _npcTransform = npc;
  _fullRotateAngle = angle;
  _turned = 0;
}

// Turns the person a bit further. The whole turn takes as long as the state's clip.
void NpcRotateBehaviour::OnStateMove(Engine::Animator&, const Engine::AnimatorStateInfo& state, int) {
  if (!_npcTransform) return;
  const float turnedBefore = _turned;
  _turned = _fullRotateAngle * std::min(state.NormalizedTime, 1.0f);
  _npcTransform->SetRotation(_npcTransform->Rotation() * Engine::Rotation::FromEuler({0, _turned - turnedBefore, 0}));
}

// Lets the person go back to their usual work.
void NpcRandomCompleteAction::ResetIdle() {
  _seconds = 0;
  _action = 0;
}

void NpcRandomCompleteAction::OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) {
  ResetIdle();
  _loop = 0;
}

// From time to time lets a working person do something else for a while. This is called in every frame.
void NpcRandomCompleteAction::OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) {
  const int loop = static_cast<int>(state.NormalizedTime);  // how often the clip has been repeated
  const bool loopBegins = loop != _loop;
  _loop = loop;
  _seconds += Engine::Time::Delta();

  const bool isWorking = _action == 0;
  if (isWorking && _seconds > TimeAction && loopBegins) {
    // In "RandomIndex", 0, 2, 4 and so on are the usual work, and the odd number after each is something else.
    const int drawn = Engine::Random::Range(1, NumberOfCompleteActionAnimations + 1);
    _action = 2 * drawn - 1;
    animator.SetInteger("RandomIndex", _action - 1);
    _seconds = 0;
  } else if (!isWorking && _seconds >= AnimationDuration) {
    ResetIdle();
  }

  // Blend slowly to what the person does now.
  constexpr float dampingSeconds = 0.4f;
  animator.SetFloat("RandomIndex", static_cast<float>(_action), dampingSeconds, Engine::Time::Delta());
}

}  // namespace Zendrik::Game
