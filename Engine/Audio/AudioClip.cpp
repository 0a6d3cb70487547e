#include "Engine/Audio/AudioClip.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <sstream>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine {
namespace {

const Register<AudioClip> classes;

constexpr float LongestRecipe = 120;  // seconds

struct ToneNote {
  float Begin;
  float Hertz;
};

std::optional<float> HertzOf(std::string_view note) {
  const std::size_t letter = note.empty() ? note.npos : std::string_view("C D EF G A B").find(note.front());
  const bool isAltered = note.size() == 3 && (note[1] == '#' || note[1] == 'b');
  if (letter == note.npos || note.size() != 2u + isAltered || note.back() < '0' || note.back() > '9') return {};
  const int semitone =
      static_cast<int>(letter) + (isAltered ? (note[1] == '#' ? 1 : -1) : 0) + 12 * (note.back() - '0');
  return 440 * std::exp2(static_cast<float>(semitone - 57) / 12);
}

// What is no note is left out, and added to the mistakes.
std::vector<ToneNote> NotesOf(const Tone& tone, std::string& mistakes) {
  std::vector<ToneNote> notes;
  std::istringstream steps(tone.Notes);
  float begin = tone.At;
  for (std::string step; steps >> step; begin += tone.Step) {
    std::istringstream chord(step == "-" ? "" : step);
    for (std::string note; std::getline(chord, note, '+');) {
      if (const std::optional<float> hertz = HertzOf(note); hertz && begin >= 0) {
        notes.push_back({begin, *hertz});
      } else {
        mistakes += " " + note;
      }
    }
  }
  return notes;
}

void AddNote(std::vector<float>& samples, float rate, const Tone& tone, ToneNote note) {
  const int count = Framework::ToInteger<int>(std::min(tone.Length, LongestRecipe) * rate);
  const std::size_t first = Framework::ToInteger<int>(std::min(note.Begin, LongestRecipe) * rate);
  const float glide = std::exp2(tone.Glide / 12 / static_cast<float>(count));
  float turn = note.Hertz / rate, phase = 0, noise = 0;
  auto random = static_cast<std::uint32_t>(first) * 2654435761u + 1;
  for (int i = 0; i < count; ++i, turn *= glide) {
    phase += turn;
    phase -= std::floor(phase);
    float value = std::sin(2 * std::numbers::pi_v<float> * phase);
    if (tone.Wave == Wave::Triangle) value = 2 / std::numbers::pi_v<float> * std::asin(value);
    if (tone.Wave == Wave::Square) value = 0.6f * std::clamp(3 * value, -1.f, 1.f);
    if (tone.Wave == Wave::Noise) {
      random = random * 1664525u + 1013904223u;
      const float share = std::min(6 * turn, 1.f);
      noise += share * (static_cast<float>(random >> 8) / (1 << 23) - 1 - noise);
      value = noise / std::sqrt(share);
    }
    const float left = 1 - static_cast<float>(i) / static_cast<float>(count);
    const float swell = std::min(static_cast<float>(i) / std::max(tone.Attack * rate, 1.f), 1.f);
    samples[(first + i) % samples.size()] += value * tone.Volume * swell * left * left;
  }
}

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

void Tone::DeclareFields(Framework::Fields<Tone> fields) {
  Framework::Members<&Tone::Notes, &Tone::Wave, &Tone::Step, &Tone::Length, &Tone::Attack, &Tone::Glide, &Tone::Volume,
                     &Tone::At>()(fields);
}

void AudioClip::DeclareFields(Framework::Fields<AudioClip> fields) {
  Framework::Members<&AudioClip::_tones, &AudioClip::_loopLength>()(fields);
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
  if (_tones.empty()) return;
  std::string mistakes;
  float end = 0;
  for (const Tone& tone : _tones) {
    for (const ToneNote& note : NotesOf(tone, mistakes)) end = std::max(end, note.Begin + tone.Length);
  }
  if (!mistakes.empty()) Log::Error(fmt::format("The sound \"{}\" has what is no note:{}", Name(), mistakes));
  const float length = std::min(_loopLength > 0 ? _loopLength : end, LongestRecipe);
  _sampleCount = Framework::ToInteger<int>(length * static_cast<float>(_frequency));
}

std::span<const float> AudioClip::Samples() const {
  if (!_samples.empty() || _sampleCount == 0) return _samples;
  _samples.resize(static_cast<std::size_t>(_sampleCount) * _channels);
  std::string mistakes;
  for (const Tone& tone : _tones) {
    for (const ToneNote& note : NotesOf(tone, mistakes)) AddNote(_samples, static_cast<float>(_frequency), tone, note);
  }
  return _samples;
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
