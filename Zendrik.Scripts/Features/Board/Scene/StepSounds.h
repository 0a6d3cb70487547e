#pragma once

#include <string>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// The sound of a step depends on the ground of the area.
namespace Zendrik::Game {

class AudioManager;
class ICharacterAnimationEventsProvider;
class PathAreaViewDescriptionProvider;

class StepSounds : public virtual Hooks::StateActivatable {
 public:
  StepSounds(ICharacterAnimationEventsProvider& character, PathAreaViewDescriptionProvider& area, AudioManager& audio)
      : _character(character), _area(area), _audio(audio) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;

 private:
  void OnStep();

  ICharacterAnimationEventsProvider& _character;
  PathAreaViewDescriptionProvider& _area;
  AudioManager& _audio;
  std::string _sound;  // the sound of a step; empty while the player isn't in the state
  Framework::Subscription _steps;
};

template <class TState>
struct PlayerAudioStepsController : StepSounds, IStateActivatable<TState> {
  using StepSounds::StepSounds;
};

}  // namespace Zendrik::Game
