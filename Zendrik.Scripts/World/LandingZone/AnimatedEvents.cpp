#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

void AnimatedEvents::DeclareMethods(Engine::Methods<AnimatedEvents> methods) {
  methods("CompleteProcessing", &AnimatedEvents::CompleteProcessing);
  methods("DisableObject", &AnimatedEvents::DisableObject);
  methods("OpenChest", &AnimatedEvents::OpenChest);
  methods("TriggerSound", &AnimatedEvents::TriggerSound);
}

// Animation clips can call these methods by name.
void CharacterAnimatedEvents::DeclareMethods(Engine::Methods<CharacterAnimatedEvents> methods) {
  using Self = CharacterAnimatedEvents;
  methods("InvokeEndEventState", &Self::InvokeEndEventState);
  methods("InvokeExitEventState", &Self::InvokeExitEventState);
  methods("InvokeStepEvent", &Self::InvokeStepEvent);
  methods("DisableAim", &Self::DisableAim);
  methods("ActiveWeaponVisibility", &Self::ActiveWeaponVisibility);
  methods("DisableWeaponVisibility", &Self::DisableWeaponVisibility);
  methods("EndStompAnimation", &Self::EndStompAnimation);
}

// Moves.set.json names this class beside some moves of the character, such as "Wave".
struct EndEventStateMachine : Engine::StateBehaviour {
  void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    if (auto* events = animator.Owner().Find<CharacterAnimatedEvents>()) events->InvokeEndEventState();
  }
};

// Moves.set.json names this class beside some moves of the character, such as "Wave".
struct ExitEventStateMachine : Engine::StateBehaviour {
  void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    if (auto* events = animator.Owner().Find<CharacterAnimatedEvents>()) events->InvokeExitEventState();
  }
};

// Moves.set.json names this class beside some moves of the character. When it aims, for example, its left hand takes
// hold of the weapon.
struct StateParameters : Engine::StateBehaviour {
  Framework::OrderedMap<std::string, float> Values;  // the value that each parameter reaches
  float Damping = 0.08f;                             // about how many seconds this takes

  void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    for (const auto& [name, value] : Values) animator.SetFloat(name, value, Damping, Engine::Time::Delta());
  }

  static constexpr Framework::Members<&StateParameters::Values, &StateParameters::Damping> DeclareFields{};
};

namespace {

const Engine::Register<AnimatedEvents, CharacterAnimatedEvents, EndEventStateMachine, ExitEventStateMachine,
                       StateParameters>
    classes;

}  // namespace
}  // namespace Zendrik::Game
