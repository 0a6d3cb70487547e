#include "Zendrik.Scripts/Features/Raids/AttackStates.h"

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/Intruders/HeistCharacter.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderLighting.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/Features/Board/Scene/StepSounds.h"
#include "Zendrik.Scripts/Session/Scenes/SceneDescriptions.h"
#include "Zendrik.Scripts/Session/Scopes/ScopesManager.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"

namespace Zendrik::Game {

// Loads the base that the player raids.
class RaidLoader final : public BuilderLoaderBase {
 public:
  RaidLoader(Engine::Scope& session, Shared::IUser& user) : BuilderLoaderBase(session), _user(user) {}

 private:
  const Shared::BuilderDescription& GetBuilderDescription() const override {
    const Shared::BuilderDescription* const base = _user.ReadOnly().Raid.Builder.Value();
    if (!base) throw Framework::InvalidOperationError("The raid has no base.");
    return *base;
  }
  LoadSceneDescription GetSceneDescription(std::string_view scene) const override {
    return SceneDescriptions::GetRaidSceneDescription(scene);
  }

  Shared::IUser& _user;
};

// Loads the base that the player robs in a heist.
class HeistLoader final : public BuilderLoaderBase {
 public:
  HeistLoader(Engine::Scope& session, Shared::IUser& user) : BuilderLoaderBase(session), _user(user) {}

 private:
  const Shared::BuilderDescription& GetBuilderDescription() const override {
    const Shared::BuilderDescription* const base = _user.ReadOnly().HeistUser.Builder.Value();
    return base ? *base : _user.Metadata().Builders.Get("BUILDER_BASE_1");
  }
  LoadSceneDescription GetSceneDescription(std::string_view scene) const override {
    return SceneDescriptions::GetHeistSceneDescription(scene);
  }

  Shared::IUser& _user;
};

RaidSceneProvider::RaidSceneProvider(RaidLoader& loader) : SceneProvider(loader) {}
HeistSceneProvider::HeistSceneProvider(HeistLoader& loader) : SceneProvider(loader) {}

struct RaidSceneRootController : SceneRootController<RaidSceneProvider> {
  using SceneRootController::SceneRootController;
};

struct HeistSceneRootController : SceneRootController<HeistSceneProvider> {
  using SceneRootController::SceneRootController;
};

class RaidState final : public SceneState<RaidSceneProvider> {
 public:
  RaidState(RaidSceneProvider& scene, RaidSceneRootController& root, SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Raid) {}
};

class HeistState final : public SceneState<HeistSceneProvider> {
 public:
  HeistState(HeistSceneProvider& scene, HeistSceneRootController& root, SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Heist) {}
};

// Loads the description of the board's area before an attack begins. It says how the intruder's steps sound.
template <class TScope>
class AttackScopeLoader final : public IScopeLoader<TScope> {
 public:
  explicit AttackScopeLoader(PathAreaViewDescriptionProvider& area) : _area(area) {}
  Awaiter<> ScopeLoadAsync(CancellationToken) override { return _area.Load(); }

 private:
  PathAreaViewDescriptionProvider& _area;
};

// Tells PlayerAudioStepsController about the raider's steps, so that each step is heard.
class RaidCharacterAnimationEventsProvider final : public ICharacterAnimationEventsProvider {
 public:
  RaidCharacterAnimationEventsProvider(RaidSceneProvider& scene, CameraObject& camera)
      : _scene(scene), _camera(camera) {}

  Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const override {
    RaidCharacterHolderMono& holder = *_scene.Root()->CharacterHolder;
    holder.Prepare(_camera);  // puts a raider of the player's gender into CharacterProvider
    const RaidCharacterProviderMono& raider = *holder.CharacterProvider;
    return *raider.Owner().Find<Game::CharacterAnimatedEvents>();
  }

 private:
  RaidSceneProvider& _scene;
  CameraObject& _camera;
};

// Tells PlayerAudioStepsController about the thief's steps in a heist, so that each step is heard.
class HeistCharacterAnimationEventsProvider final : public ICharacterAnimationEventsProvider {
 public:
  explicit HeistCharacterAnimationEventsProvider(HeistSceneProvider& scene) : _scene(scene) {}

  Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const override {
    HeistCharacterHolderMono& holder = *_scene.Root()->HeistCharacterHolder;
    if (!holder.CharacterProvider) holder.Prepare();  // puts a thief of the player's gender into CharacterProvider
    return *holder.CharacterProvider->Owner().Find<Game::CharacterAnimatedEvents>();
  }

 private:
  HeistSceneProvider& _scene;
};

// Gives an attacked base the light that fits the time of day on the board, which the intruder has just left.
void LightForIntruder(const BuilderSceneRoot& base, Shared::IUser& user) {
  const BuilderViewDescription& look = *base.BuilderViewDescription;
  const Shared::TimeOfDay timeOfDay = user.CurrentPath().EnvironmentData.CurrentTimeOfDay();
  const BuilderLandingCustomizationData* const lightOfTime =
      look.GetBuilderCustomizationData(ToLandingZoneDayCycleType(timeOfDay));

  if (lightOfTime) {
    base.LightingDataController->SetLightingData(lightOfTime->GetLightningData());
  } else {
    // The base has no special light for this time of day, so show it in the light in which its owner sees it. (`Min` is
    // only about the fog, which changes with the height of the camera.)
    const LightingData& lightOfOwner = look.BuilderCustomizationData->DefaultData.MinLightingData;
    base.LightingDataController->SetLightingData(lightOfOwner);
  }
}

const Services<RaidLoader, RaidSceneProvider, RaidSceneRootController, RaidState, AttackScopeLoader<RaidInstaller>,
               RaidCharacterAnimationEventsProvider, PlayerAudioStepsController<RaidState>, HeistLoader,
               HeistSceneProvider, HeistSceneRootController, HeistState, AttackScopeLoader<HeistInstaller>,
               HeistCharacterAnimationEventsProvider, PlayerAudioStepsController<HeistState>>
    services;

}  // namespace Zendrik::Game
