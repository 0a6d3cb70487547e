#include "Orvane.AudioEngine/AudioContainer.h"

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Rendering/Camera.h"

namespace AudioCore {
namespace {

const Engine::Register<AudioContainer, AudioSourcePoolComponent, AudioListenerComponent> classes;

}  // namespace

void AudioContainer::DeclareFields(Framework::Fields<AudioContainer> fields) {
  Framework::Members<&AudioContainer::Pool, &AudioContainer::Listener>()(fields);
}

void AudioSourcePoolComponent::DeclareFields(Framework::Fields<AudioSourcePoolComponent> fields) {
  Framework::Members<&AudioSourcePoolComponent::Template, &AudioSourcePoolComponent::Mixer>()(fields);
}

// The source that has been free for the longest time is lent. If none is free, a new one is made.
Engine::AudioSource& AudioSourcePoolComponent::Get() {
  if (_pool.empty()) {
    Engine::Object& copy = Owner().AddChild(Template->Owner().Clone());
    _pool.push_back(copy.Find<Engine::AudioSource>());
  }
  Engine::AudioSource& source = *_pool.front();
  _pool.pop_front();

  source.Mixer = Mixer;
  source.Owner().SetPosition({});
  source.Owner().SetActive(true);
  return source;
}

void AudioSourcePoolComponent::Free(Engine::AudioSource& source) {
  source.Stop();
  source.Clip = nullptr;
  source.Owner().SetActive(false);
  _pool.push_back(source);
}

void AudioListenerComponent::SetPosition(const Engine::Vector3& position, const Engine::Rotation& rotation) {
  _follow = nullptr;
  Owner().SetPosition(position);
  Owner().SetRotation(rotation);
}

// The listener turns with the camera, so that the player hears on the left what they see on the left.
void AudioListenerComponent::LateUpdate() {
  if (!_follow) return;
  Owner().SetPosition(_follow->Position());
  if (const Engine::Camera* const camera = Engine::Camera::Main()) {
    const float direction = camera->Owner().Rotation().ToEuler().Y;
    Owner().SetRotation(Engine::Rotation::FromEuler({0, direction, 0}));
  }
}

}  // namespace AudioCore
