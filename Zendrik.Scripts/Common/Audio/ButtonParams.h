#pragma once

#include <string>

#include "Engine/Objects/Component.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"

// Lets a button make a sound when it is clicked. The component is added to the button's object, and names the sound by
// a category and a name of AudioUiConst.h:
//
//   "ButtonParams": {}      "ButtonParams": "close"      "ButtonParams": { "GroupId": "shop", "ClickSoundId": "buy" }
namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Game {

struct ButtonParams : Engine::Component {
  std::string ClickSoundId = "main_click";
  std::string GroupId = "basics_buttons";

  // The ButtonParams of all buttons that exist at the moment.
  static Tools::EventList<ButtonParams*>& Registered();

  void OnCreated() override { Registered().Add(this); }
  void OnDestroyed() override { Registered().Remove(this); }
  static constexpr Framework::Members<&ButtonParams::ClickSoundId, &ButtonParams::GroupId> DeclareFields{};
};

// While this controller is active, every button that has ButtonParams makes its sound when it is clicked.
class ButtonParamsRegistrarController : public Tools::DictionaryGroupController<ButtonParams*> {
 public:
  explicit ButtonParamsRegistrarController(AudioCore::AudioGroup& group)
      : DictionaryGroupController(ButtonParams::Registered()), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(ButtonParams* const& component, bool isNew) override;

  AudioCore::AudioGroup& _group;
};

}  // namespace Zendrik::Game
