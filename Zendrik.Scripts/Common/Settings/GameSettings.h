#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

// The player's settings on this device: sound, notifications and vibration. Of the other fields, code only reads
// SleepTimeout. Code that changes a setting must call SaveModel afterwards.
namespace Zendrik::Game {

struct AudioSettings {
  float MusicVolume = 0.5f;
  float SoundVolume = 0.5f;
  bool IsMuteMusic = false;
  bool IsMuteSound = false;

  using Self = AudioSettings;
  static constexpr Framework::Members<&Self::MusicVolume, &Self::SoundVolume, &Self::IsMuteMusic, &Self::IsMuteSound>
      DeclareFields;
  bool operator==(const AudioSettings&) const = default;
};

struct GameSettingsModel {
  AudioSettings Audio;
  Engine::IntVector2 ResolutionScreen{1920, 1080};
  int LocalizationIndex = 0;
  int ResolutionIndex = 0;
  bool FullScreen = false;
  int SleepTimeout = 0;
  bool Notify = true;
  bool Vibration = false;

  using Self = GameSettingsModel;
  static constexpr Framework::Members<&Self::Audio, &Self::ResolutionScreen, &Self::LocalizationIndex,
                                      &Self::ResolutionIndex, &Self::FullScreen, &Self::SleepTimeout, &Self::Notify,
                                      &Self::Vibration>
      DeclareFields;
  bool operator==(const GameSettingsModel&) const = default;
};

class GameSettings : public Engine::DataAsset {
 public:
  // If the file is missing or damaged, the default settings are used, with `vibratesByDefault`.
  void LoadModel(bool vibratesByDefault);
  void SaveModel() const;
  void RemoveSave() const;

  GameSettingsModel Settings;

  static void DeclareFields(Framework::Fields<GameSettings> fields);

 private:
  GameSettingsModel _defaultSettings;
};

}  // namespace Zendrik::Game
