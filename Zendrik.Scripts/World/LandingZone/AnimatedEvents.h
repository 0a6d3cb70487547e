#pragma once

#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

// Turn the events of clips into events for code. They stand on the animated object.
namespace Zendrik::Game {

// Clips call CompleteProcessing, DisableObject, OpenChest and TriggerSound.
struct AnimatedEvents : Engine::Component {
  Framework::Event<> Complete, Disable, Reward, PlaySound;

  void CompleteProcessing() { Complete.Raise(); }
  void DisableObject() { Disable.Raise(); }
  void OpenChest() { Reward.Raise(); }
  void TriggerSound() { PlaySound.Raise(); }

  static void DeclareMethods(Engine::Methods<AnimatedEvents> methods);
};

// The first two are also raised as a state with an EndEventStateMachine or an ExitEventStateMachine is left.
struct CharacterAnimatedEvents : Engine::Component {
  Framework::Event<> AnimationStateEnded, AnimationStateExit;
  Framework::Event<bool> AnimationWeaponVisibilityChange;
  Framework::Event<> AnimationStep, Aim, AnimationStompAnimation;

  void InvokeEndEventState() { AnimationStateEnded.Raise(); }
  void InvokeExitEventState() { AnimationStateExit.Raise(); }
  void InvokeStepEvent() { AnimationStep.Raise(); }
  void DisableAim() { Aim.Raise(); }
  void ActiveWeaponVisibility() { AnimationWeaponVisibilityChange.Raise(true); }
  void DisableWeaponVisibility() { AnimationWeaponVisibilityChange.Raise(false); }
  void EndStompAnimation() { AnimationStompAnimation.Raise(); }

  static void DeclareMethods(Engine::Methods<CharacterAnimatedEvents> methods);
};

// Whose steps are heard in a game state.
class ICharacterAnimationEventsProvider {
 public:
  virtual ~ICharacterAnimationEventsProvider() = default;
  virtual Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const = 0;
};

}  // namespace Zendrik::Game
