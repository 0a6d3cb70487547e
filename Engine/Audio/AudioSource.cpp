#include "Engine/Audio/AudioSource.h"

#include <algorithm>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

const Register<AudioSource, AudioListener> classes;

std::vector<AudioSource*> ActiveSources;
Ref<AudioListener> LastListener;

}  // namespace

void AudioListener::OnEnabled() {
  LastListener = this;
}

void AudioSource::DeclareFields(Framework::Fields<AudioSource> fields) {
  using Self = AudioSource;
  Framework::Members<&Self::Clip, &Self::Volume, &Self::_pitch, &Self::Loops, &Self::IsMuted, &Self::PlaysAutomatically,
                     &Self::SpatialBlend, &Self::Spread, &Self::Rolloff, &Self::MinDistance, &Self::MaxDistance,
                     &Self::Mixer, &Self::MixerGroup>()(fields);
}

std::span<AudioSource* const> AudioSource::Active() {
  return ActiveSources;
}

void AudioSource::OnEnabled() {
  ActiveSources.push_back(this);
  if (PlaysAutomatically) Play();
}

void AudioSource::OnDisabled() {
  std::erase(ActiveSources, this);
  Stop();
}

void AudioSource::Play() {
  PlayScheduled(Time::UnscaledNow());
}

void AudioSource::PlayScheduled(double clockTime) {
  if (!IsActiveInScene()) return;
  if (_isStarted) _from = 0;
  _isStarted = true;
  _since = std::max(clockTime, Time::UnscaledNow());
  ++_take;
}

void AudioSource::Stop() {
  _isStarted = false;
  _from = 0;
}

double AudioSource::Played() const {
  return _from + (_isStarted ? std::max(Time::UnscaledNow() - _since, 0.0) * _pitch : 0);
}

bool AudioSource::IsPlaying() const {
  return _isStarted && Clip && Clip->SampleCount() > 0 && (Loops || Played() < Clip->Length());
}

bool AudioSource::IsSounding() const {
  return IsPlaying() && Time::UnscaledNow() >= _since;
}

float AudioSource::PlayTime() const {
  if (!_isStarted) return static_cast<float>(_from);
  return IsPlaying() ? static_cast<float>(std::fmod(Played(), Clip->Length())) : 0;
}

void AudioSource::SetPlayTime(float seconds) {
  _isStarted = IsPlaying();
  _from = std::max(seconds, 0.f);
  _since = std::max(_since, Time::UnscaledNow());
  ++_take;
}

void AudioSource::SetPitch(float pitch) {
  _from = Played();
  _since = std::max(_since, Time::UnscaledNow());
  _pitch = std::max(pitch, 0.f);
}

Vector3 AudioSource::FromListener() const {
  if (!LastListener || !LastListener->IsActiveInScene()) return Owner().Position();
  const Object& ears = LastListener->Owner();
  return ears.Rotation().Inverse() * (Owner().Position() - ears.Position());
}

std::ptrdiff_t AudioSource::SoundingAlike() const {
  constexpr double together = 0.04;
  return std::ranges::count_if(ActiveSources, [this](const AudioSource* other) {
    return other == this ||
           (other->Clip == Clip && !other->IsMuted && other->_isStarted && std::abs(other->_since - _since) < together);
  });
}

float AudioSource::Gain() const {
  if (IsMuted) return 0;
  const float distance = std::min(Length(FromListener()), MaxDistance);
  float near = 1;
  if (distance > MinDistance) {
    const float left = (MaxDistance - distance) / (MaxDistance - MinDistance);
    near = Rolloff == AudioRolloffMode::Logarithmic ? MinDistance / distance
           : Rolloff == AudioRolloffMode::Linear    ? left
                                                    : left * left;
  }
  return std::clamp(Volume, 0.f, 1.f) * std::lerp(1.f, near, SpatialBlend) * (Mixer ? Mixer->Gain(MixerGroup) : 1) /
         static_cast<float>(SoundingAlike());
}

float AudioSource::Pan() const {
  return Normalized(FromListener()).X * std::clamp(SpatialBlend * (1 - Spread / 180), -1.f, 1.f);
}

}  // namespace Engine
