#pragma once

#include <string>

#include "Engine/Objects/Component.h"
#include "Orvane.Tools/Controllers/ModelControllers.h"

// Plays a sound for as long as its object is active, and then lets it fade: "SceneMusic": "music_workshop". It is for
// places that have no music by their game state.
namespace AudioCore {
class AudioGroup;
}

namespace Zendrik::Game {

struct SceneMusic : Engine::Component {
  std::string SoundId;

  // All that are active.
  static Tools::EventList<SceneMusic*>& Registered();

  void OnEnabled() override { Registered().Add(this); }
  void OnDisabled() override { Registered().Remove(this); }
  static constexpr Framework::Members<&SceneMusic::SoundId> DeclareFields{};
};

// While it is active, scenes are heard in the group.
class SceneMusicRegistrarController : public Tools::DictionaryGroupController<SceneMusic*> {
 public:
  explicit SceneMusicRegistrarController(AudioCore::AudioGroup& group)
      : DictionaryGroupController(SceneMusic::Registered()), _group(group) {}

 private:
  std::unique_ptr<Tools::IController> CreateController(SceneMusic* const& component, bool isNew) override;

  AudioCore::AudioGroup& _group;
};

}  // namespace Zendrik::Game
