#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// While the game is paused, sounds don't fade in or out.
class AudioController final : public IScopeTickable<RootLifetimeScope> {
 public:
  explicit AudioController(AudioManager& audio) : _audio(audio) {}
  void ScopeTick() override { _audio.Update(Engine::Time::Delta()); }

 private:
  AudioManager& _audio;
};

const Services<AudioController> services;

}  // namespace Zendrik::Game
