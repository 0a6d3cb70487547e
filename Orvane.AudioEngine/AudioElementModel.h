#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "Orvane.AudioEngine/AudioContainer.h"
#include "Orvane.AudioEngine/AudioLoadModels.h"
#include "Orvane.Tools/Random/SinRandom.h"

// An element plays one sound (AudioElement.h). It belongs to a group (AudioGroups.h), which makes it:
//
//   const AudioGroup::Element horn = group.CreateFromGuid("sound_horn", /*isAutoStop=*/true);
//   co_await horn->Ended();
//
// The sound stays loaded as long as the element is in its group. An element that has left can't be played any more.
namespace AudioCore {

class BaseAudioModel;

// What an element is doing.
//
//   None                     is silent, but stays in its group
//   Started                  plays
//   StartedFadeIn            plays, and becomes louder
//   Stopped, StopAndRemove   leaves its group in the next frame
//   StoppedFadeout           becomes quieter, and then leaves its group
//   PauseFadeout             becomes quieter, and then stays in its group
//
// The engine itself never sets Stopped and PauseFadeout. They are for the program that uses the engine.
enum class AudioState { None, Started, StartedFadeIn, Stopped, StopAndRemove, StoppedFadeout, PauseFadeout };

// The sound comes from the origin if neither a position nor an object is given.
struct AudioEmission {
  std::optional<Engine::Vector3> Position{};
  Engine::Ref<Engine::Object> Transform{};  // the sound moves with this object
  float Delay = 0;                          // how many seconds after Play a Scheduled sound starts
};

struct AudioData {
  AudioState State = AudioState::None;
  float CurrentVolume = 0;
  float MasterVolume = 0;  // the volume of the sound's channel
  double Time = 0;         // how many seconds of the clip have been played
  Engine::Vector3 CurrentPosition;
  bool IsPlaying = false;
  bool IsLoaded = false;
  Tools::Property<bool> IsEnded;  // true when the present clip has ended

  // The program that uses the engine sets these members.
  float Duration = 0;           // silences the sound after this many seconds; 0 lets it play to its end
  float StartTime = 0;          // where in the clip to start, in seconds
  float MaxDistance = 0;        // 0 stands for the distance that the sound's description gives
  bool EnableAutoStop = false;  // lets the element leave its group when the sound has ended
  bool StartAutoLoad = false;   // plays the sound as soon as it is loaded, whatever its description says
};

class AudioElementModel {
 public:
  AudioElementModel(BaseAudioModel& audio, std::string_view key, AudioEmission emission, bool isAutoStop);
  ~AudioElementModel();

  AudioData Data;

  const std::string& Key() const { return _key; }
  // Completes once the sound is loaded. Also completes if it can't be loaded, or when the element leaves its group.
  Framework::Awaiter<> Ready() const { return _ready.GetAwaiter(); }
  // Completes when a clip has ended for the first time, or when the element leaves its group.
  Framework::Awaiter<> Ended() const { return _ended.GetAwaiter(); }

  // If the sound has several clips, chooses one of them again. Does nothing before the sound is loaded.
  void Play();
  // Lets the element leave its group. The sound may fade out first, unless `immediately` is set.
  void Stop(bool immediately);
  // Silences the element at once. It stays in its group, and can be played again.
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
  std::shared_ptr<AudioLoadModel> _sound;  // null once the element has left its group
  Tools::PredictedSinRandom _random;
  Engine::Ref<Engine::AudioSource> _source;
  Engine::Ref<Engine::AudioClip> _currentClip;
  std::deque<Engine::Ref<Engine::AudioClip>> _clipsHistory;  // what a Radio has played last
  float _fadeInLeft = 0, _fadeOutLeft = 0;                   // seconds
  std::optional<float> _radioPauseLeft;                      // seconds until the next clip of a Radio, if it pauses
  std::optional<float> _pausedAt;                            // where in the clip PauseGame has stopped it, in seconds
  bool _isDisposed = false;                                  // never plays again
  Framework::Deferred<> _ready, _ended;
  Framework::Subscription _loading;
  Framework::Subscription _volume;
};

}  // namespace AudioCore
