#include "Zendrik.Scripts/Features/Music/AudioBackgroundController.h"

#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<AudioBackgroundController> services;

}  // namespace

// The music changes whenever the player goes to another part of the game, such as the base, or to another location.
// Each location has a path of its own.
void AudioBackgroundController::Start() {
  if (!_audio.Model()) return;
  // All music and background sounds are played in this group, so that they can be stopped together.
  _group = &_audio.Model()->AudioGroups.CreateGroup(/*indestructible=*/false);
  _stateChanges = _states.OnGameStateChange.Listen(Framework::On<&AudioBackgroundController::OnStateChanged>(this));
  _path.emplace(
      _user.CurrentPath().PathData, [this] { _loading.Start(OnPathChanged()); },
      Shared::DataObserverOptions::CallOnCreate);
}

void AudioBackgroundController::Dispose() {
  _stateChanges = {};
  _path.reset();
  _loading.Stop();

  // If the audio engine (Model) has been closed before, the group is already gone.
  if (_group && _audio.Model()) _audio.Model()->AudioGroups.RemoveGroup(*_group);
  _group = nullptr;
}

Awaiter<> AudioBackgroundController::OnPathChanged() {
  const Shared::PathDescription* const path = _user.CurrentPath().PathData.Value();
  if (!path) co_return;
  const auto area = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<PathAreaViewDescription>(path->PathArea);
  _areaAudioKey = area->AudioKey;
  ViewDescriptionManager::Release(area);
  TryStartNewBackgroundMusic();
}

// Called when the player has gone to another part of the game, such as the base.
void AudioBackgroundController::OnStateChanged(IState*, IState& next) {
  if (_state == &next) return;
  _state = &next;

  // If the scene of the new place isn't loaded (usually, it is), there is no music until the player goes somewhere
  // else.
  const ISceneProvider* const scene = next.AnySceneProvider();
  const bool isSceneMissing = scene && !scene->IsSceneLoaded().Value();
  if (isSceneMissing) {
    _group->StopImmediately();
    return;
  }
  _group->Stop();  // the old music fades out
  TryStartNewBackgroundMusic();
}

void AudioBackgroundController::TryStartNewBackgroundMusic() {
  if (!_state) return;
  if (_state->Is<PathState>() || _state->Is<PvpState>()) {
    PlaySoundsOfLocation();
  } else {
    PlaySoundsOfBaseOrMap();
  }
}

void AudioBackgroundController::PlaySoundsOfLocation() {
  if (_areaAudioKey.empty()) return;
  const PathAreaAudioDescription& area = _audio.References.PathAreaAudioDescriptions.Get(_areaAudioKey);
  if (_state->Is<PathState>()) {
    Play({area.MusicEnvironment, area.AmbientEnvironment});
  } else {  // in the arena, where the player meets another survivor
    Play({area.PvpAmbientEnvironment});
  }
}

// In other places, such as the inventory, no new sounds start.
void AudioBackgroundController::PlaySoundsOfBaseOrMap() {
  const BuilderAudioDescription* const base = _base.BuilderAudio();
  if (!base) return;  // as long as no base is loaded, nothing starts, not even on the map
  if (_state->Is<BuilderState>()) Play({base->BuilderMusicEnvironment, base->BuilderAmbientEnvironment});
  if (_state->Is<RaidState>()) Play({base->RaidAmbientEnvironment});
  if (_state->Is<HeistState>()) Play({base->HeistMusicEnvironment, base->HeistAmbientEnvironment});
  if (_state->Is<GlobalMapState>()) Play({_audio.References.AdditionalMusicAudioDescription.GlobalMapMusicTheme});
}

// Plays exactly these sounds: those that are already playing go on, and all others fade out.
void AudioBackgroundController::Play(std::initializer_list<std::string_view> keys) {
  using enum AudioCore::AudioState;
  std::vector<std::string_view> missing = keys;
  for (const auto& element : _group->Elements()) {
    const bool isFadingOut = element->Data.State == StoppedFadeout || element->Data.State == StopAndRemove;
    if (isFadingOut) continue;

    // If this sound is one of `keys`, it goes on, and needn't be started below.
    const bool isWanted = std::erase(missing, element->Key()) > 0;
    if (!isWanted) element->Stop(/*immediately=*/false);
  }
  for (const std::string_view key : missing) _group->CreateFromGuid(key, /*isAutoStop=*/true);
}

}  // namespace Zendrik::Game
