#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"

#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {

const Engine::Register<NpcIdleBehaviour, NpcMovementBehaviour, NpcRotateBehaviour, NpcRandomCompleteAction> classes;

Engine::Rotation FacingOnGround(const Vector3& direction) {
  const Vector3 level{direction.X, 0, direction.Z};
  return Engine::Length(level) > 1e-5f ? Engine::Rotation::Looking(level) : Engine::Rotation();
}

float AngleOnGround(const Vector3& from, const Vector3& to) {
  return std::atan2(from.Z * to.X - from.X * to.Z, from.X * to.X + from.Z * to.Z) * 180 / std::numbers::pi_v<float>;
}

void NpcMovementBehaviour::Init(Engine::Object& npc, Engine::Spline spline, float moveTime, Engine::Object* target) {
  _npcTransform = npc;
  _spline = std::move(spline);
  _currentTime = _moveTime = moveTime;
  _targetDirection = target;
}

void NpcMovementBehaviour::OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) {
  if (!_npcTransform || _currentTime < 0) return;
  _currentTime -= Engine::Time::Delta();
  const float share = _currentTime > 0 ? 1 - _currentTime / _moveTime : 1;
  _npcTransform->SetPosition(_spline.Position(share));
  _npcTransform->SetRotation(FacingOnGround(_spline.Tangent(share)));
  if (_currentTime >= 0) return;

  animator.SetBool("IsMove", false);
  if (!_targetDirection) return;
  const float angle = AngleOnGround(_spline.Tangent(1), _targetDirection->Position() - _npcTransform->Position());
  if (std::abs(angle) <= 5) return;
  for (auto* const turn : animator.Behaviours<NpcRotateBehaviour>()) turn->Init(*_npcTransform, angle);
  animator.SetTrigger("Rotate");
  animator.SetFloat("ClockwiseRotateAngle", angle);
}

void NpcRotateBehaviour::Init(Engine::Object& npc, float angle) {
  _npcTransform = npc;
  _fullRotateAngle = angle;
  _turned = 0;
}

void NpcRotateBehaviour::OnStateMove(Engine::Animator&, const Engine::AnimatorStateInfo& state, int) {
  if (!_npcTransform) return;
  const float before = std::exchange(_turned, _fullRotateAngle * std::min(state.NormalizedTime, 1.0f));
  _npcTransform->SetRotation(_npcTransform->Rotation() * Engine::Rotation::FromEuler({0, _turned - before, 0}));
}

void NpcRandomCompleteAction::ResetIdle() {
  _seconds = 0;
  _action = 0;
}

void NpcRandomCompleteAction::OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) {
  ResetIdle();
  _loop = 0;
}

void NpcRandomCompleteAction::OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) {
  const int loop = static_cast<int>(state.NormalizedTime);
  const bool loopBegins = std::exchange(_loop, loop) != loop;
  _seconds += Engine::Time::Delta();
  if (_action == 0 && _seconds > TimeAction && loopBegins) {
    _action = 2 * Engine::Random::Range(1, NumberOfCompleteActionAnimations + 1) - 1;
    animator.SetInteger("RandomIndex", _action - 1);
    _seconds = 0;
  } else if (_action != 0 && _seconds >= AnimationDuration) {
    ResetIdle();
  }
  animator.SetFloat("RandomIndex", static_cast<float>(_action), 0.4f, Engine::Time::Delta());
}

}  // namespace Zendrik::Game
