#pragma once

#include <optional>
#include <string>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class AudioManager;
class GameStateMachineModel;
class IState;
struct BuilderAudioDescription;

// The BuilderSceneProvider implements this interface.
class IBuilderAudioProvider {
 public:
  virtual ~IBuilderAudioProvider() = default;
  // Returns the sounds of the base that is loaded, or null if none is.
  virtual const BuilderAudioDescription* BuilderAudio() const = 0;
};

// Plays the music and the background sounds of the place where the player is, such as the board or the base.
class AudioBackgroundController : public IStartable, public IDisposable {
 public:
  AudioBackgroundController(GameStateMachineModel& states, AudioManager& audio, Shared::IUser& user,
                            IBuilderAudioProvider& base)
      : _states(states), _audio(audio), _user(user), _base(base) {}

  void Start() override;
  void Dispose() override;

 private:
  Awaiter<> OnPathChanged();
  void OnStateChanged(IState* previous, IState& next);
  void TryStartNewBackgroundMusic();
  void PlaySoundsOfLocation();
  void PlaySoundsOfBaseOrMap();
  void Play(std::initializer_list<std::string_view> keys);

  GameStateMachineModel& _states;
  AudioManager& _audio;
  Shared::IUser& _user;
  IBuilderAudioProvider& _base;
  AudioCore::AudioGroup* _group = nullptr;
  IState* _state = nullptr;
  std::string _areaAudioKey;
  std::optional<Shared::SharedDataObserver> _path;
  Framework::Subscription _stateChanges;
  Framework::Tasks _loading;
};

}  // namespace Zendrik::Game
