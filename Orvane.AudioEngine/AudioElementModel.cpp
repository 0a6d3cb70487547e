#include "Orvane.AudioEngine/AudioElementModel.h"

#include <algorithm>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"

namespace AudioCore {
namespace {

using Clips = std::vector<Engine::Ref<Engine::AudioClip>>;

// Those that have not been heard lately, or all when every one has.
Clips RadioCandidates(const Clips& all, const std::deque<Clips::value_type>& history, bool areDistinct) {
  Clips candidates;
  for (const auto& clip : all) {
    const bool isListed = areDistinct && std::ranges::count(candidates, clip) > 0;
    if (!isListed && std::ranges::count(history, clip) == 0) candidates.push_back(clip);
  }
  return candidates.empty() ? all : candidates;
}

// The share of a fade that is still to come after a step.
float StepFade(float& left, float deltaTime, const AudioFadeEffect& effect) {
  left -= deltaTime;
  return left > 0 ? left / effect.Duration : 0;
}

void CompleteOnce(Framework::Deferred<>& deferred) {
  if (!deferred.IsCompleted()) deferred.Complete();
}

}  // namespace

AudioElementModel::AudioElementModel(BaseAudioModel& audio, std::string_view key, AudioEmission emission,
                                     bool isAutoStop)
    : _audio(audio),
      _key(key),
      _emission(emission),
      _sound(audio.AudioLoadModel.Load(key)),
      _random(Engine::Random::Range(0, 10000)) {
  Data.EnableAutoStop = isAutoStop;
  if (_sound->IsLoaded.Value()) {
    OnLoaded(false, true);
  } else {
    _loading = _sound->IsLoaded.Changed.Listen(Framework::On<&AudioElementModel::OnLoaded>(this));
  }
}

AudioElementModel::~AudioElementModel() = default;

void AudioElementModel::OnLoaded(const bool&, const bool&) {
  if (Data.MaxDistance == 0) Data.MaxDistance = Description().MaxDistance;
  Tools::Property<float>& volume = _audio.MixersModel.Volume(Description().AudioElementType);
  _volume = volume.Changed.Listen(Framework::On<&AudioElementModel::OnChangeMasterVolume>(this));
  Data.MasterVolume = volume.Value();
  if (!Description().FadeInEnabled) Data.CurrentVolume = Data.MasterVolume;
  Data.IsLoaded = true;
  if (HasToLeave()) _isDisposed = true;
  if (Description().StartupState == AudioStartupState::Auto || Data.StartAutoLoad) Play();
  CompleteOnce(_ready);
}

void AudioElementModel::OnChangeMasterVolume(const float&, const float& volume) {
  Data.MasterVolume = volume;
  if (_source) SetVolume(volume);
}

void AudioElementModel::SetVolume(float volume) {
  Data.CurrentVolume = _source->Volume = volume;
}

void AudioElementModel::Play() {
  if (!Data.IsLoaded || _isDisposed || !_audio.Pool) return;
  FreeSource();
  _source = _audio.Pool->Get();
  if (_emission.Position) _source->Owner().SetPosition(*_emission.Position);
  if (_emission.Transform) _source->Owner().SetPosition(_emission.Transform->Position());
  _source->MixerGroup = _source->Mixer ? _source->Mixer->FindGroup(Description().Bus) : "";
  _fadeInLeft = Description().FadeInEffect.Duration;
  _fadeOutLeft = Description().FadeOutEffect.Duration;
  SelectNewClip();
  HandleNewClip();
}

void AudioElementModel::SelectNewClip() {
  const int avoided = Description().AvoidRepeatingCount;
  const Clips& all = _sound->AudioClips;
  const Clips candidates = IsRadio() ? RadioCandidates(all, _clipsHistory, avoided < std::ssize(all)) : all;
  if (candidates.empty()) return;
  const bool isSimple = Description().AssetState == AudioElementAssetState::Simple;
  _currentClip = candidates[isSimple ? 0 : _random.NextInt(0, static_cast<int>(candidates.size()))];
  if (!IsRadio()) return;
  _clipsHistory.push_back(_currentClip);
  if (std::ssize(_clipsHistory) > avoided) _clipsHistory.pop_front();
}

void AudioElementModel::HandleNewClip() {
  const AudioElement& description = Description();
  Engine::AudioSource& source = *_source;
  source.Stop();
  source.Clip = _currentClip ? *_currentClip : _audio.DebugModel.ProcessPlayFailure(_key);
  source.Owner().SetName(description.Name());
  source.IsMuted = false;
  source.SetPlayTime(Data.StartTime);
  source.Loops = description.IsLoop && !IsRadio();
  source.Rolloff = description.AudioRolloffMode;
  source.MinDistance = description.MinDistance;
  source.MaxDistance = Data.MaxDistance;
  source.SpatialBlend = description.SpatialBlend;
  source.Spread = description.Spread;
  const bool isScheduled = description.StartupState == AudioStartupState::Scheduled;
  source.PlayScheduled(Engine::Time::UnscaledNow() + (isScheduled ? _emission.Delay : 0));
  SetVolume(description.FadeInEnabled ? 0 : Data.MasterVolume);
  Data.CurrentPosition = source.Owner().Position();
  Data.State = description.FadeInEnabled ? AudioState::StartedFadeIn : AudioState::Started;
  Data.IsEnded.SetValue(false);
}

void AudioElementModel::FreeSource() {
  if (_source && _audio.Pool) _audio.Pool->Free(*_source);
  _source = nullptr;
  _radioPauseLeft = _pausedAt = std::nullopt;
  Data.IsPlaying = false;
}

void AudioElementModel::Stop(bool immediately) {
  if (immediately) FreeSource();
  // What doesn't sound has nothing to fade.
  Data.State = _source && Description().FadeOutEnabled ? AudioState::StoppedFadeout : AudioState::StopAndRemove;
}

void AudioElementModel::StopAndDrop() {
  if (!Data.IsLoaded) return;
  FreeSource();
  Data.State = AudioState::None;
}

void AudioElementModel::PauseGame() {
  const bool isStarted = Data.State == AudioState::Started || Data.State == AudioState::StartedFadeIn;
  if (!isStarted || !_source || !_source->IsPlaying()) return;
  _pausedAt = _source->PlayTime();
  _source->Stop();
}

void AudioElementModel::UnPauseGame() {
  const std::optional<float> pausedAt = std::exchange(_pausedAt, std::nullopt);
  if (!pausedAt || !_source || !_source->Clip) return;
  _source->SetPlayTime(std::min(*pausedAt, _source->Clip->Length() - 0.01f));
  _source->Play();
}

void AudioElementModel::Dispose() {
  Data.State = AudioState::StopAndRemove;
  _isDisposed = true;
}

bool AudioElementModel::HasToLeave() const {
  return Data.State == AudioState::Stopped || Data.State == AudioState::StopAndRemove || _sound->HasFailed();
}

void AudioElementModel::Leave() {
  FreeSource();
  Data.IsLoaded = false;
  _loading = {};
  _volume = {};
  _sound = nullptr;
  CompleteOnce(_ready);
  CompleteOnce(_ended);
}

void AudioElementModel::Update(float deltaTime) {
  if (!_source) return;
  Data.Time = _source->PlayTime();
  Data.IsPlaying = _source->IsPlaying();
  _source->MaxDistance = Data.MaxDistance;
  if (_emission.Transform) _source->Owner().SetPosition(Data.CurrentPosition = _emission.Transform->Position());
  if (Data.State == AudioState::Started) UpdateStarted(deltaTime);
  if (_source) UpdateFades(deltaTime);
  if (_radioPauseLeft && Data.State == AudioState::Started) UpdateRadioPause(deltaTime);
}

void AudioElementModel::UpdateStarted(float deltaTime) {
  if (Data.Duration < 0) StopAndDrop();
  if (Data.Duration > 0) Data.Duration -= deltaTime;
  if (Data.IsPlaying || _pausedAt || _radioPauseLeft) return;

  const bool goesOn = IsRadio() && _source;
  if (goesOn) {
    SelectNewClip();
    _radioPauseLeft = _random.NextFloat(Description().MinDelay, Description().MaxDelay);
  } else {
    FreeSource();
    if (Data.EnableAutoStop && !IsRadio()) Data.State = AudioState::StopAndRemove;
  }
  Data.IsEnded.SetValue(true);
  if (_radioPauseLeft == 0.f) {
    _radioPauseLeft.reset();
    HandleNewClip();
  }
  CompleteOnce(_ended);
}

void AudioElementModel::UpdateRadioPause(float deltaTime) {
  if (*_radioPauseLeft >= 0) {
    *_radioPauseLeft -= deltaTime;
    return;
  }
  _radioPauseLeft.reset();
  HandleNewClip();
}

void AudioElementModel::UpdateFades(float deltaTime) {
  if (Data.State == AudioState::StartedFadeIn) {
    const float left = StepFade(_fadeInLeft, deltaTime, Description().FadeInEffect);
    SetVolume(Data.MasterVolume * (1 - left));
    if (left == 0) Data.State = AudioState::Started;
  } else if (Data.State == AudioState::StoppedFadeout || Data.State == AudioState::PauseFadeout) {
    const float left = StepFade(_fadeOutLeft, deltaTime, Description().FadeOutEffect);
    SetVolume(Data.MasterVolume * left);
    if (left > 0) return;
    Data.State = Data.State == AudioState::PauseFadeout ? AudioState::None : AudioState::StopAndRemove;
    _fadeOutLeft = Description().FadeOutEffect.Duration;
  }
}

}  // namespace AudioCore
