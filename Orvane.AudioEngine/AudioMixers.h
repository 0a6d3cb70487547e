#pragma once

#include <array>

#include "Orvane.AudioEngine/AudioElement.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace AudioCore {

// The volumes of the three channels: music, sounds and voices. They go from 0 to 1, and a change is heard at once.
class AudioMixersModel {
 public:
  Tools::Property<float>& Volume(AudioElementType type) { return _volumes.at(static_cast<std::size_t>(type)); }
  Tools::Property<float>& MusicVolume() { return Volume(AudioElementType::Music); }
  Tools::Property<float>& SoundVolume() { return Volume(AudioElementType::Sound); }
  Tools::Property<float>& VoiceVolume() { return Volume(AudioElementType::Voice); }
  // `volume` is in percent, from 0 to 100.
  void ChangeGroupVolume(AudioElementType type, float volume) { Volume(type).SetValue(volume * 0.01f); }

 private:
  std::array<Tools::Property<float>, 3> _volumes;
};

// Makes all channels quiet while MuffleEnable is true, and then gives them back their old volumes.
class AudioMuffleModel {
 public:
  static constexpr float MinAudioLevel = 10;  // the highest volume while it is quiet; 100 is the full volume

  Tools::Property<bool> MuffleEnable;

  void Update(AudioMixersModel& mixers);

 private:
  enum class AudioMuffleState { Disabled, FadeOut, Faded, FadeIn };

  AudioMuffleState _state = AudioMuffleState::Disabled;
  std::array<float, 3> _startVolumes{};  // what each channel had before
};

}  // namespace AudioCore
