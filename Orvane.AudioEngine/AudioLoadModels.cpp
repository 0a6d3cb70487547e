#include "Orvane.AudioEngine/AudioLoadModels.h"

#include <fmt/format.h>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Content/Assets.h"
#include "Engine/Log/Logger.h"

namespace AudioCore {

namespace {

// A broken clip isn't logged as an exception, because that would stop the game, which can go on without a sound.
void ReportBrokenClip(const std::string& text) {
  Engine::Log::Warning(text);
  Engine::Logger::SendCrashReport(std::make_exception_ptr(Framework::Error(text)));
}

}  // namespace

AudioDebugModel::AudioDebugModel() : _emptyClip(Engine::AudioClip::Silent("EmptyAudioClip", 22050, 1, 44100)) {}

AudioDebugModel::~AudioDebugModel() = default;

Engine::AudioClip& AudioDebugModel::ProcessLoadFailure(std::string_view key) {
  if (!_onceLoggedLoadFailure) {
    _onceLoggedLoadFailure = true;
    ReportBrokenClip(fmt::format("[AUDIO ENGINE]: corrupted audio clips in asset {}", key));
  }
  return *_emptyClip;  // silence, in place of the broken clip
}

Engine::AudioClip& AudioDebugModel::ProcessPlayFailure(std::string_view key) {
  if (!_onceLoggedPlayingFailure) {
    _onceLoggedPlayingFailure = true;
    ReportBrokenClip(fmt::format("[AUDIO ENGINE]: corrupted audio clips on HandleNewClip: `{}`", key));
  }
  return *_emptyClip;  // silence, in place of the broken clip
}

AudioLoadModel::AudioLoadModel(std::string key, AudioDebugModel& debug)
    : Key(std::move(key)), _debug(debug), _element(Engine::Assets::Current().Load<AudioElement>(Key)) {
  if (_element.IsDone()) {
    OnLoaded();
  } else {
    _loading = _element.Completed().Listen(Framework::On<&AudioLoadModel::OnLoaded>(this));
  }
}

// The description of the sound and all its clips are loaded, or there is no such sound.
void AudioLoadModel::OnLoaded() {
  Description = _element.Result();
  if (!Description) return;  // HasFailed tells this to those who wait for the sound

  const bool hasOneClip = Description->AssetState == AudioElementAssetState::Simple;
  AudioClips = hasOneClip ? std::vector{Description->AssetReference} : Description->AssetReferences;
  for (Engine::Ref<Engine::AudioClip>& clip : AudioClips) {
    if (!clip) clip = _debug.ProcessLoadFailure(Key);  // a short silence in place of a broken clip
  }
  IsLoaded.SetValue(true);
}

std::shared_ptr<AudioLoadModel> AudioLoadModels::Load(std::string_view key) {
  // The map only remembers the sounds, but doesn't keep them in memory. A sound that nobody uses any more is unloaded,
  // and has to be loaded again.
  std::weak_ptr<AudioLoadModel>& known = _models[std::string(key)];
  std::shared_ptr<AudioLoadModel> model = known.lock();
  if (!model) {
    model = std::make_shared<AudioLoadModel>(std::string(key), _debug);
    known = model;
  }
  return model;
}

long AudioLoadModels::UseCount(std::string_view key) const {
  const auto found = _models.find(key);
  return found == _models.end() ? 0 : found->second.use_count();
}

}  // namespace AudioCore
