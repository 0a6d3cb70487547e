#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "Orvane.AudioEngine/AudioContainer.h"
#include "Orvane.AudioEngine/AudioLoadModels.h"
#include "Orvane.Tools/Random/SinRandom.h"

// One play of one sound. It takes a source from the pool while it sounds, and holds its sound until it leaves its
// group.
namespace AudioCore {

class BaseAudioModel;

// An element leaves its group in the frame after Stopped or StopAndRemove. Only a host sets Stopped and PauseFadeout.
enum class AudioState { None, Started, StartedFadeIn, Stopped, StopAndRemove, StoppedFadeout, PauseFadeout };

// Where a sound is, and how long after Play one that is Scheduled begins. It is at the origin unless it has a position,
// or an object to ride on.
struct AudioEmission {
  std::optional<Engine::Vector3> Position{};
  Engine::Ref<Engine::Object> Transform{};
  float Delay = 0;
};

struct AudioData {
  AudioState State = AudioState::None;
  float CurrentVolume = 0;
  float MasterVolume = 0;  // that of its channel
  double Time = 0;         // into the clip
  Engine::Vector3 CurrentPosition;
  bool IsPlaying = false;
  bool IsLoaded = false;
  Tools::Property<bool> IsEnded;  // the present clip

  // For the host to set.
  float Duration = 0;     // counts down while it is Started, and drops the play when it is below 0; 0 is no limit
  float StartTime = 0;    // seconds into the clip
  float MaxDistance = 0;  // 0 stands for the description's
  bool EnableAutoStop = false;
  bool StartAutoLoad = false;  // whatever the description's startup state
};

class AudioElementModel {
 public:
  AudioElementModel(BaseAudioModel& audio, std::string_view key, AudioEmission emission, bool isAutoStop);
  ~AudioElementModel();

  AudioData Data;

  const std::string& Key() const { return _key; }
  // Completes once the sound is loaded, or can't be, or the element has left.
  Framework::Awaiter<> Ready() const { return _ready.GetAwaiter(); }
  // Completes when a clip has ended for the first time, or the element has left.
  Framework::Awaiter<> Ended() const { return _ended.GetAwaiter(); }

  // From the start, with a clip chosen anew. Does nothing before the sound is loaded.
  void Play();
  // Not immediately means with its fade-out, if it has one.
  void Stop(bool immediately);
  // Silent at once, but it stays in its group and can be played again.
  void StopAndDrop();
  void SetSeed(std::int64_t seed) { _random.SetSeed(seed); }
  void PauseGame();
  void UnPauseGame();

 private:
  friend class AudioGroup;

  void Update(float deltaTime);
  void Dispose();
  void Leave();
  bool HasToLeave() const;

  const AudioElement& Description() const { return *_sound->Description; }
  bool IsRadio() const { return Description().AssetState == AudioElementAssetState::Radio; }
  void OnLoaded(const bool& old, const bool& isLoaded);
  void OnChangeMasterVolume(const float& old, const float& volume);
  void SetVolume(float volume);
  void SelectNewClip();
  void HandleNewClip();
  void FreeSource();
  void UpdateStarted(float deltaTime);
  void UpdateFades(float deltaTime);
  void UpdateRadioPause(float deltaTime);

  BaseAudioModel& _audio;
  std::string _key;
  AudioEmission _emission;
  std::shared_ptr<AudioLoadModel> _sound;  // null once it has left
  Tools::PredictedSinRandom _random;
  Engine::Ref<Engine::AudioSource> _source;
  Engine::Ref<Engine::AudioClip> _currentClip;
  std::deque<Engine::Ref<Engine::AudioClip>> _clipsHistory;
  float _fadeInLeft = 0, _fadeOutLeft = 0;
  std::optional<float> _radioPauseLeft;
  std::optional<float> _pausedAt;
  bool _isDisposed = false;  // never starts again
  Framework::Deferred<> _ready, _ended;
  Framework::Subscription _loading;
  Framework::Subscription _volume;
};

}  // namespace AudioCore
