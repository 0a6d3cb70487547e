/*
 * Gives each registered SceneMusic its own controller, which creates the sound in the registrar's
 * group when activated and stops it when deactivated.
 */
#include "Zendrik.Scripts/Common/Audio/SceneMusic.h"

#include "Orvane.AudioEngine/AudioGroups.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<SceneMusic> classes;

class SceneMusicController final : public Tools::IController {
 public:
  SceneMusicController(const std::string& soundId, AudioCore::AudioGroup& group) : _soundId(soundId), _group(group) {}

  void Activate() override { _music = _group.CreateFromGuid(_soundId, true); }
  void Deactivate() override { _music->Stop(false); }

 private:
  // A copy, so that the controller doesn't depend on the component after it has been made.
  const std::string _soundId;
  AudioCore::AudioGroup& _group;
  AudioCore::AudioGroup::Element _music;
};

}  // namespace

Tools::EventList<SceneMusic*>& SceneMusic::Registered() {
  // Created at the first call, so it exists whenever a component or registrar asks for it.
  static Tools::EventList<SceneMusic*> registered;
  return registered;
}

std::unique_ptr<Tools::IController> SceneMusicRegistrarController::CreateController(SceneMusic* const& component,
                                                                                    bool) {
  return std::make_unique<SceneMusicController>(component->SoundId, _group);
}

}  // namespace Zendrik::Game
