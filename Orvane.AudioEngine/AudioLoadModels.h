#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Content/LoadHandle.h"
#include "Orvane.AudioEngine/AudioElement.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace AudioCore {

// Gives silence in place of broken clips. Only the first that can't be loaded and the first that can't be played are
// reported.
class AudioDebugModel {
 public:
  AudioDebugModel();
  ~AudioDebugModel();

  // Both functions return half a second of silence. `key` is the key of the sound that can't be loaded or played.
  Engine::AudioClip& ProcessLoadFailure(std::string_view key);
  Engine::AudioClip& ProcessPlayFailure(std::string_view key);

 private:
  std::unique_ptr<Engine::AudioClip> _emptyClip;
  bool _onceLoggedLoadFailure = false;
  bool _onceLoggedPlayingFailure = false;
};

// The sound stays in memory as long as this object exists.
class AudioLoadModel {
 public:
  AudioLoadModel(std::string key, AudioDebugModel& debug);
  ~AudioLoadModel() { _element.Release(); }

  const std::string Key;
  const AudioElement* Description = nullptr;
  std::vector<Engine::Ref<Engine::AudioClip>> AudioClips;  // in the description's order; silence for those that failed
  Tools::Property<bool> IsLoaded;

  // True if there is no sound with this key.
  bool HasFailed() const { return _element.Status() == Engine::LoadStatus::Failed; }
  // Completes when the sound is loaded, or when it is clear that it can't be loaded.
  Framework::Awaiter<> Settled() const { return _element.Done(); }

 private:
  void OnLoaded();

  AudioDebugModel& _debug;
  Engine::LoadHandle<AudioElement> _element;
  Framework::Subscription _loading;
};

// Each sound is loaded only once, for all who use it.
class AudioLoadModels {
 public:
  explicit AudioLoadModels(AudioDebugModel& debug) : _debug(debug) {}

  // The sound stays loaded as long as somebody keeps the returned pointer.
  std::shared_ptr<AudioLoadModel> Load(std::string_view key);
  long UseCount(std::string_view key) const;

 private:
  AudioDebugModel& _debug;
  std::map<std::string, std::weak_ptr<AudioLoadModel>, std::less<>> _models;
};

}  // namespace AudioCore
