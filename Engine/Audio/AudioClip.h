#pragma once

#include <string>
#include <vector>

#include "Engine/Audio/Recipe.h"
#include "Engine/Content/DataAsset.h"

// A sound. It is a WAV or Ogg file, or a recipe from which it is calculated (see Recipe.h):
//
//   { "AudioClip": { "Tones": [{ "Notes": "G5 E6", "Step": 0.07, "Length": 0.3 }] } }
namespace Engine {

class AudioClip : public DataAsset, public Recipe {
 public:
  static std::unique_ptr<AudioClip> Silent(std::string name, int sampleCount, int channels, int frequency);

  // A second of stereo at 44100 Hz has 44100 samples, not twice as many.
  int SampleCount() const { return _sampleCount; }
  int Channels() const { return _channels; }
  int Frequency() const { return _frequency; }
  float Length() const { return static_cast<float>(_sampleCount) / static_cast<float>(_frequency); }
  // The samples go from -1 to 1. In stereo, those of the left and the right channel take turns. If the clip consists of
  // notes instead of a recording, each call calculates the samples again, so keep the result.
  std::vector<float> Samples() const;
  // If the samples have to be calculated, this is done in the background, because a whole tune takes longer than a
  // frame.
  Framework::Awaiter<std::vector<float>> SamplesSoon() const;

  void OnLoaded() override;
  bool ReadBytes(std::string_view bytes) override;
  static void DeclareFields(Framework::Fields<AudioClip> fields);

 private:
  int _sampleCount = 0, _channels = 1, _frequency = 22050;
  std::vector<float> _samples;  // only for a recording; samples of notes are calculated when they are needed
};

}  // namespace Engine
