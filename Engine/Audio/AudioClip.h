#pragma once

#include <span>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"

// A sound: a WAV or Ogg file, or a recipe of tones.
//
//   { "AudioClip": { "Tones": [{ "Notes": "B5 E6", "Step": 0.07, "Length": 0.3 },
//                              { "Wave": "Noise", "Notes": "C7", "Length": 0.05, "Glide": -12, "Volume": 0.1 }] } }
namespace Engine {

// Noise is as bright as its note is high.
enum class Wave { Sine, Triangle, Square, Noise };

// Notes that sound alike, one after the other. Each swells, then dies away.
struct Tone {
  std::string Notes = "A4";  // "C4 F#4 Bb4"; "-" is a rest, and "C4+E4" a chord
  Engine::Wave Wave = Engine::Wave::Sine;
  float Step = 0.1f;    // seconds from one note to the next
  float Length = 0.2f;  // of each
  float Attack = 0.004f;
  float Glide = 0;  // semitones over its length
  float Volume = 0.3f;
  float At = 0;  // when the first begins

  static void DeclareFields(Framework::Fields<Tone> fields);
};

class AudioClip : public DataAsset {
 public:
  static std::unique_ptr<AudioClip> Silent(std::string name, int sampleCount, int channels, int frequency);

  // Of each channel.
  int SampleCount() const { return _sampleCount; }
  int Channels() const { return _channels; }
  int Frequency() const { return _frequency; }
  float Length() const { return static_cast<float>(_sampleCount) / static_cast<float>(_frequency); }
  // From -1 to 1, the channels in turn. A recipe is worked out at the first call: a run that nobody hears makes none.
  std::span<const float> Samples() const;

  void OnLoaded() override;
  bool ReadBytes(std::string_view bytes) override;
  static void DeclareFields(Framework::Fields<AudioClip> fields);

 private:
  std::vector<Tone> _tones;
  float _loopLength = 0;  // what sounds beyond it is heard at the beginning
  int _sampleCount = 0, _channels = 1, _frequency = 22050;
  mutable std::vector<float> _samples;
};

}  // namespace Engine
