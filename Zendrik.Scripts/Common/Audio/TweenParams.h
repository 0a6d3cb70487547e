#pragma once

#include <string>

#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"

// A sound each time that a tween completes, by the words of AudioUiConst: "TweenParams": "close". It goes with the
// tween on its object unless it names one. Fades, colours, counters, lines, materials and custom rotations can sound.
namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Game {

struct TweenParams : Engine::Component {
  std::string SoundId = "main_click";
  std::string GroupId = "basics_buttons";
  Engine::Ref<DataBinding::BaseTweenAnimation> Tween;

  // All that live.
  static Tools::EventList<TweenParams*>& Registered();

  void OnCreated() override;
  void OnDestroyed() override { Registered().Remove(this); }
  static void DeclareFields(Framework::Fields<TweenParams> fields);
};

// While it is active, tweens sound in the group.
class TweenParamsRegistrarController : public Tools::DictionaryGroupController<TweenParams*> {
 public:
  explicit TweenParamsRegistrarController(AudioCore::AudioGroup& group)
      : DictionaryGroupController(TweenParams::Registered()), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(TweenParams* const& component, bool isNew) override;

  AudioCore::AudioGroup& _group;
};

}  // namespace Zendrik::Game
