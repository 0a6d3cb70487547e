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

// A file in memory, as libsndfile reads it.
struct SoundBytes {
  std::string_view Bytes;
  sf_count_t Place = 0;

  static SoundBytes& Of(void* self) { return *static_cast<SoundBytes*>(self); }
  static sf_count_t Length(void* self) { return std::ssize(Of(self).Bytes); }
  static sf_count_t Tell(void* self) { return Of(self).Place; }
  static sf_count_t Seek(sf_count_t offset, int from, void* self) {
    const sf_count_t origin = from == SEEK_SET ? 0 : from == SEEK_CUR ? Tell(self) : Length(self);
    return Of(self).Place = std::clamp<sf_count_t>(origin + offset, 0, Length(self));
  }
  static sf_count_t Read(void* to, sf_count_t count, void* self) {
    const sf_count_t read = Of(self).Bytes.copy(static_cast<char*>(to), count, Tell(self));
    Of(self).Place += read;
    return read;
  }
};

}  // namespace

void AudioClip::DeclareFields(Framework::Fields<AudioClip> fields) {
  Framework::Members<&AudioClip::Tones, &AudioClip::LoopLength, &AudioClip::Room>()(fields);
}

std::unique_ptr<AudioClip> AudioClip::Silent(std::string name, int sampleCount, int channels, int frequency) {
  auto clip = std::make_unique<AudioClip>();
  clip->SetName(std::move(name));
  clip->_sampleCount = sampleCount;
  clip->_channels = channels;
  clip->_frequency = frequency;
  return clip;
}

void AudioClip::OnLoaded() {
  if (Tones.empty()) return;
  std::string mistakes;
  _sampleCount = Framework::ToInteger<int>(Recipe::Seconds(mistakes) * static_cast<float>(_frequency));
  if (!mistakes.empty()) Log::Error(fmt::format("The sound \"{}\" has what is no note:{}", Name(), mistakes));
}

std::vector<float> AudioClip::Samples() const {
  return _samples.empty() ? Play(_sampleCount * _channels, _frequency) : _samples;
}

Framework::Awaiter<std::vector<float>> AudioClip::SamplesSoon() const {
  if (!_samples.empty()) co_return _samples;
  co_return co_await OnWorker([recipe = Recipe(*this), count = _sampleCount * _channels, frequency = _frequency] {
    return recipe.Play(count, frequency);
  });
}

bool AudioClip::ReadBytes(std::string_view bytes) {
  SF_VIRTUAL_IO operations{SoundBytes::Length, SoundBytes::Seek, SoundBytes::Read, nullptr, SoundBytes::Tell};
  SoundBytes source{bytes};
  SF_INFO format{};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&operations, SFM_READ, &format, &source),
                                                         sf_close);
  if (!file || format.channels > 2 || format.samplerate <= 0) return false;
  // The length that the file claims is not trusted.
  float block[4096];
  while (const sf_count_t read = sf_read_float(file.get(), block, std::size(block))) {
    _samples.insert(_samples.end(), block, block + read);
  }
  _channels = format.channels;
  _frequency = format.samplerate;
  _sampleCount = static_cast<int>(_samples.size()) / _channels;
  // A device refuses half a pair, and one sample that is no number would spoil its whole mix.
  _samples.resize(static_cast<std::size_t>(_sampleCount) * _channels);
  for (float& sample : _samples) sample = std::isnan(sample) ? 0 : std::clamp(sample, -1.f, 1.f);
  return _sampleCount > 0;
}

}  // namespace Engine
