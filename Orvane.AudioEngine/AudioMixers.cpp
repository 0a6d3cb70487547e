#include "Orvane.AudioEngine/AudioMixers.h"

#include <algorithm>

namespace AudioCore {

// Called in each frame. MuffleEnable says whether all channels should be quiet. Despite their names, FadeOut and FadeIn
// change the volumes at once, and last for only one frame.
void AudioMuffleModel::Update(AudioMixersModel& mixers) {
  using enum AudioMuffleState;
  switch (_state) {
    case Disabled:
      if (MuffleEnable.Value()) _state = FadeOut;
      break;
    case FadeOut:
      for (std::size_t i = 0; i < _startVolumes.size(); ++i) {
        Tools::Property<float>& volume = mixers.Volume(static_cast<AudioElementType>(i));
        _startVolumes[i] = volume.Value();
        volume.SetValue(std::min(volume.Value(), MinAudioLevel * 0.01f));  // the level is given in percent
      }
      _state = Faded;
      break;
    case Faded:
      if (!MuffleEnable.Value()) _state = FadeIn;
      break;
    case FadeIn:
      for (std::size_t i = 0; i < _startVolumes.size(); ++i) {
        mixers.Volume(static_cast<AudioElementType>(i)).SetValue(_startVolumes[i]);
      }
      _state = Disabled;
      break;
  }
}

}  // namespace AudioCore
