#include "Engine/Audio/Recipe.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <span>
#include <sstream>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Engine {
namespace {

constexpr float LongestRecipe = 120;  // in seconds
constexpr float EchoesLast = 0.7f;    // how many seconds echoes are heard after the last note

struct ToneNote {
  float Begin;  // in seconds
  float Hertz;  // how high it is
};

// Notes are written as "A4", "F#4" or "Bb4".
std::optional<float> HertzOf(std::string_view note) {
  // The position of a letter in this text is its distance from C in semitones: 2 for D, and 4 for E.
  constexpr std::string_view letters = "C D EF G A B";
  const std::size_t letter = note.empty() ? note.npos : letters.find(note.front());
  const bool isSharp = note.size() == 3 && note[1] == '#';
  const bool isFlat = note.size() == 3 && note[1] == 'b';
  const std::size_t expectedSize = isSharp || isFlat ? 3 : 2;
  if (letter == letters.npos || note.size() != expectedSize) return std::nullopt;
  const char octave = note.back();
  if (octave < '0' || octave > '9') return std::nullopt;

  int semitone = static_cast<int>(letter) + 12 * (octave - '0');  // counted from C0
  if (isSharp) ++semitone;
  if (isFlat) --semitone;

  // Each octave doubles the frequency, and has 12 semitones.
  constexpr int semitoneOfA4 = 57;
  return 440 * std::exp2(static_cast<float>(semitone - semitoneOfA4) / 12);
}

std::vector<ToneNote> NotesOf(const Tone& tone, std::string& mistakes) {
  std::vector<ToneNote> notes;
  std::istringstream steps(tone.Notes);
  float begin = tone.At;
  for (std::string step; steps >> step; begin += tone.Step) {
    const bool isPause = step == "-";
    std::istringstream chord(isPause ? "" : step);  // "C4+E4" are two notes at the same time
    for (std::string note; std::getline(chord, note, '+');) {
      const std::optional<float> hertz = HertzOf(note);
      if (hertz && begin >= 0) {
        notes.push_back({.Begin = begin, .Hertz = *hertz});
      } else {
        mistakes += " " + note;
      }
    }
  }

  // The limit is there in case somebody has mistyped how often the notes are repeated.
  constexpr std::size_t mostNotes = 10'000;
  const std::size_t notesOfRound = notes.size();
  const float secondsOfRound = begin - tone.At;
  for (int round = 1; round < tone.Times && notes.size() < mostNotes; ++round) {
    for (std::size_t i = 0; i < notesOfRound; ++i) {
      notes.push_back({.Begin = notes[i].Begin + static_cast<float>(round) * secondsOfRound, .Hertz = notes[i].Hertz});
    }
  }
  return notes;
}

int SamplesIn(float seconds, float rate) {
  return Framework::ToInteger<int>(std::clamp(seconds, 0.f, LongestRecipe) * rate);
}

// A place in a wave that repeats, from 0 at its beginning to 1 at its end.
struct Phase {
  float Place = 0;

  float Advance(float part) {
    Place += part;
    Place -= std::floor(Place);
    return Place;
  }
};

// Noise consists of random samples. The lower the note, the more they are smoothed, so it sounds duller.
struct NoiseMaker {
  std::uint32_t Random = 1;  // the same for each note, so a sound is always the same
  float Smoothed = 0;

  float Next(float wavesPerSample) {
    Random = Random * 1664525u + 1013904223u;  // a usual formula for numbers that look random
    const float sample = static_cast<float>(Random >> 8) / (1 << 23) - 1;  // from -1 to 1
    // The samples are smoothed, which weakens all that is higher than the note. The usual factor for this is 2 pi,
    // about 6.
    const float share = std::min(6 * wavesPerSample, 1.f);
    Smoothed += share * (sample - Smoothed);
    return Smoothed / std::sqrt(share);  // smoothing makes it quieter, which this makes up for
  }
};

std::vector<float> PlayNote(const Tone& tone, float hertz, float rate) {
  constexpr float pi = std::numbers::pi_v<float>;
  constexpr float circle = 2 * pi;
  std::vector<float> samples(SamplesIn(tone.Length, rate));
  const auto count = static_cast<float>(samples.size());
  const float attackSamples = std::max(tone.Attack * rate, 1.f);
  float wavesPerSample = hertz / rate;
  const float glidePerSample = std::exp2(tone.Glide / 12 / count);  // after all samples, it is so many semitones higher

  Phase phase, overtone;
  NoiseMaker noise;
  for (float i = 0; float& sample : samples) {
    const float left = 1 - i / count;  // 1 at the beginning of the note, and 0 at its end
    const float place = phase.Advance(wavesPerSample);

    // If the tone has a Color, a second wave bends the first one, which makes the note richer. This effect is strong at
    // the beginning of the note, and gets weaker until its end.
    float bend = 0;
    if (tone.Color != 0) {
      const float overtonePlace = overtone.Advance(wavesPerSample * tone.Overtone);
      bend = tone.Color * left * left * left * std::sin(circle * overtonePlace);
    }

    // The other waves are made from the sine wave. A square wave would sound louder, so it is lowered to 60 %.
    float value = std::sin(circle * place + bend);
    if (tone.Wave == Wave::Triangle) value = 2 / pi * std::asin(value);
    if (tone.Wave == Wave::Square) value = 0.6f * std::clamp(3 * value, -1.f, 1.f);
    if (tone.Wave == Wave::Noise) value = noise.Next(wavesPerSample);

    // At its beginning, the note gets loud within `attackSamples`. After that, it fades until its end.
    sample = value * tone.Volume * std::min(i / attackSamples, 1.f) * left * left;
    wavesPerSample *= glidePerSample;
    ++i;
  }
  return samples;
}

// A wall of a room, which makes echoes. Each sound comes back from the wall after a moment, and then again and again,
// each time quieter and duller.
struct Wall {
  std::vector<float> OnTheWay;  // the samples that go to the wall and back
  std::size_t Next = 0;         // the index of the one that comes back next
  float Dull = 0;               // what has come back, smoothed: this takes away the high notes

  // Takes a sample, and returns the echo that is heard at the same time.
  float Answer(float sample) {
    const float echo = OnTheWay[Next];
    // The next echo contains the new sample, and also the last echo, which the wall sends back once more, a little
    // quieter.
    OnTheWay[Next] = sample + 0.8f * Dull;
    Dull += 0.6f * (echo - Dull);  // smooths the echoes, which takes away some of their high notes
    ++Next;
    if (Next == OnTheWay.size()) Next = 0;
    return echo;
  }
};

// Adds the echoes of a small room.
void AddRoom(std::vector<float>& samples, float loudness, bool isLoop, float rate) {
  // Echoes sound natural if the walls are at different distances. The numbers are the seconds until each wall answers.
  std::vector<Wall> walls;
  for (const float seconds : {0.0297f, 0.0371f, 0.0411f, 0.0437f}) {
    walls.push_back({.OnTheWay = std::vector<float>(SamplesIn(seconds, rate))});
  }
  const auto echoOf = [&](float sample) {
    float sum = 0;
    for (Wall& wall : walls) sum += wall.Answer(sample);
    return sum;
  };

  // A loop follows its own end, so the echoes of the end are heard at the beginning. To get them, the walls are given
  // the end of the loop first.
  if (isLoop) {
    const std::size_t endSamples = std::min<std::size_t>(SamplesIn(EchoesLast, rate), samples.size());
    for (const float sample : std::span(samples).last(endSamples)) echoOf(sample);
  }
  for (float& sample : samples) sample += loudness * echoOf(sample);
}

}  // namespace

void Tone::DeclareFields(Framework::Fields<Tone> fields) {
  Framework::Members<&Tone::Notes, &Tone::Times, &Tone::Wave, &Tone::Step, &Tone::Length, &Tone::Attack, &Tone::Glide,
                     &Tone::Volume, &Tone::At, &Tone::Color, &Tone::Overtone>()(fields);
}

// Returns how long the sound is that this recipe describes.
float Recipe::Seconds(std::string& mistakes) const {
  float end = 0;  // of the last note
  for (const Tone& tone : Tones) {
    for (const ToneNote& note : NotesOf(tone, mistakes)) end = std::max(end, note.Begin + tone.Length);
  }
  if (Room > 0) end += EchoesLast;  // Room is how loud the echoes are
  const float seconds = LoopLength > 0 ? LoopLength : end;
  return std::min(seconds, LongestRecipe);
}

std::vector<float> Recipe::Play(int sampleCount, int frequency) const {
  const auto rate = static_cast<float>(frequency);
  std::vector<float> samples(sampleCount);
  if (samples.empty()) return samples;

  std::string mistakes;  // nobody needs them here: AudioClip has logged them
  for (const Tone& tone : Tones) {
    std::map<float, std::vector<float>> soundByHertz;  // notes of the same height are calculated only once
    for (const ToneNote& note : NotesOf(tone, mistakes)) {
      std::vector<float>& sound = soundByHertz[note.Hertz];
      if (sound.empty()) sound = PlayNote(tone, note.Hertz, rate);

      // A note may be longer than the rest of a loop. What is left of the note is then added at the beginning of the
      // loop, where it is heard when the loop repeats.
      std::size_t next = SamplesIn(note.Begin, rate) % samples.size();
      for (const float sample : sound) {
        samples[next] += sample;
        ++next;
        if (next == samples.size()) next = 0;
      }
    }
  }
  const bool isLoop = LoopLength > 0;
  if (Room > 0) AddRoom(samples, Room, isLoop, rate);
  return samples;
}

}  // namespace Engine
