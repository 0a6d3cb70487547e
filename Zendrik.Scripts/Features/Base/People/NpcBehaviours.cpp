#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"

#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {

const Engine::Register<NpcIdleBehaviour, NpcMovementBehaviour, NpcRotateBehaviour, NpcRandomCompleteAction> classes;

Engine::Rotation FacingOnGround(const Vector3& direction) {
  const Vector3 level{direction.X, 0, direction.Z};
  const bool hasDirection = Engine::Length(level) > 1e-5f;  // false if the direction is straight up or zero
  return hasDirection ? Engine::Rotation::Looking(level) : Engine::Rotation();
}

// From {0, 0, 1} to {1, 0, 0}, the angle is 90, and -90 back.
float AngleOnGround(const Vector3& from, const Vector3& to) {
  // atan2 finds an angle from its sine and cosine. Here, it gets both multiplied by the same number, which doesn't
  // matter.
  const float cross = from.Z * to.X - from.X * to.Z;
  const float dot = from.X * to.X + from.Z * to.Z;
  return std::atan2(cross, dot) * 180 / std::numbers::pi_v<float>;
}

// The walk begins when the animator enters the state that this behaviour belongs to.
void NpcMovementBehaviour::Init(Engine::Object& npc, Engine::Spline spline, float moveTime,
                                Engine::Object* lookTarget) {
  _npcTransform = npc;
  _spline = std::move(spline);
  _moveTime = moveTime;
  _currentTime = moveTime;  // counts down to 0
  _targetDirection = lookTarget;
}

void NpcMovementBehaviour::OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) {
  const bool hadArrivedBefore = _currentTime < 0;  // _currentTime counts the seconds that are left
  if (!_npcTransform || hadArrivedBefore) return;

  _currentTime -= Engine::Time::Delta();
  const float share = _currentTime > 0 ? 1 - _currentTime / _moveTime : 1;
  _npcTransform->SetPosition(_spline.Position(share));
  _npcTransform->SetRotation(FacingOnGround(_spline.Tangent(share)));

  const bool isStillWalking = _currentTime >= 0;
  if (isStillWalking) return;
  animator.SetBool("IsMove", false);  // ends the clip of the walk
  if (_targetDirection) TurnToTarget(animator);
}

void NpcMovementBehaviour::TurnToTarget(Engine::Animator& animator) const {
  const float angle = AngleOnGround(_spline.Tangent(1), _targetDirection->Position() - _npcTransform->Position());
  constexpr float unnoticedDegrees = 5;
  const bool looksThereAlready = std::abs(angle) <= unnoticedDegrees;
  if (looksThereAlready) return;

  // The trigger "Rotate" leads the animator to a state in which NpcRotateBehaviour turns the person by this angle.
  for (auto* const turn : animator.Behaviours<NpcRotateBehaviour>()) turn->Init(*_npcTransform, angle);
  animator.SetTrigger("Rotate");
  animator.SetFloat("ClockwiseRotateAngle", angle);
}

// The turn begins when the animator enters the state that this behaviour belongs to.
void NpcRotateBehaviour::Init(Engine::Object& npc, float angle) {
  _npcTransform = npc;
  _fullRotateAngle = angle;
  _turned = 0;
}

// The whole turn takes as long as the clip of the animator's state.
void NpcRotateBehaviour::OnStateMove(Engine::Animator&, const Engine::AnimatorStateInfo& state, int) {
  if (!_npcTransform) return;
  const float turnedBefore = _turned;
  _turned = _fullRotateAngle * std::min(state.NormalizedTime, 1.0f);
  _npcTransform->SetRotation(_npcTransform->Rotation() * Engine::Rotation::FromEuler({0, _turned - turnedBefore, 0}));
}

void NpcRandomCompleteAction::ResetIdle() {
  _seconds = 0;
  _action = 0;  // the usual work
}

void NpcRandomCompleteAction::OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) {
  ResetIdle();
  _loop = 0;
}

// From time to time, a working person does something else for a while, such as dancing.
void NpcRandomCompleteAction::OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) {
  const int loop = static_cast<int>(state.NormalizedTime);  // how often the clip has been repeated
  const bool loopBegins = loop != _loop;
  _loop = loop;
  _seconds += Engine::Time::Delta();

  const bool isWorking = _action == 0;
  if (isWorking && _seconds > TimeAction && loopBegins) {
    BeginRandomAction(animator);
  } else if (!isWorking && _seconds >= AnimationDuration) {
    ResetIdle();  // the person goes back to work
  }

  // The animator's number "RandomIndex" says what the person does. Let it rise or fall slowly to the number of their
  // action, so that they change smoothly.
  constexpr float dampingSeconds = 0.4f;
  animator.SetFloat("RandomIndex", static_cast<float>(_action), dampingSeconds, Engine::Time::Delta());
}

// Each action has an odd number, and the even number below it means work. The animator first gets this even number.
// From there, OnStateUpdate lets it rise slowly, so that the person changes smoothly.
void NpcRandomCompleteAction::BeginRandomAction(Engine::Animator& animator) {
  const int drawn = Engine::Random::Range(1, NumberOfCompleteActionAnimations + 1);
  _action = 2 * drawn - 1;  // 1, 3, 5 and so on
  animator.SetInteger("RandomIndex", _action - 1);
  _seconds = 0;
}

}  // namespace Zendrik::Game
