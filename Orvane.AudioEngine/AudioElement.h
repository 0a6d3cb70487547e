#pragma once

#include <string>
#include <vector>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Content/DataAsset.h"

// How a sound is played. Its address is the sound's key, and its clips are loaded along with it:
//
//   "sound_coin": { "AudioElement": { "template": "sound_effect", "AssetReference": { "Tones": ["G5 E6"] } } }
//   "sound_horn": { "AudioElement": { "template": "sound_effect", "AssetReference": "horn" } }       horn.ogg
namespace AudioCore {

// One clip; a random one of a list for each play; the list one after another, with pauses.
enum class AudioElementAssetState { Simple, Random, Radio };
// It starts once it is loaded; at Play; at Play and after its delay.
enum class AudioStartupState { Auto, Manual, Scheduled };
// The channel whose volume it has.
enum class AudioElementType { Music, Sound, Voice };

struct AudioFadeEffect {
  float Duration = 0;

  static constexpr Framework::Members<&AudioFadeEffect::Duration> DeclareFields;
};

struct AudioElementDescription {
  Engine::Ref<Engine::AudioClip> AssetReference;
  std::vector<Engine::Ref<Engine::AudioClip>> AssetReferences;
  AudioElementAssetState AssetState = AudioElementAssetState::Simple;
  AudioStartupState StartupState = AudioStartupState::Auto;
  float DopplerLevel = 1;  // kept only, like PresetId
  float SpatialBlend = 1;
  Engine::AudioRolloffMode AudioRolloffMode = Engine::AudioRolloffMode::Custom;
  AudioCore::AudioElementType AudioElementType = AudioCore::AudioElementType::Music;
  float Spread = 0;
  float MinDistance = 1, MaxDistance = 50;
  float MinDelay = 0, MaxDelay = 0;  // of a radio's pauses
  int AvoidRepeatingCount = 0;       // so many of a radio's last clips are not chosen again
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
