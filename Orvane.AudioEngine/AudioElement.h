#pragma once

#include <string>
#include <vector>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Content/DataAsset.h"

// Describes a sound: what is heard, and how it is played. Code plays it by its key, such as "sound_coin". The first
// sound here is made of tones, and the second is the file horn.ogg:
//
//   "sound_coin": { "AudioElement": { "template": "sound_effect", "AssetReference": { "Tones": ["G5 E6"] } } }
//   "sound_horn": { "AudioElement": { "template": "sound_effect", "AssetReference": "horn" } }
namespace AudioCore {

// Says what is heard. With Simple, this is the clip AssetReference. With Random, it is one clip from the list
// AssetReferences. With Radio, it is one random clip of this list after the other, with pauses between them.
enum class AudioElementAssetState { Simple, Random, Radio };
// Says when a sound starts: as soon as it is loaded (Auto), when code calls Play (Manual), or some time after Play
// (Scheduled).
enum class AudioStartupState { Auto, Manual, Scheduled };
// The channel to which a sound belongs. Each has its own volume.
enum class AudioElementType { Music, Sound, Voice };

struct AudioFadeEffect {
  float Duration = 0;  // in seconds

  static constexpr Framework::Members<&AudioFadeEffect::Duration> DeclareFields;
};

struct AudioElementDescription {
  Engine::Ref<Engine::AudioClip> AssetReference;
  std::vector<Engine::Ref<Engine::AudioClip>> AssetReferences;
  AudioElementAssetState AssetState = AudioElementAssetState::Simple;
  AudioStartupState StartupState = AudioStartupState::Auto;
  float DopplerLevel = 1;  // without effect, like PresetId
  float SpatialBlend = 1;  // how much the sound's place counts: 0 is heard the same everywhere
  Engine::AudioRolloffMode AudioRolloffMode = Engine::AudioRolloffMode::Custom;
  AudioCore::AudioElementType AudioElementType = AudioCore::AudioElementType::Music;
  float Spread = 0;
  float MinDistance = 1, MaxDistance = 50;
  float MinDelay = 0, MaxDelay = 0;  // the shortest and longest pause of a Radio, in seconds
  int AvoidRepeatingCount = 0;       // a Radio doesn't repeat any of this many clips that it played last
  bool IsLoop = false;
  bool FadeOutEnabled = false, FadeInEnabled = false;
  std::string Bus = "Master";
  AudioFadeEffect FadeOutEffect, FadeInEffect;
  std::string PresetId;
};

struct AudioElement : Engine::DataAsset, AudioElementDescription {
  static void DeclareFields(Framework::Fields<AudioElement> fields);
};

}  // namespace AudioCore
