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

void AudioBackgroundController::Start() {
  if (!_audio.Model()) return;
  _group = &_audio.Model()->AudioGroups.CreateGroup(false);
  _stateChanges = _states.OnGameStateChange.Listen(Framework::On<&AudioBackgroundController::OnStateChanged>(this));
  _path.emplace(
      _user.CurrentPath().PathData, [this] { _loading.Start(OnPathChanged()); },
      Shared::DataObserverOptions::CallOnCreate);
}

void AudioBackgroundController::Dispose() {
  _stateChanges = {};
  _path.reset();
  _loading.Stop();
  if (_group && _audio.Model()) _audio.Model()->AudioGroups.RemoveGroup(*_group);
  _group = nullptr;
}

Awaiter<> AudioBackgroundController::OnPathChanged() {
  const Shared::PathDescription* const path = _user.CurrentPath().PathData.Value();
  if (!path) co_return;
  const auto area = co_await ViewDescriptionManager::GetViewDescription<PathAreaViewDescription>(path->PathArea);
  _areaAudioKey = area ? area->AudioKey : "";
  ViewDescriptionManager::Release(area);
  TryStartNewBackgroundMusic();
}

void AudioBackgroundController::OnStateChanged(IState*, IState& next) {
  if (std::exchange(_state, &next) == &next) return;
  const ISceneProvider* const scene = next.AnySceneProvider();
  if (scene && !scene->IsSceneLoaded().Value()) return _group->StopImmediately();
  _group->Stop();
  TryStartNewBackgroundMusic();
}

void AudioBackgroundController::TryStartNewBackgroundMusic() {
  if (!_state) return;
  if (_state->Is<PathState>() || _state->Is<PvpState>()) {
    if (_areaAudioKey.empty()) return;
    const PathAreaAudioDescription& area = _audio.References.PathAreaAudioDescriptions.Get(_areaAudioKey);
    return _state->Is<PathState>() ? Play({area.MusicEnvironment, area.AmbientEnvironment})
                                   : Play({area.PvpAmbientEnvironment});
  }
  const BuilderAudioDescription* const base = _base.BuilderAudio();
  if (!base) return;
  if (_state->Is<BuilderState>()) Play({base->BuilderMusicEnvironment, base->BuilderAmbientEnvironment});
  if (_state->Is<RaidState>()) Play({base->RaidAmbientEnvironment});
  if (_state->Is<HeistState>()) Play({base->HeistMusicEnvironment, base->HeistAmbientEnvironment});
  if (_state->Is<GlobalMapState>()) Play({_audio.References.AdditionalMusicAudioDescription.GlobalMapMusicTheme});
}

// Of what plays already, the wanted goes on and the rest fades: two tunes never stay on top of each other.
void AudioBackgroundController::Play(std::initializer_list<std::string_view> keys) {
  using enum AudioCore::AudioState;
  std::vector<std::string_view> missing = keys;
  for (const auto& element : _group->Elements()) {
    const bool isLeaving = element->Data.State == StoppedFadeout || element->Data.State == StopAndRemove;
    if (!isLeaving && std::erase(missing, element->Key()) == 0) element->Stop(false);
  }
  for (const std::string_view key : missing) _group->CreateFromGuid(key, true);
}

}  // namespace Zendrik::Game
