#include "Engine/Audio/Recipe.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <span>
#include <sstream>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine {
namespace {

constexpr float LongestRecipe = 120;  // seconds
constexpr float EchoesLast = 0.7f;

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
  const std::size_t round = notes.size();
  for (int i = 1; i < tone.Times && notes.size() < 10'000; ++i) {
    for (std::size_t n = 0; n < round; ++n) {
      notes.push_back({notes[n].Begin + static_cast<float>(i) * (begin - tone.At), notes[n].Hertz});
    }
  }
  return notes;
}

int SamplesIn(float seconds, float rate) {
  return Framework::ToInteger<int>(std::clamp(seconds, 0.f, LongestRecipe) * rate);
}

std::vector<float> PlayNote(const Tone& tone, float hertz, float rate) {
  constexpr float Circle = 2 * std::numbers::pi_v<float>;
  std::vector<float> samples(SamplesIn(tone.Length, rate));
  const auto count = static_cast<float>(samples.size());
  const float glide = std::exp2(tone.Glide / 12 / count);
  const float attack = std::max(tone.Attack * rate, 1.f);
  float turn = hertz / rate, phase = 0, overtone = 0, noise = 0;
  std::uint32_t random = 1;
  for (float i = 0; float& sample : samples) {
    const float left = 1 - i / count;
    phase += turn;
    phase -= std::floor(phase);
    float bend = 0;
    if (tone.Color != 0) {
      overtone += turn * tone.Overtone;
      overtone -= std::floor(overtone);
      bend = tone.Color * left * left * left * std::sin(Circle * overtone);
    }
    float value = std::sin(Circle * phase + bend);
    if (tone.Wave == Wave::Triangle) value = 2 / std::numbers::pi_v<float> * std::asin(value);
    if (tone.Wave == Wave::Square) value = 0.6f * std::clamp(3 * value, -1.f, 1.f);
    if (tone.Wave == Wave::Noise) {
      random = random * 1664525u + 1013904223u;
      const float share = std::min(6 * turn, 1.f);
      noise += share * (static_cast<float>(random >> 8) / (1 << 23) - 1 - noise);
      value = noise / std::sqrt(share);
    }
    sample = value * tone.Volume * std::min(i / attack, 1.f) * left * left;
    turn *= glide;
    ++i;
  }
  return samples;
}

// Sends back what it hears, each time duller.
struct Wall {
  std::vector<float> Way;
  std::size_t Place = 0;
  float Dull = 0;

  float Answer(float sample) {
    const float back = std::exchange(Way[Place], sample + 0.8f * Dull);
    Dull += 0.6f * (back - Dull);
    if (++Place == Way.size()) Place = 0;
    return back;
  }
};

void AddRoom(std::vector<float>& samples, float loudness, bool isLoop, float rate) {
  std::vector<Wall> walls;
  for (const float seconds : {0.0297f, 0.0371f, 0.0411f, 0.0437f})
    walls.push_back({std::vector<float>(SamplesIn(seconds, rate))});
  const auto answer = [&](float sample) {
    float sum = 0;
    for (Wall& wall : walls) sum += wall.Answer(sample);
    return sum;
  };
  if (isLoop) {
    const std::size_t end = std::min<std::size_t>(SamplesIn(EchoesLast, rate), samples.size());
    for (const float sample : std::span(samples).last(end)) answer(sample);
  }
  for (float& sample : samples) sample += loudness * answer(sample);
}

}  // namespace

void Tone::DeclareFields(Framework::Fields<Tone> fields) {
  Framework::Members<&Tone::Notes, &Tone::Times, &Tone::Wave, &Tone::Step, &Tone::Length, &Tone::Attack, &Tone::Glide,
                     &Tone::Volume, &Tone::At, &Tone::Color, &Tone::Overtone>()(fields);
}

float Recipe::Seconds(std::string& mistakes) const {
  float end = 0;
  for (const Tone& tone : Tones) {
    for (const ToneNote& note : NotesOf(tone, mistakes)) end = std::max(end, note.Begin + tone.Length);
  }
  return std::min(LoopLength > 0 ? LoopLength : end + (Room > 0 ? EchoesLast : 0), LongestRecipe);
}

std::vector<float> Recipe::Play(int sampleCount, int frequency) const {
  const auto rate = static_cast<float>(frequency);
  std::vector<float> samples(sampleCount);
  if (samples.empty()) return samples;
  std::string mistakes;
  for (const Tone& tone : Tones) {
    std::map<float, std::vector<float>> pitches;
    for (const ToneNote& note : NotesOf(tone, mistakes)) {
      std::vector<float>& sound = pitches[note.Hertz];
      if (sound.empty()) sound = PlayNote(tone, note.Hertz, rate);
      std::size_t place = SamplesIn(note.Begin, rate) % samples.size();
      for (const float sample : sound) {
        samples[place] += sample;
        if (++place == samples.size()) place = 0;
      }
    }
  }
  if (Room > 0) AddRoom(samples, Room, LoopLength > 0, rate);
  return samples;
}

}  // namespace Engine
