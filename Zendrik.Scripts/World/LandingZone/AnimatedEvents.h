#pragma once

#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

// An animation clip can call a method of the object that it animates, at a certain moment: a chest makes a sound as its
// lid opens. The components in this file have such methods. Each method raises an event for the code that waits for
// this moment.
namespace Zendrik::Game {

// For chests, and other things on the board.
struct AnimatedEvents : Engine::Component {
  Framework::Event<> Complete, Disable, Reward, PlaySound;

  void CompleteProcessing() { Complete.Raise(); }
  void DisableObject() { Disable.Raise(); }
  void OpenChest() { Reward.Raise(); }
  void TriggerSound() { PlaySound.Raise(); }

  static void DeclareMethods(Engine::Methods<AnimatedEvents> methods);
};

// For the character.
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

// A service that tells which character's steps are heard, such as those of the one on the board.
class ICharacterAnimationEventsProvider {
 public:
  virtual ~ICharacterAnimationEventsProvider() = default;
  virtual Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const = 0;
};

}  // namespace Zendrik::Game
