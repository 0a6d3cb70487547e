#pragma once

#include <memory>
#include <string_view>

#include "Engine/Geometry/Vectors.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/Audio/AudioReferences.h"

// The game's one way to make a sound: by a group and a key, which features find in References.
//
//   _audio.Play(AudioGroupType::ChanceCards, _audio.References.ChanceCardsAudioDescription.PositiveCardRevealSound);
//
// Before Init and after Dispose it is silent, and whatever waits for it completes at once.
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

  // The volumes are from 0 to 100. Completes when the references are loaded; a second call, at once.
  Framework::Awaiter<> Init(float soundVolume, float musicVolume, AudioCore::AudioContainer& container);
  void Update(float deltaTime);
  void Dispose();
  // The engine, for its listener and for groups of one's own; null while there is none.
  AudioCore::BaseAudioModel* Model() const;
  // From 0 to 100.
  void SetVolumes(float soundVolume, float musicVolume);

  // With auto-stop, a sound leaves its group when it has ended.
  void Play(AudioGroupType group, std::string_view key, bool autoStop = true) {
    PlayAtPosition(group, key, {}, 0, autoStop);
  }
  void PlayWithDelay(AudioGroupType group, std::string_view key, float delay, bool autoStop = true) {
    PlayAtPosition(group, key, {}, delay, autoStop);
  }
  // If it is a group's first play, its later ones are at the same place unless they have their own.
  void PlayAtPosition(AudioGroupType group, std::string_view key, const Engine::Vector3& position, float delay = 0,
                      bool autoStop = true);
  // Completes when the sound has ended or was stopped.
  Framework::Awaiter<> PlayAsync(AudioGroupType group, std::string_view key, bool autoStop = true);

  // Each with its fade-out.
  void Stop(AudioGroupType group);
  void StopAll();
  // The first that has the key, likewise.
  void Stop(AudioGroupType group, std::string_view key);
  // Only what was played through the calls above that take a group.
  void PauseGame();
  void UnPauseGame();

  // A sound stays loaded until it has been freed as often as it was preloaded, and nothing plays it.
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
