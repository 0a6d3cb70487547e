#pragma once

#include "Orvane.AudioEngine/AudioGroups.h"
#include "Orvane.AudioEngine/AudioMixers.h"

// The whole audio engine. A sound is played by an element, and each element belongs to a group:
//
//   BaseAudioModel audio(container);
//   audio.MixersModel.ChangeGroupVolume(AudioElementType::Music, 50);
//   AudioGroup& group = audio.AudioGroups.CreateGroup(/*indestructible=*/true);
//   group.CreateFromGuid("music_board", /*isAutoStop=*/true);
//
// Update must be called once in each frame.
namespace AudioCore {

class BaseAudioModel {
 public:
  explicit BaseAudioModel(const AudioContainer& container) : Pool(container.Pool), Listener(container.Listener) {}

  const Engine::Ref<AudioSourcePoolComponent> Pool;
  const Engine::Ref<AudioListenerComponent> Listener;
  AudioDebugModel DebugModel;
  AudioLoadModels AudioLoadModel{DebugModel};
  AudioMixersModel MixersModel;
  AudioMuffleModel MuffleModel;
  AudioGroupsModel AudioGroups{*this};

  void Update(float deltaTime) {
    MuffleModel.Update(MixersModel);
    AudioGroups.Update(deltaTime);
  }
};

}  // namespace AudioCore
