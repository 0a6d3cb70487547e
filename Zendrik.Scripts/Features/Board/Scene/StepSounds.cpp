/*
 * While the board state is active, plays the current area's step sound whenever the character's
 * animation reports a step. Activation picks and preloads that sound, and deactivation stops
 * listening before it gives the sound back.
 */
#include "Zendrik.Scripts/Features/Board/Scene/StepSounds.h"

#include <utility>

#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"

namespace Zendrik::Game {

const Services<PlayerAudioStepsController<PathState>> services;

Awaiter<> StepSounds::StateActivateAsync(CancellationToken) {
  const std::string& area = _area.AreaViewDescription()->AudioKey;
  _sound = _audio.References.PathAreaAudioDescriptions.Get(area).CharacterSprintStep.Key;
  _steps = _character.CharacterAnimatedEvents().AnimationStep.Listen(Framework::On<&StepSounds::OnStep>(this));
  return _audio.Preload(_sound);
}

void StepSounds::StateDeactivate() {
  _steps = {};
  // The exchange empties the key, so a second deactivation in a row doesn't free the sound again.
  if (!_sound.empty()) _audio.Free(std::exchange(_sound, {}));
}

void StepSounds::OnStep() {
  _audio.Play(AudioGroupType::PathAreas, _sound);
}

}  // namespace Zendrik::Game
