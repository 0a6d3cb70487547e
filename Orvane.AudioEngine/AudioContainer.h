#pragma once

#include <deque>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Objects/Object.h"

// The objects that the audio engine has in the scene. Content/Audio/AudioContainer.json describes them.
namespace AudioCore {

// Lends audio sources, each of which plays one sound at a time.
class AudioSourcePoolComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::AudioSource> Template;
  Engine::Ref<Engine::AudioMixer> Mixer;

  // The lent source is placed at the origin.
  Engine::AudioSource& Get();
  // Takes back an audio source that Get has lent, and silences it.
  void Free(Engine::AudioSource& source);

  static void DeclareFields(Framework::Fields<AudioSourcePoolComponent> fields);

 private:
  std::deque<Engine::Ref<Engine::AudioSource>> _pool;
};

// Says where in the scene the player's ears are. A sound that comes from a place is louder the nearer this place is to
// the listener.
class AudioListenerComponent : public Engine::Component {
 public:
  // Lets the listener go wherever this object goes. It looks in the camera's direction, but not up or down.
  void SetFollow(Engine::Object& followObject) { _follow = followObject; }
  // After SetDefault, SetZero or SetPosition, the listener follows no object any more. SetDefault leaves the listener
  // where it is, and SetZero puts it at the origin.
  void SetDefault() { _follow = nullptr; }
  void SetZero() { SetPosition({}, Owner().Rotation()); }
  void SetPosition(const Engine::Vector3& position, const Engine::Rotation& rotation);

  void LateUpdate() override;

 private:
  Engine::Ref<Engine::Object> _follow;
};

// The two components in the scene that a BaseAudioModel needs.
struct AudioContainer : Engine::Component {
  Engine::Ref<AudioSourcePoolComponent> Pool;
  Engine::Ref<AudioListenerComponent> Listener;

  static void DeclareFields(Framework::Fields<AudioContainer> fields);
};

}  // namespace AudioCore
