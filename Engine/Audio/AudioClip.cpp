#include "Engine/Audio/AudioClip.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine {
namespace {

const Register<AudioClip> classes;

// The bytes of a sound file, with the functions that libsndfile needs to read them as if they were a file.
struct SoundBytes {
  std::string_view Bytes;
  sf_count_t Position = 0;  // of the byte that is read next

  static SoundBytes& Of(void* self) { return *static_cast<SoundBytes*>(self); }
  static sf_count_t Length(void* self) { return std::ssize(Of(self).Bytes); }
  static sf_count_t Tell(void* self) { return Of(self).Position; }
  static sf_count_t Seek(sf_count_t offset, int from, void* self) {
    sf_count_t origin = Length(self);  // SEEK_END counts from the end
    if (from == SEEK_SET) origin = 0;
    if (from == SEEK_CUR) origin = Tell(self);
    Of(self).Position = std::clamp<sf_count_t>(origin + offset, 0, Length(self));
    return Of(self).Position;
  }
  static sf_count_t Read(void* to, sf_count_t count, void* self) {
    const sf_count_t read = Of(self).Bytes.copy(static_cast<char*>(to), count, Tell(self));
    Of(self).Position += read;
    return read;
  }
};

}  // namespace

void AudioClip::DeclareFields(Framework::Fields<AudioClip> fields) {
  Framework::Members<&AudioClip::Tones, &AudioClip::LoopLength, &AudioClip::Room>()(fields);
}

// Makes a clip in which nothing is heard. It has neither a recording nor notes to play, so all samples are 0.
std::unique_ptr<AudioClip> AudioClip::Silent(std::string name, int sampleCount, int channels, int frequency) {
  auto clip = std::make_unique<AudioClip>();
  clip->SetName(std::move(name));
  clip->_sampleCount = sampleCount;
  clip->_channels = channels;
  clip->_frequency = frequency;
  return clip;
}

// Instead of a recording, the clip may consist of notes, which it has from its base class Recipe. They tell how long it
// sounds. Its samples are calculated only when somebody needs them.
void AudioClip::OnLoaded() {
  const bool isRecipe = !Tones.empty();
  if (!isRecipe) return;
  std::string mistakes;
  _sampleCount = Framework::ToInteger<int>(Recipe::Seconds(mistakes) * static_cast<float>(_frequency));
  if (!mistakes.empty()) Log::Error(fmt::format("The sound \"{}\" has notes that can't be read:{}", Name(), mistakes));
}

std::vector<float> AudioClip::Samples() const {
  if (!_samples.empty()) return _samples;
  return Play(_sampleCount * _channels, _frequency);
}

Framework::Awaiter<std::vector<float>> AudioClip::SamplesSoon() const {
  if (!_samples.empty()) co_return _samples;
  // The clip isn't a recording, so its samples are calculated from notes. The other thread gets a copy of these,
  // because this clip may be destroyed meanwhile.
  co_return co_await OnWorker([recipe = Recipe(*this), count = _sampleCount * _channels, frequency = _frequency] {
    return recipe.Play(count, frequency);
  });
}

// The bytes are those of a WAV or Ogg file.
bool AudioClip::ReadBytes(std::string_view bytes) {
  SF_VIRTUAL_IO operations{SoundBytes::Length, SoundBytes::Seek, SoundBytes::Read, nullptr, SoundBytes::Tell};
  SoundBytes source{bytes};
  SF_INFO format{};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&operations, SFM_READ, &format, &source),
                                                         sf_close);
  if (!file || format.channels > 2 || format.samplerate <= 0) return false;

  // A damaged file may claim any length, so this reads until there is no more.
  float block[4096];
  for (;;) {
    const sf_count_t read = sf_read_float(file.get(), block, std::size(block));
    if (read == 0) break;
    _samples.insert(_samples.end(), block, block + read);
  }
  _channels = format.channels;
  _frequency = format.samplerate;
  _sampleCount = static_cast<int>(_samples.size()) / _channels;

  // If the file was cut off, the last sample of one channel may be missing. A sound device refuses this, so the last
  // sample of the other channel is dropped too. Samples that are NaN are replaced, because a single one would spoil
  // everything that the device plays at the same time.
  _samples.resize(static_cast<std::size_t>(_sampleCount) * _channels);
  for (float& sample : _samples) sample = std::isnan(sample) ? 0 : std::clamp(sample, -1.f, 1.f);
  return _sampleCount > 0;
}

}  // namespace Engine
