#pragma once

#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Lets the clips of its object play sounds, which stay loaded for as long as it lives. Music ends with it, other sounds
// may go on:
//
//   "Animation": { "Clips": { "Open": { "Length": 1, "Events": [[0.3, "PlayAudio", "sound_coin"]] } } },
//   "AnimationParams": {}
namespace AudioCore {

class AudioGroup;
class BaseAudioModel;

class AnimationParams : public Engine::Component {
 public:
  // All that live.
  static Tools::EventList<AnimationParams*>& Registered();

  Tools::Trigger1<std::string> OnPlayAudio;
  std::vector<std::string> AudioIds;  // each once, in the order of the events

  void PlayAudio(const std::string& id) { OnPlayAudio.Call(id); }

  void OnCreated() override;
  void OnDestroyed() override;
  static void DeclareMethods(Engine::Methods<AnimationParams> methods);
};

// While it is active, what the components ask for is loaded and played in the group.
class AnimationParamsRegistrarController : public Tools::DictionaryGroupController<AnimationParams*> {
 public:
  AnimationParamsRegistrarController(BaseAudioModel& audio, AudioGroup& group)
      : DictionaryGroupController(AnimationParams::Registered()), _audio(audio), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(AnimationParams* const& component, bool isNew) override;

  BaseAudioModel& _audio;
  AudioGroup& _group;
};

}  // namespace AudioCore
