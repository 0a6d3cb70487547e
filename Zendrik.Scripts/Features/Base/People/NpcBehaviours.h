#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// The people in a base are moved by an animator. The classes in this file say what the animator's states do: it calls
// OnStateMove in every frame of its current state.
namespace Zendrik::Game {

// Returns the rotation of somebody who stands upright and looks in this direction.
Engine::Rotation FacingOnGround(const Vector3& direction);
// Returns by how many degrees somebody has to turn on the spot to look in the direction `to` instead of `from`.
// Clockwise turns, as seen from above, are positive.
float AngleOnGround(const Vector3& from, const Vector3& to);

struct NpcIdleBehaviour : Engine::StateBehaviour {
  Framework::Event<> OnStateEntered;

  void OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) override { OnStateEntered.Raise(); }
};

// Lets a person walk along a path, and then turn to a target.
class NpcMovementBehaviour : public Engine::StateBehaviour {
 public:
  void Init(Engine::Object& npc, Engine::Spline spline, float moveTime, Engine::Object* lookTarget);
  void OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override;

 private:
  void TurnToTarget(Engine::Animator& animator) const;

  Ref<Engine::Object> _npcTransform, _targetDirection;
  Engine::Spline _spline;
  float _moveTime = 0;     // how many seconds the whole walk takes
  float _currentTime = 0;  // how many seconds are left
};

// Turns a person on the spot. The turn takes as long as the clip of the animator's state.
class NpcRotateBehaviour : public Engine::StateBehaviour {
 public:
  void Init(Engine::Object& npc, float angle);
  void OnStateMove(Engine::Animator&, const Engine::AnimatorStateInfo& state, int) override;

 private:
  Ref<Engine::Object> _npcTransform;
  float _fullRotateAngle = 0, _turned = 0;
};

// From time to time lets a working person do something else for some seconds, such as dancing. The animator's number
// "RandomIndex" says what the person does: 0, 2 and 4 all mean the usual work, while 1, 3 and 5 are other actions.
class NpcRandomCompleteAction : public Engine::StateBehaviour {
 public:
  float TimeAction = 1;  // at least this many seconds of work come before something else
  int NumberOfCompleteActionAnimations = 2;
  float AnimationDuration = 5;  // how many seconds the other action takes

  void ResetIdle();
  void OnStateEnter(Engine::Animator&, const Engine::AnimatorStateInfo&, int) override;
  void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) override;

  using Self = NpcRandomCompleteAction;
  static constexpr Members<&Self::TimeAction, &Self::NumberOfCompleteActionAnimations, &Self::AnimationDuration>
      DeclareFields;

 private:
  void BeginRandomAction(Engine::Animator& animator);

  float _seconds = 0;  // since the person began to work, or to do something else
  int _action = 0;     // the "RandomIndex" of what the person does now; 0 is the usual work
  int _loop = 0;       // how often the state's clip has been repeated
};

}  // namespace Zendrik::Game
