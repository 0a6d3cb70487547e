/*
 * Turns the DialogSound signals of the screen context into sounds. Listening starts when the
 * session scope loads and lasts until Dispose. For each signal the key is looked up in the audio
 * manager's descriptions, and the entry found gives one sound for showing and one for hiding.
 */
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Plays the sounds of screens that open and close.
class ViewModelCollectionAudioController : public IScopeLoader<SessionInstaller>, public IDisposable {
 public:
  ViewModelCollectionAudioController(ScreenContext& screens, AudioManager* audio) : _screens(screens), _audio(audio) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _sounds = _screens.DialogSound.Listen(Framework::On<&ViewModelCollectionAudioController::TryPlaySound>(this));
    return Framework::ToAsync();
  }
  // Replacing the subscription with an empty one ends the listening, so that no signal reaches
  // this object after it is disposed.
  void Dispose() override { _sounds = {}; }

 private:
  // `key` names a pair of sounds, one for showing and one for hiding the screen.
  void TryPlaySound(const std::string& key, bool isShow) const {
    if (key.empty()) return Engine::Logger::LogWarning("AudioContainerKey is null or empty!");
    if (!_audio) return Engine::Logger::LogWarning("AudioManager is null. Cannot play sound - `" + key + "`!");

    const DialogAudioDescription* const sounds = _audio->References.DialogAudioDescriptions.TryGet(key);
    if (!sounds) return Engine::Logger::LogWarning("DialogAudioDescription not found for key - " + key);
    const SoundField& sound = isShow ? sounds->ShowSound : sounds->HideSound;
    // An entry may fill in just one of its two sounds. The empty one is skipped without a warning.
    if (!sound.IsEmpty()) _audio->Play(AudioGroupType::Dialogs, sound);
  }

  ScreenContext& _screens;
  AudioManager* _audio;
  Framework::Subscription _sounds;
};

namespace {

const Services<ViewModelCollectionAudioController> services;

}  // namespace
}  // namespace Zendrik::Game
