#include "Orvane.AudioEngine/AudioMixers.h"

#include <algorithm>

namespace AudioCore {

void AudioMuffleModel::Update(AudioMixersModel& mixers) {
  using enum AudioMuffleState;
  if (_state == Disabled || _state == Faded) {
    if (MuffleEnable.Value() != (_state == Faded)) _state = _state == Faded ? FadeIn : FadeOut;
    return;
  }
  for (std::size_t i = 0; i < _startVolumes.size(); ++i) {
    Tools::Property<float>& volume = mixers.Volume(static_cast<AudioElementType>(i));
    if (_state == FadeOut) _startVolumes[i] = volume.Value();
    volume.SetValue(_state == FadeOut ? std::min(volume.Value(), MinAudioLevel * 0.01f) : _startVolumes[i]);
  }
  _state = _state == FadeOut ? Faded : Disabled;
}

}  // namespace AudioCore
