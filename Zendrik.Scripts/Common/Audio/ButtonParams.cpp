#include "Zendrik.Scripts/Common/Audio/ButtonParams.h"

#include "Engine/Interface/Button.h"
#include "Orvane.AudioEngine/AudioGroups.h"
#include "Zendrik.Scripts/Common/Audio/AudioUiConst.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ButtonParams> classes;

// One element for the button's whole life, so that its sound is there at the first click.
class ClickButtonController final : public Tools::IController {
 public:
  ClickButtonController(ButtonParams& params, AudioCore::AudioGroup& group) : _params(params), _group(group) {}

  void Activate() override {
    auto* const button = _params.Owner().Find<Engine::Button>();
    if (!button) return;
    _presses = _params.Pressed.Listen(Framework::On<&ClickButtonController::OnPressed>(this));
    _releases = _params.Released.Listen(Framework::On<&ClickButtonController::OnReleased>(this));
    _element = _group.CreateFromGuid(AudioUiConst::GetSoundId(_params.GroupId, _params.ClickSoundId), false);
    _clicks = button->Clicked.Listen(Framework::On<&ClickButtonController::OnClicked>(this));
  }
  void Deactivate() override {
    _clicks = {};
    _presses = {};
    _releases = {};
    if (_element) _element->Stop(false);
  }

 private:
  void OnClicked() {
    if (_params.ButtonReactionType == ButtonReactionType::Click) _element->Play();
  }
  void OnPressed() { PlayOnce(_params.DownSoundId); }
  void OnReleased() { PlayOnce(_params.UpSoundId); }
  void PlayOnce(const std::string& sound) {
    if (_params.ButtonReactionType != ButtonReactionType::Press || !_params.Owner().Find<Engine::Button>()->CanBeUsed())
      return;
    _group.CreateFromGuid(AudioUiConst::GetSoundId(_params.GroupId, sound), true)->Play();
  }

  ButtonParams& _params;
  AudioCore::AudioGroup& _group;
  AudioCore::AudioGroup::Element _element;
  Framework::Subscription _clicks, _presses, _releases;
};

}  // namespace

Tools::EventList<ButtonParams*>& ButtonParams::Registered() {
  static Tools::EventList<ButtonParams*> registered;
  return registered;
}

void ButtonParams::DeclareFields(Framework::Fields<ButtonParams> fields) {
  using Self = ButtonParams;
  Framework::Members<&Self::ClickSoundId, &Self::GroupId, &Self::UpSoundId, &Self::DownSoundId,
                     &Self::ButtonReactionType>()(fields);
}

std::unique_ptr<Tools::IController> ButtonParamsRegistrarController::CreateController(ButtonParams* const& component,
                                                                                      bool) {
  return std::make_unique<ClickButtonController>(*component, _group);
}

}  // namespace Zendrik::Game
