#pragma once

#include <array>

#include "Orvane.AudioEngine/AudioElement.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace AudioCore {

// The volume of each channel, from 0 to 1. Every element of a channel follows it at once.
class AudioMixersModel {
 public:
  Tools::Property<float>& Volume(AudioElementType type) { return _volumes.at(static_cast<std::size_t>(type)); }
  Tools::Property<float>& MusicVolume() { return Volume(AudioElementType::Music); }
  Tools::Property<float>& SoundVolume() { return Volume(AudioElementType::Sound); }
  Tools::Property<float>& VoiceVolume() { return Volume(AudioElementType::Voice); }
  // From 0 to 100.
  void ChangeGroupVolume(AudioElementType type, float volume) { Volume(type).SetValue(volume * 0.01f); }

 private:
  std::array<Tools::Property<float>, 3> _volumes;
};

// Holds every channel down while it is enabled, from the second frame on, and then puts back what they had before.
class AudioMuffleModel {
 public:
  static constexpr float MinAudioLevel = 10;  // of 100

  Tools::Property<bool> MuffleEnable;

  void Update(AudioMixersModel& mixers);

 private:
  enum class AudioMuffleState { Disabled, FadeOut, Faded, FadeIn };

  AudioMuffleState _state = AudioMuffleState::Disabled;
  std::array<float, 3> _startVolumes{};
};

}  // namespace AudioCore
