#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Environment/EnvironmentController.h"
#include "Zendrik.Scripts/Features/Board/Scene/StepSounds.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

// Gives the arena the light and the weather that the board has.
class PvpEnvironmentController final : public EnvironmentController, public IStateActivatable<PvpState> {
 public:
  PvpEnvironmentController(Shared::IUser& user, PvpSceneProvider& arena, PathSceneProvider& board, CameraObject& camera,
                           PathAreaViewDescriptionProvider& area)
      : EnvironmentController(user, board, camera, area), _arena(arena) {}

  // The arena is destroyed, and the board sets its own light again, so nothing has to be undone.
  void StateDeactivate() override {}

 private:
  Engine::Object& WeatherRoot() const override { return *_arena.Root()->WeatherRoot; }

  // Lights the arena for the present time of day. `look` says how the board looks then, and whether it is so dark that
  // the characters need lamps. The function is named after the board (the "landing scene"), for which it was made.
  void SetLightningDataToLandingScene(const CustomizationChunkData& look) override {
    const PvpSceneRoot& root = *_arena.Root();
    const bool needsLamps = look.LightingData.IsAdditionalCharacterLightNeeded;
    for (const auto& character : {root.CharacterSelf, root.CharacterOther}) {
      character->AdditionalLightObjectsContainer->SetObjectActive(needsLamps);
    }
    root.ApplyLighting();  // the arena finds the light for this time of day by itself
  }

  PvpSceneProvider& _arena;
};

// Makes the steps of the player's character heard in the arena.
class PvpCharacterAnimationEventsProvider final : public ICharacterAnimationEventsProvider {
 public:
  explicit PvpCharacterAnimationEventsProvider(PvpSceneProvider& scene) : _scene(scene) {}

  Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const override {
    return *_scene.Root()->CharacterSelf->CharacterAnimationMono().CharacterAnimatedEvents;
  }

 private:
  PvpSceneProvider& _scene;
};

// Plays the arena's own animations, such as its crows, while the player is there.
class PvpAnimationsController final : public IStateActivatable<PvpState>, public IStateTickable<PvpState> {
 public:
  explicit PvpAnimationsController(PvpSceneProvider& scene) : _scene(scene) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _animations = _scene.Root()->Animations;
    _animations->Start();
    co_return;
  }
  void StateTick() override {
    if (_animations) _animations->EvaluateTick();
  }
  void StateDeactivate() override {
    const auto animations = std::exchange(_animations, nullptr);
    if (animations) animations->ForceDestroy();
  }

 private:
  PvpSceneProvider& _scene;
  std::shared_ptr<ParallelScenario> _animations;
};

class PvpAudioController final : public IStateActivatable<PvpState> {
 public:
  PvpAudioController(AudioManager& audio, PvpSceneProvider& scene) : _audio(audio), _scene(scene) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const AudioReferences& sounds = _audio.References;

    // Load the background sound of the area and the alarm. StateDeactivate unloads what _singleSounds lists.
    const auto& areaSounds = sounds.PathAreaAudioDescriptions.Get(_scene.Root()->Data.AreaView->AudioKey);
    _singleSounds = {areaSounds.PvpAmbientEnvironment.Key, sounds.UniversalRewardAudioDescription.ShowPvpNotify.Key};
    for (const std::string& key : _singleSounds) Forget(_audio.Preload(key));

    Forget(_audio.Preload(sounds.PvpAudioDescription));
    co_return;
  }

  void StateDeactivate() override {
    if (_singleSounds.empty()) return;  // nothing has been loaded
    for (const std::string& key : std::exchange(_singleSounds, {})) _audio.Free(key);
    _audio.Free(_audio.References.PvpAudioDescription);
  }

 private:
  AudioManager& _audio;
  PvpSceneProvider& _scene;
  std::vector<std::string> _singleSounds;  // the keys of the single sounds that are loaded; empty outside the arena
};

const Services<PvpEnvironmentController, PvpCharacterAnimationEventsProvider, PlayerAudioStepsController<PvpState>,
               PvpAnimationsController, PvpAudioController>
    services;

}  // namespace Zendrik::Game
