#pragma once

#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Lets animations play sounds. Here, the clip "Open" plays the sound of a coin after 0.3 s:
//
//   "Animation": { "Clips": { "Open": { "Length": 1, "Events": [[0.3, "PlayAudio", "sound_coin"]] } } },
//   "AnimationParams": {}
//
// The AnimationParams lets all sounds of its object's clips be loaded in advance. When it is destroyed, the music that
// these clips have started stops, but other sounds play to their end.
namespace AudioCore {

class AudioGroup;
class BaseAudioModel;

class AnimationParams : public Engine::Component {
 public:
  // All AnimationParams that exist.
  static Tools::EventList<AnimationParams*>& Registered();

  Tools::Trigger1<std::string> OnPlayAudio;
  std::vector<std::string> AudioIds;  // the sounds that the clips play, each listed once

  void PlayAudio(const std::string& id) { OnPlayAudio.Call(id); }

  void OnCreated() override;
  void OnDestroyed() override;
  static void DeclareMethods(Engine::Methods<AnimationParams> methods);
};

// Loads the sounds of all objects that have an AnimationParams, and plays them when the objects' clips ask for it.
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
