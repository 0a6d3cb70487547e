#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Fades and radios go on in every frame in which the game is not paused.
class AudioController final : public IScopeTickable<RootLifetimeScope> {
 public:
  explicit AudioController(AudioManager& audio) : _audio(audio) {}
  void ScopeTick() override { _audio.Update(Engine::Time::Delta()); }

 private:
  AudioManager& _audio;
};

const Services<AudioController> services;

}  // namespace Zendrik::Game
