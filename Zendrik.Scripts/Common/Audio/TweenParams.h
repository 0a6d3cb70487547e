#pragma once

#include <string>

#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"

// Plays a sound whenever a tween has completed. A tween is a small animation, such as a fade or a counter that runs up.
// The sound is named by a category and a name of AudioUiConst.h:
//
//   "TweenParams": "close"
//
// This works for tweens of transparency, colours, counters, lines and materials, and for custom rotations.
namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Game {

struct TweenParams : Engine::Component {
  std::string SoundId = "main_click";
  std::string GroupId = "basics_buttons";
  Engine::Ref<DataBinding::BaseTweenAnimation> Tween;  // by default, the tween on the same object

  static Tools::EventList<TweenParams*>& Registered();

  void OnCreated() override;
  void OnDestroyed() override { Registered().Remove(this); }
  static void DeclareFields(Framework::Fields<TweenParams> fields);
};

// Plays the sounds that the TweenParams name.
class TweenParamsRegistrarController : public Tools::DictionaryGroupController<TweenParams*> {
 public:
  explicit TweenParamsRegistrarController(AudioCore::AudioGroup& group)
      : DictionaryGroupController(TweenParams::Registered()), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(TweenParams* const& component, bool isNew) override;

  AudioCore::AudioGroup& _group;
};

}  // namespace Zendrik::Game
