#pragma once

#include <string>

#include "Engine/Input/Pointer.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"

// Gives the button on its object a sound, by the words of AudioUiConst:
//
//   "ButtonParams": {}      "ButtonParams": "close"      "ButtonParams": { "GroupId": "shop", "ClickSoundId": "buy" }
namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Game {

enum class ButtonReactionType { Click, Press };

struct ButtonParams : Engine::Component, Engine::IPointerDownHandler, Engine::IPointerUpHandler {
  std::string ClickSoundId = "main_click";
  std::string GroupId = "basics_buttons";
  std::string UpSoundId = "main_click", DownSoundId = "main_click";
  Game::ButtonReactionType ButtonReactionType = Game::ButtonReactionType::Click;

  // A button that reacts to the press sounds at these two in place of its click.
  Framework::Event<> Pressed, Released;

  void OnPointerDown(Engine::PointerEvent&) override { Pressed.Raise(); }
  void OnPointerUp(Engine::PointerEvent&) override { Released.Raise(); }

  // All that live.
  static Tools::EventList<ButtonParams*>& Registered();

  void OnCreated() override { Registered().Add(this); }
  void OnDestroyed() override { Registered().Remove(this); }
  static void DeclareFields(Framework::Fields<ButtonParams> fields);
};

// While it is active, buttons click in the group.
class ButtonParamsRegistrarController : public Tools::DictionaryGroupController<ButtonParams*> {
 public:
  explicit ButtonParamsRegistrarController(AudioCore::AudioGroup& group)
      : DictionaryGroupController(ButtonParams::Registered()), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(ButtonParams* const& component, bool isNew) override;

  AudioCore::AudioGroup& _group;
};

}  // namespace Zendrik::Game
