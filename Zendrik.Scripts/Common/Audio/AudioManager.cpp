#include "Zendrik.Scripts/Common/Audio/AudioManager.h"

#include <map>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/ClientDebug.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.AudioEngine/AnimationParams.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Zendrik.Scripts/Common/Audio/ButtonParams.h"
#include "Zendrik.Scripts/Common/Audio/TweenParams.h"

namespace Zendrik::Game {

using AudioCore::AudioGroup;
using Framework::Awaiter;

namespace {

const Engine::Services<AudioManager> services;

class PauseController {
 public:
  explicit PauseController(AudioCore::AudioGroupsModel& groups)
      : _groups(groups),
        _pauses(Engine::Application::Current().PauseChanged.Listen(Framework::On<&PauseController::OnPause>(this))) {}

 private:
  void OnPause(bool isPaused) {
    _resuming.Stop();  // the player may leave again while Resume waits for the next frame
    if (isPaused) {
      _groups.PauseGame();
    } else {
      _resuming.Start(Resume());
    }
  }
  Awaiter<> Resume() {
    co_await Engine::NextFrame();
    _groups.UnPauseGame();
  }

  AudioCore::AudioGroupsModel& _groups;
  Framework::Tasks _resuming;
  Framework::Subscription _pauses;
};

// The coroutine keeps the sound alive, so it also completes if Free is called meanwhile.
Awaiter<> WaitUntilLoaded(std::shared_ptr<AudioCore::AudioLoadModel> sound) {
  co_await sound->Settled();
}

}  // namespace

// What exists only between Init and Dispose.
struct AudioManager::Running {
  explicit Running(AudioCore::AudioContainer& container) : Model(container) {}

  AudioCore::BaseAudioModel Model;
  AudioGroup& UiGroup = Model.AudioGroups.CreateGroup(true);
  PauseController Pause{Model.AudioGroups};
  AudioCore::AnimationParamsRegistrarController Animations{Model, Model.AudioGroups.CreateGroup(true)};
  ButtonParamsRegistrarController Buttons{UiGroup};
  TweenParamsRegistrarController Tweens{UiGroup};
  std::map<AudioGroupType, AudioGroup*> Groups;
  // A sound that was preloaded twice is here twice.
  std::multimap<std::string, std::shared_ptr<AudioCore::AudioLoadModel>, std::less<>> Preloaded;
  Framework::Tasks Loading;
};

AudioManager::AudioManager(AudioReferences& references) : References(references) {}

AudioManager::~AudioManager() {
  Dispose();
}

Awaiter<> AudioManager::Init(float soundVolume, float musicVolume, AudioCore::AudioContainer& container) {
  if (_running) co_return;
  _running = std::make_unique<Running>(container);
  SetVolumes(soundVolume, musicVolume);

  // From now on, animations, buttons and tweens play the sounds that JSON files name for them.
  _running->Animations.Activate();
  _running->Buttons.Activate();
  _running->Tweens.Activate();
  co_await _running->Loading.Own(References.Load());  // the keys of the sounds
}

void AudioManager::Update(float deltaTime) {
  if (_running) _running->Model.Update(deltaTime);
}

void AudioManager::Dispose() {
  // _running is null from here on, so functions that are called while the engine is being destroyed do nothing.
  const std::unique_ptr<Running> running = std::move(_running);
  if (running && running->Model.Listener) running->Model.Listener->SetZero();
}

AudioCore::BaseAudioModel* AudioManager::Model() const {
  return _running ? &_running->Model : nullptr;
}

void AudioManager::SetVolumes(float soundVolume, float musicVolume) {
  if (!_running) return;
  _running->Model.MixersModel.ChangeGroupVolume(AudioCore::AudioElementType::Music, musicVolume);
  _running->Model.MixersModel.ChangeGroupVolume(AudioCore::AudioElementType::Sound, soundVolume);
}

void AudioManager::PlayAtPosition(AudioGroupType group, std::string_view key, const Engine::Vector3& position,
                                  float delay, bool autoStop) {
  Framework::Forget(Start(group, key, position, delay, autoStop));
}

Awaiter<> AudioManager::PlayAsync(AudioGroupType group, std::string_view key, bool autoStop) {
  return Start(group, key, {}, 0, autoStop);
}

// All sounds of a group can be stopped together. With `autoStop`, a sound leaves its group as soon as it has ended.
Awaiter<> AudioManager::Start(AudioGroupType type, std::string_view key, Engine::Vector3 position, float delay,
                              bool autoStop) {
  if (key.empty()) co_return Engine::ClientDebug::Client.LogError("Try to play sound with null or empty audio key!");
  if (!_running) co_return;  // the sounds haven't been started yet, or the game is ending

  // The position 0, 0, 0 means that the sound has no place in the world.
  const bool isAtOrigin = Engine::Dot(position, position) < 1e-10f;
  const auto place = isAtOrigin ? std::nullopt : std::optional(position);

  // A group gets the place of its first sound, and stays when its sounds have ended (`indestructible`).
  AudioGroup*& group = _running->Groups[type];
  if (!group) group = &_running->Model.AudioGroups.CreateGroup(/*indestructible=*/true, place);
  const AudioGroup::Element element = group->CreateFromGuid(key, autoStop, {.Position = place, .Delay = delay});
  co_await element->Ready();
  element->Play();
  co_await element->Ended();
}

void AudioManager::Stop(AudioGroupType group) {
  if (!_running || !_running->Groups.contains(group)) return;
  _running->Groups[group]->Stop();
  // Stop lets some sounds fade out. Take them out of the group, so that they fade out even if the group is paused.
  _running->Groups[group]->Clear();
}

void AudioManager::StopAll() {
  if (!_running) return;
  for (const auto& [type, group] : _running->Groups) Stop(type);
}

void AudioManager::Stop(AudioGroupType group, std::string_view key) {
  if (_running && _running->Groups.contains(group)) _running->Groups[group]->Stop(key);
}

void AudioManager::PauseGame() {
  if (!_running) return;
  for (const auto& [type, group] : _running->Groups) group->PauseGame();
}

void AudioManager::UnPauseGame() {
  if (!_running) return;
  for (const auto& [type, group] : _running->Groups) group->UnPauseGame();
}

Awaiter<> AudioManager::Preload(std::string_view key) {
  if (!_running || key.empty()) co_return;
  const auto sound = _running->Preloaded.emplace(key, _running->Model.AudioLoadModel.Load(key))->second;
  co_await _running->Loading.Own(WaitUntilLoaded(sound));
}

Awaiter<> AudioManager::Preload(const IPreloadAssetGuidsProvider& sounds) {
  // Start all loads before waiting for the first one, so that they run at the same time.
  std::vector<Awaiter<>> loads;
  for (const std::string& key : sounds.Elements()) loads.push_back(Preload(key));
  for (const Awaiter<>& load : loads) co_await load;
}

// Undoes one call of Preload.
void AudioManager::Free(std::string_view key) {
  if (!_running) return;
  const auto sound = _running->Preloaded.find(key);
  if (sound != _running->Preloaded.end()) _running->Preloaded.erase(sound);
}

void AudioManager::Free(const IPreloadAssetGuidsProvider& sounds) {
  for (const std::string& key : sounds.Elements()) Free(key);
}

}  // namespace Zendrik::Game
