#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Content/LoadHandle.h"
#include "Orvane.AudioEngine/AudioElement.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace AudioCore {

// Stands in for broken clips, and reports the first of each kind.
class AudioDebugModel {
 public:
  AudioDebugModel();
  ~AudioDebugModel();

  // Both give half a second of silence.
  Engine::AudioClip& ProcessLoadFailure(std::string_view key);
  Engine::AudioClip& ProcessPlayFailure(std::string_view key);

 private:
  std::unique_ptr<Engine::AudioClip> _emptyClip;
  bool _onceLoggedLoadFailure = false;
  bool _onceLoggedPlayingFailure = false;
};

// One sound, which is loaded for as long as anybody holds this.
class AudioLoadModel {
 public:
  AudioLoadModel(std::string key, AudioDebugModel& debug);
  ~AudioLoadModel() { _element.Release(); }

  const std::string Key;
  const AudioElement* Description = nullptr;
  std::vector<Engine::Ref<Engine::AudioClip>> AudioClips;  // one for each that the description names
  Tools::Property<bool> IsLoaded;

  // There is no such sound, which has been logged.
  bool HasFailed() const { return _element.Status() == Engine::LoadStatus::Failed; }
  // Completes when it is loaded or has failed.
  Framework::Awaiter<> Settled() const { return _element.Done(); }

 private:
  void OnLoaded();

  AudioDebugModel& _debug;
  Engine::LoadHandle<AudioElement> _element;
  Framework::Subscription _loading;
};

class AudioLoadModels {
 public:
  explicit AudioLoadModels(AudioDebugModel& debug) : _debug(debug) {}

  // One use of the sound, which is given back by dropping it.
  std::shared_ptr<AudioLoadModel> Load(std::string_view key);
  long UseCount(std::string_view key) const;

 private:
  AudioDebugModel& _debug;
  std::map<std::string, std::weak_ptr<AudioLoadModel>, std::less<>> _models;
};

}  // namespace AudioCore
