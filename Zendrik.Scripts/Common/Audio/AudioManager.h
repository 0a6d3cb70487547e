#pragma once

#include <memory>
#include <string_view>

#include "Engine/Geometry/Vectors.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/Audio/AudioReferences.h"

// Plays all sounds of the game. A feature names a sound by its key, which stands in References. It also names a group,
// and all sounds of a group can be stopped together:
//
//   _audio.Play(AudioGroupType::ChanceCards, _audio.References.ChanceCardsAudioDescription.PositiveCardRevealSound);
//
// Before Init and after Dispose, these functions do nothing, and PlayAsync and Preload complete at once.
namespace AudioCore {
class BaseAudioModel;
struct AudioContainer;
}  // namespace AudioCore

namespace Zendrik::Game {

enum class AudioGroupType {
  Animations,
  UI,
  Builder,
  Weapons,
  PathAreas,
  Raids,
  Heist,
  Pvp,
  Actions,
  Zombies,
  Tiles,
  GlobalMap,
  Dialogs,
  UniversalReward,
  Equip,
  Inventory,
  ChanceCards,
  Additional,
  StoryLine
};

class AudioManager {
 public:
  explicit AudioManager(AudioReferences& references);
  ~AudioManager();

  AudioReferences& References;

  // The volumes are from 0 to 100. Completes when References has been loaded.
  Framework::Awaiter<> Init(float soundVolume, float musicVolume, AudioCore::AudioContainer& container);
  void Update(float deltaTime);
  void Dispose();
  // Returns the audio engine, for what this class can't do itself. It is null before Init and after Dispose.
  AudioCore::BaseAudioModel* Model() const;
  // The volumes are from 0 to 100.
  void SetVolumes(float soundVolume, float musicVolume);

  // With `autoStop`, the sound is removed from its group as soon as it has ended.
  void Play(AudioGroupType group, std::string_view key, bool autoStop = true) {
    PlayAtPosition(group, key, {}, 0, autoStop);
  }
  void PlayWithDelay(AudioGroupType group, std::string_view key, float delay, bool autoStop = true) {
    PlayAtPosition(group, key, {}, delay, autoStop);
  }
  // The first sound of a group also sets the place of the later ones, unless they have a place of their own.
  void PlayAtPosition(AudioGroupType group, std::string_view key, const Engine::Vector3& position, float delay = 0,
                      bool autoStop = true);
  // Completes when the sound has ended or was stopped.
  Framework::Awaiter<> PlayAsync(AudioGroupType group, std::string_view key, bool autoStop = true);

  // The sounds fade out if their descriptions say so.
  void Stop(AudioGroupType group);
  void StopAll();
  // Stops only the first sound in the group that has this key.
  void Stop(AudioGroupType group, std::string_view key);
  // Sounds of buttons and animations aren't paused.
  void PauseGame();
  void UnPauseGame();

  // Call Free as often as Preload for the same sound. It is then unloaded as soon as nothing plays it.
  Framework::Awaiter<> Preload(std::string_view key);
  Framework::Awaiter<> Preload(const IPreloadAssetGuidsProvider& sounds);
  void Free(std::string_view key);
  void Free(const IPreloadAssetGuidsProvider& sounds);
  template <class T>
  Framework::Awaiter<> Preload(const BaseGetAssetDescription<T>* asset) {
    return asset ? Preload(asset->Description) : Preload("");
  }
  template <class T>
  void Free(const BaseGetAssetDescription<T>* asset) {
    if (asset) Free(asset->Description);
  }

 private:
  struct Running;

  Framework::Awaiter<> Start(AudioGroupType type, std::string_view key, Engine::Vector3 position, float delay,
                             bool autoStop);

  std::unique_ptr<Running> _running;
};

}  // namespace Zendrik::Game
