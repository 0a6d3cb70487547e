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
Ref<AudioListener> LastListener;  // the one that was switched on last; sounds are heard from there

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
  if (_isStarted) _from = 0;  // starts over; otherwise it begins where SetPlayTime said, or at 0 after Stop
  _isStarted = true;
  _since = std::max(clockTime, Time::UnscaledNow());
  ++_startCount;  // tells the sound device to begin anew
}

void AudioSource::Stop() {
  _isStarted = false;
  _from = 0;
}

double AudioSource::Played() const {
  if (!_isStarted) return _from;
  const double secondsSinceStart = std::max(Time::UnscaledNow() - _since, 0.0);  // 0 while it is only scheduled
  return _from + secondsSinceStart * _pitch;
}

bool AudioSource::IsPlaying() const {
  const bool hasSound = Clip && Clip->SampleCount() > 0;
  return _isStarted && hasSound && (Loops || Played() < Clip->Length());
}

bool AudioSource::IsSounding() const {
  return IsPlaying() && Time::UnscaledNow() >= _since;
}

float AudioSource::PlayTime() const {
  if (!_isStarted) return static_cast<float>(_from);
  if (!IsPlaying()) return 0;
  return static_cast<float>(std::fmod(Played(), Clip->Length()));  // a loop has played more than its length
}

void AudioSource::SetPlayTime(float seconds) {
  _isStarted = IsPlaying();  // if the clip has ended, it doesn't begin again by itself
  _from = std::max(seconds, 0.f);
  _since = std::max(_since, Time::UnscaledNow());  // if it is only scheduled, it still begins at that time
  ++_startCount;
}

// The time that has played so far is stored in _from, because the new speed counts only from now on.
void AudioSource::SetPitch(float pitch) {
  _from = Played();
  _since = std::max(_since, Time::UnscaledNow());
  _pitch = std::max(pitch, 0.f);
}

// Returns where the source is, as seen by the listener: X is to the right, and Z ahead.
Vector3 AudioSource::FromListener() const {
  const bool hasListener = LastListener && LastListener->IsActiveInScene();
  if (!hasListener) return Owner().Position();  // it is heard from (0, 0, 0)
  const Object& ears = LastListener->Owner();
  return ears.Rotation().Inverse() * (Owner().Position() - ears.Position());
}

// Returns how many sources have started the same clip at the same moment, including this one. Each is played more
// quietly, so that ten coins aren't ten times as loud as one.
std::ptrdiff_t AudioSource::SoundingAlike() const {
  constexpr double sameMoment = 0.04;  // in seconds
  return std::ranges::count_if(ActiveSources, [this](const AudioSource* other) {
    if (other == this) return true;
    const bool isHeard = other->Clip == Clip && !other->IsMuted && other->_isStarted;
    return isHeard && std::abs(other->_since - _since) < sameMoment;
  });
}

// Returns how much of the volume is left, from 0 to 1.
float AudioSource::ShareAtDistance(float distance) const {
  distance = std::min(distance, MaxDistance);
  float share = 1;
  if (distance > MinDistance) {
    const float wayLeft = (MaxDistance - distance) / (MaxDistance - MinDistance);  // until it is silent
    if (Rolloff == AudioRolloffMode::Logarithmic) share = MinDistance / distance;
    if (Rolloff == AudioRolloffMode::Linear) share = wayLeft;
    if (Rolloff == AudioRolloffMode::Custom) share = wayLeft * wayLeft;
  }
  return share;
}

// Sources that have started the same clip at the same moment are together only as loud as one.
float AudioSource::Gain() const {
  if (IsMuted) return 0;
  const float nearness = std::lerp(1.f, ShareAtDistance(Length(FromListener())), SpatialBlend);
  const float groupVolume = Mixer ? Mixer->Gain(MixerGroup) : 1;
  return std::clamp(Volume, 0.f, 1.f) * nearness * groupVolume / static_cast<float>(SoundingAlike());
}

float AudioSource::Pan() const {
  const float strength = std::clamp(SpatialBlend * (1 - Spread / 180), -1.f, 1.f);
  return Normalized(FromListener()).X * strength;
}

}  // namespace Engine
