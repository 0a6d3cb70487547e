#pragma once

#include <deque>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Objects/Object.h"

// What the audio engine has in the scene; Content/Audio/AudioContainer.json puts it together.
namespace AudioCore {

// Grows to the greatest number of sounds that have played at once.
class AudioSourcePoolComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::AudioSource> Template;
  Engine::Ref<Engine::AudioMixer> Mixer;

  // Active, at the origin, and the one that has been free the longest.
  Engine::AudioSource& Get();
  void Free(Engine::AudioSource& source);

  static void DeclareFields(Framework::Fields<AudioSourcePoolComponent> fields);

 private:
  std::deque<Engine::Ref<Engine::AudioSource>> _pool;
};

// Moves the listener, which is on its object.
class AudioListenerComponent : public Engine::Component {
 public:
  // It keeps to the object's place, and faces where the main camera does, but level.
  void SetFollow(Engine::Object& followObject) { _follow = followObject; }
  // These three end the following.
  void SetDefault() { _follow = nullptr; }
  void SetZero() { SetPosition({}, Owner().Rotation()); }
  void SetPosition(const Engine::Vector3& position, const Engine::Rotation& rotation);

  void LateUpdate() override;

 private:
  Engine::Ref<Engine::Object> _follow;
};

struct AudioContainer : Engine::Component {
  Engine::Ref<AudioSourcePoolComponent> Pool;
  Engine::Ref<AudioListenerComponent> Listener;

  static void DeclareFields(Framework::Fields<AudioContainer> fields);
};

}  // namespace AudioCore
