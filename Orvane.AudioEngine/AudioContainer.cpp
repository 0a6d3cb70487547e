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

Engine::AudioSource& AudioSourcePoolComponent::Get() {
  if (_pool.empty()) _pool.push_back(Owner().AddChild(Template->Owner().Clone()).Find<Engine::AudioSource>());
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

void AudioListenerComponent::LateUpdate() {
  if (!_follow) return;
  Owner().SetPosition(_follow->Position());
  if (const Engine::Camera* camera = Engine::Camera::Main()) {
    Owner().SetRotation(Engine::Rotation::FromEuler({0, camera->Owner().Rotation().ToEuler().Y, 0}));
  }
}

}  // namespace AudioCore
