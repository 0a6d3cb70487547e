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

  // Starts the audio engine with these volumes, from 0 to 100. Completes when References has been loaded. Does nothing
  // if the engine is already running.
  Framework::Awaiter<> Init(float soundVolume, float musicVolume, AudioCore::AudioContainer& container);
  void Update(float deltaTime);
  void Dispose();
  // Returns the audio engine, for what this class can't do itself: for example, to say from which place in the world
  // the player hears the sounds. Returns null before Init and after Dispose.
  AudioCore::BaseAudioModel* Model() const;
  // Sets the volumes, from 0 to 100.
  void SetVolumes(float soundVolume, float musicVolume);

  // Plays a sound. With `autoStop`, the sound is removed from its group as soon as it has ended.
  void Play(AudioGroupType group, std::string_view key, bool autoStop = true) {
    PlayAtPosition(group, key, {}, 0, autoStop);
  }
  void PlayWithDelay(AudioGroupType group, std::string_view key, float delay, bool autoStop = true) {
    PlayAtPosition(group, key, {}, delay, autoStop);
  }
  // Plays a sound that comes from this place in the world. If it is the first sound of its group, the later sounds of
  // the group come from there too, unless they have a place of their own.
  void PlayAtPosition(AudioGroupType group, std::string_view key, const Engine::Vector3& position, float delay = 0,
                      bool autoStop = true);
  // Plays a sound, and completes when it has ended or was stopped.
  Framework::Awaiter<> PlayAsync(AudioGroupType group, std::string_view key, bool autoStop = true);

  // Stops all sounds of the group, or of all groups. They fade out if their descriptions say so.
  void Stop(AudioGroupType group);
  void StopAll();
  // Stops only the first sound in the group that has this key.
  void Stop(AudioGroupType group, std::string_view key);
  // Pauses and continues the sounds that were started by the functions above, but not those of buttons and animations.
  void PauseGame();
  void UnPauseGame();

  // Preload loads sounds in advance, so that they can start without a delay. Call Free as often as Preload for the same
  // sound. It is then unloaded as soon as nothing plays it.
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
