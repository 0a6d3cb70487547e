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

// A Radio is a sound that plays one random clip after the other, but none that it has played lately. If it has played
// all of them lately, it may choose any.
Clips RadioCandidates(const Clips& all, const std::deque<Clips::value_type>& history, int avoidRepeatingCount) {
  // If `countsOnce` is true, a clip that the sound's JSON file lists twice isn't chosen more often than the others.
  const bool countsOnce = avoidRepeatingCount < std::ssize(all);
  Clips candidates;
  for (const auto& clip : all) {
    const bool isListed = countsOnce && std::ranges::count(candidates, clip) > 0;
    const bool wasPlayed = std::ranges::count(history, clip) > 0;
    if (!isListed && !wasPlayed) candidates.push_back(clip);
  }
  return candidates.empty() ? all : candidates;
}

// Returns how much of the fade is left: 1 at its beginning, and 0 at its end.
float StepFade(float& secondsLeft, float deltaTime, const AudioFadeEffect& effect) {
  secondsLeft -= deltaTime;
  return secondsLeft > 0 ? secondsLeft / effect.Duration : 0;
}

void CompleteOnce(Framework::Deferred<>& deferred) {
  if (!deferred.IsCompleted()) deferred.Complete();
}

}  // namespace

// If the sound is loaded already, because others use it, OnLoaded is called at once.
AudioElementModel::AudioElementModel(BaseAudioModel& audio, std::string_view key, AudioEmission emission,
                                     bool isAutoStop)
    : _audio(audio),
      _key(key),
      _emission(emission),
      _sound(audio.AudioLoadModel.Load(key)),
      _random(Engine::Random::Range(0, 10000)) {
  Data.EnableAutoStop = isAutoStop;
  if (_sound->IsLoaded.Value()) {
    OnLoaded(/*old=*/false, /*isLoaded=*/true);
  } else {
    _loading = _sound->IsLoaded.Changed.Listen(Framework::On<&AudioElementModel::OnLoaded>(this));
  }
}

AudioElementModel::~AudioElementModel() = default;

void AudioElementModel::OnLoaded(const bool&, const bool&) {
  if (Data.MaxDistance == 0) Data.MaxDistance = Description().MaxDistance;  // the program hasn't set another one

  // Music, sounds and voices each have a volume. From now on, the element follows one of them.
  Tools::Property<float>& volume = _audio.MixersModel.Volume(Description().AudioElementType);
  _volume = volume.Changed.Listen(Framework::On<&AudioElementModel::OnChangeMasterVolume>(this));
  Data.MasterVolume = volume.Value();
  if (!Description().FadeInEnabled) Data.CurrentVolume = Data.MasterVolume;

  Data.IsLoaded = true;
  if (HasToLeave()) _isDisposed = true;  // it was stopped before it was loaded: now Play does nothing
  // Code sets StartAutoLoad to start the sound at once, whatever its description says.
  const bool startsNow = Description().StartupState == AudioStartupState::Auto || Data.StartAutoLoad;
  if (startsNow) Play();
  CompleteOnce(_ready);
}

void AudioElementModel::OnChangeMasterVolume(const float&, const float& volume) {
  Data.MasterVolume = volume;
  if (_source) SetVolume(volume);
}

void AudioElementModel::SetVolume(float volume) {
  _source->Volume = volume;
  Data.CurrentVolume = volume;
}

void AudioElementModel::Play() {
  if (!Data.IsLoaded || _isDisposed || !_audio.Pool) return;

  // An audio source plays one clip at a time, from the place that it has in the scene.
  FreeSource();
  _source = _audio.Pool->Get();
  if (_emission.Position) _source->Owner().SetPosition(*_emission.Position);
  if (_emission.Transform) _source->Owner().SetPosition(_emission.Transform->Position());
  _source->MixerGroup = _source->Mixer ? _source->Mixer->FindGroup(Description().Bus) : "";

  _fadeInLeft = Description().FadeInEffect.Duration;
  _fadeOutLeft = Description().FadeOutEffect.Duration;
  SelectNewClip();
  HandleNewClip();  // starts the clip
}

// Most sounds have only one clip, and others play a random one of several. A Radio is a sound that plays one random
// clip after the other. So it avoids those that it has played lately, which are in _clipsHistory.
void AudioElementModel::SelectNewClip() {
  const int avoidRepeatingCount = Description().AvoidRepeatingCount;
  const Clips& all = _sound->AudioClips;
  const Clips candidates = IsRadio() ? RadioCandidates(all, _clipsHistory, avoidRepeatingCount) : all;
  if (candidates.empty()) return;

  const bool hasOneClip = Description().AssetState == AudioElementAssetState::Simple;
  const int index = hasOneClip ? 0 : _random.NextInt(0, static_cast<int>(candidates.size()));
  _currentClip = candidates[static_cast<std::size_t>(index)];

  if (IsRadio()) {
    _clipsHistory.push_back(_currentClip);
    if (std::ssize(_clipsHistory) > avoidRepeatingCount) _clipsHistory.pop_front();
  }
}

void AudioElementModel::HandleNewClip() {
  const AudioElement& description = Description();
  Engine::AudioSource& source = *_source;
  source.Stop();
  source.Clip = _currentClip ? *_currentClip : _audio.DebugModel.ProcessPlayFailure(_key);  // which returns silence
  source.Owner().SetName(description.Name());
  source.IsMuted = false;
  source.SetPlayTime(Data.StartTime);
  source.Loops = description.IsLoop && !IsRadio();  // a Radio goes on with another clip
  source.Rolloff = description.AudioRolloffMode;
  source.MinDistance = description.MinDistance;
  source.MaxDistance = Data.MaxDistance;  // the description's, unless the program has set another one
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
  _radioPauseLeft.reset();
  _pausedAt.reset();
  Data.IsPlaying = false;
}

// The group removes the element as soon as it is silent.
void AudioElementModel::Stop(bool immediately) {
  if (immediately) FreeSource();
  const bool fadesOut = _source && Description().FadeOutEnabled;
  Data.State = fadesOut ? AudioState::StoppedFadeout : AudioState::StopAndRemove;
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

  const float lastMoment = _source->Clip->Length() - 0.01f;  // at its very end, the clip would count as ended
  _source->SetPlayTime(std::min(*pausedAt, lastMoment));
  _source->Play();
}

// The element leaves its group in the next frame, and never plays again.
void AudioElementModel::Dispose() {
  Data.State = AudioState::StopAndRemove;
  _isDisposed = true;
}

bool AudioElementModel::HasToLeave() const {
  return Data.State == AudioState::Stopped || Data.State == AudioState::StopAndRemove || _sound->HasFailed();
}

// The group calls this when it has removed the element, which then never plays again. Coroutines that wait for the
// element continue.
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
  if (_emission.Transform) {
    Data.CurrentPosition = _emission.Transform->Position();
    _source->Owner().SetPosition(Data.CurrentPosition);
  }

  // Each of these functions may stop the sound. The next ones then have nothing to do. A Radio is a sound that plays
  // one clip after the other, with pauses between them.
  if (Data.State == AudioState::Started) UpdateStarted(deltaTime);
  if (_source) UpdateFades(deltaTime);
  if (_radioPauseLeft && Data.State == AudioState::Started) UpdateRadioPause(deltaTime);
}

// Notices when the clip has ended, and decides what comes next.
void AudioElementModel::UpdateStarted(float deltaTime) {
  // If Data.Duration was set, it counts down the seconds that are left, and the sound stops when it falls below 0. If
  // it wasn't set, it is 0, and the sound plays to its end.
  if (Data.Duration < 0) StopAndDrop();  // the clip then counts as ended below
  if (Data.Duration > 0) Data.Duration -= deltaTime;

  // A clip that doesn't play may also have been stopped by PauseGame, which sets _pausedAt. Or it has ended before, and
  // the pause before the next one isn't over yet (_radioPauseLeft).
  const bool hasEnded = !Data.IsPlaying && !_pausedAt && !_radioPauseLeft;
  if (!hasEnded) return;

  // A Radio is a sound that plays one clip after the other. It chooses its next clip now, and UpdateRadioPause plays it
  // after the pause. Without a pause, the clip begins right here.
  const bool hasNextClip = IsRadio() && _source;
  if (hasNextClip) {
    SelectNewClip();
    _radioPauseLeft = _random.NextFloat(Description().MinDelay, Description().MaxDelay);
  } else {
    FreeSource();
    if (Data.EnableAutoStop && !IsRadio()) Data.State = AudioState::StopAndRemove;
  }

  // A listener of IsEnded may call Play, which starts the sound again and resets _radioPauseLeft. So read
  // _radioPauseLeft only after this call.
  Data.IsEnded.SetValue(true);
  const bool isWithoutPause = _radioPauseLeft == 0.f;  // null if nothing follows, or if Play was called
  if (isWithoutPause) {
    _radioPauseLeft.reset();
    HandleNewClip();
  }
  CompleteOnce(_ended);
}

// A Radio is a sound that plays one clip after the other. This counts down the pause between two of them, and then
// starts the next clip. Update calls it only if _radioPauseLeft has a value.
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
    const float shareLeft = StepFade(_fadeInLeft, deltaTime, Description().FadeInEffect);
    SetVolume(Data.MasterVolume * (1 - shareLeft));
    if (shareLeft == 0) Data.State = AudioState::Started;
  } else if (Data.State == AudioState::StoppedFadeout || Data.State == AudioState::PauseFadeout) {
    const float shareLeft = StepFade(_fadeOutLeft, deltaTime, Description().FadeOutEffect);
    SetVolume(Data.MasterVolume * shareLeft);
    if (shareLeft > 0) return;

    // After PauseFadeout, the element is only silent (None), and can be played again. Otherwise, the AudioGroup that
    // has made the element removes it.
    Data.State = Data.State == AudioState::PauseFadeout ? AudioState::None : AudioState::StopAndRemove;
    _fadeOutLeft = Description().FadeOutEffect.Duration;  // for the next time
  }
}

}  // namespace AudioCore
