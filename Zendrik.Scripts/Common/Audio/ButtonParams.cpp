#include "Zendrik.Scripts/Common/Audio/ButtonParams.h"

#include "Engine/Interface/Button.h"
#include "Orvane.AudioEngine/AudioGroups.h"
#include "Zendrik.Scripts/Common/Audio/AudioUiConst.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ButtonParams> classes;

// Plays the sound of one button.
class ClickButtonController final : public Tools::IController {
 public:
  ClickButtonController(ButtonParams& params, AudioCore::AudioGroup& group) : _params(params), _group(group) {}

  // Called when the button has been created. Its sound is loaded now, so that the first click is heard without a delay.
  void Activate() override {
    auto* const button = _params.Owner().Find<Engine::Button>();
    if (!button) return;
    _element = _group.CreateFromGuid(AudioUiConst::GetSoundId(_params.GroupId, _params.ClickSoundId),
                                     /*isAutoStop=*/false);  // it is played again at the next click
    _clicks = button->Clicked.Listen(Framework::On<&ClickButtonController::OnClicked>(this));
  }
  void Deactivate() override {
    _clicks = {};
    if (_element) _element->Stop(/*immediately=*/false);
  }

 private:
  void OnClicked() { _element->Play(); }

  ButtonParams& _params;
  AudioCore::AudioGroup& _group;
  AudioCore::AudioGroup::Element _element;
  Framework::Subscription _clicks;
};

}  // namespace

Tools::EventList<ButtonParams*>& ButtonParams::Registered() {
  static Tools::EventList<ButtonParams*> registered;
  return registered;
}

std::unique_ptr<Tools::IController> ButtonParamsRegistrarController::CreateController(ButtonParams* const& component,
                                                                                      bool) {
  return std::make_unique<ClickButtonController>(*component, _group);
}

}  // namespace Zendrik::Game
