#pragma once

#include "Orvane.AudioEngine/AudioGroups.h"
#include "Orvane.AudioEngine/AudioMixers.h"

// The audio engine as a whole. Its host makes groups, creates elements in them, and updates it once in a frame.
//
//   BaseAudioModel audio(container);
//   audio.MixersModel.ChangeGroupVolume(AudioElementType::Music, 50);
//   audio.AudioGroups.CreateGroup(true).CreateFromGuid("music_board", true);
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
