#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// What the states of a person's animator do.
namespace Zendrik::Game {

// Turned on the spot to look that way; along Z where the way is straight up or none.
Engine::Rotation FacingOnGround(const Vector3& direction);
// In degrees about the upright, clockwise as seen from above.
float AngleOnGround(const Vector3& from, const Vector3& to);

struct NpcIdleBehaviour : Engine::StateBehaviour {
  Framework::Event<> OnStateEntered;

  void OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) override { OnStateEntered.Raise(); }
};

// Walks the spline and clears "IsMove". One who then looks past the target gets the trigger "Rotate".
class NpcMovementBehaviour : public Engine::StateBehaviour {
 public:
  void Init(Engine::Object& npc, Engine::Spline spline, float moveTime, Engine::Object* target);
  void OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override;

 private:
  Ref<Engine::Object> _npcTransform, _targetDirection;
  Engine::Spline _spline;
  float _moveTime = 0, _currentTime = 0;
};

// Spreads the turn over its state.
class NpcRotateBehaviour : public Engine::StateBehaviour {
 public:
  void Init(Engine::Object& npc, float angle);
  void OnStateMove(Engine::Animator&, const Engine::AnimatorStateInfo& state, int) override;

 private:
  Ref<Engine::Object> _npcTransform;
  float _fullRotateAngle = 0, _turned = 0;
};

// Now and then, as its loop begins, blends "RandomIndex" from an even number, which is the plain clip, to the odd one
// after it.
class NpcRandomCompleteAction : public Engine::StateBehaviour {
 public:
  float TimeAction = 1;  // between two, at least
  int NumberOfCompleteActionAnimations = 2;
  float AnimationDuration = 5;

  void ResetIdle();
  void OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) override;
  void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) override;

  using Self = NpcRandomCompleteAction;
  static constexpr Members<&Self::TimeAction, &Self::NumberOfCompleteActionAnimations, &Self::AnimationDuration>
      DeclareFields;

 private:
  float _seconds = 0;  // of the action, or without one
  int _action = 0, _loop = 0;
};

}  // namespace Zendrik::Game
