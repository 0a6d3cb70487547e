#pragma once

#include <string>
#include <vector>

#include "Engine/Audio/Recipe.h"
#include "Engine/Content/DataAsset.h"

// A sound: a WAV or Ogg file, or a recipe (Recipe.h):
//
//   { "AudioClip": { "Tones": [{ "Notes": "G5 E6", "Step": 0.07, "Length": 0.3 }] } }
namespace Engine {

class AudioClip : public DataAsset, public Recipe {
 public:
  static std::unique_ptr<AudioClip> Silent(std::string name, int sampleCount, int channels, int frequency);

  // Of each channel.
  int SampleCount() const { return _sampleCount; }
  int Channels() const { return _channels; }
  int Frequency() const { return _frequency; }
  float Length() const { return static_cast<float>(_sampleCount) / static_cast<float>(_frequency); }
  // From -1 to 1, the channels in turn. A recipe is worked out at each call, so whoever plays it keeps them.
  std::vector<float> Samples() const;
  // The same, worked out beside the frames: a tune takes longer than one.
  Framework::Awaiter<std::vector<float>> SamplesSoon() const;

  void OnLoaded() override;
  bool ReadBytes(std::string_view bytes) override;
  static void DeclareFields(Framework::Fields<AudioClip> fields);

 private:
  int _sampleCount = 0, _channels = 1, _frequency = 22050;
  std::vector<float> _samples;  // of a file
};

}  // namespace Engine
