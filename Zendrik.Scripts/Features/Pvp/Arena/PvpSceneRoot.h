#pragma once

#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

class CameraTweener;
struct GraphicsContainerMono;
class PvpCameraMonoSystem;
class UserCharacterMono;

// The top of an arena's template.
struct PvpChunkContainer : ChunkContainer {
  Ref<Engine::Object> My, Other;  // where the two stand
  Ref<Engine::Object> AirdropUIRoot;
  Ref<CameraTweener> StartCameraTweener;  // from the airdrop to the two; may be absent
  // Each goes on with its default clip for as long as the two are here.
  std::vector<Ref<Engine::Animation>> Ambience;

  static void DeclareFields(Framework::Fields<PvpChunkContainer> fields);
};

struct PvpAnimationParameters : Engine::DataAsset, IAnimationParameters {
  static void DeclareFields(Framework::Fields<PvpAnimationParameters> fields);
};

// Seconds before and after a duel.
struct AnimationDelays {
  float StartCombat = 2, CompleteCombat = 2;

  static constexpr Members<&AnimationDelays::StartCombat, &AnimationDelays::CompleteCombat> DeclareFields;
};

struct PvpPathData {
  Ref<PathAreaViewDescription> AreaView;
  Ref<PvpChunkContainer> Chunk;
  LandingZoneDayCycleType DayCycleType = LandingZoneDayCycleType::Day;
};

// The top of "PvpScene": an arena of the area that the player is in, and the two who meet there.
class PvpSceneRoot : public SceneRoot {
 public:
  Ref<UserCharacterMono> CharacterSelf, CharacterOther;
  Ref<PvpAnimationParameters> AnimationParameters;
  AnimationDelays AnimationDelaysConfig;
  Ref<PvpCameraMonoSystem> CameraSystem;
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;
  Ref<Engine::Object> Land, WeatherRoot;

  PvpPathData Data;
  const std::shared_ptr<ParallelScenario> Animations = std::make_shared<ParallelScenario>();  // of the arena itself

  // The loader holds the templates.
  Framework::Awaiter<> InitPvpChunk(AssetManagement::AssetLoader<Engine::Object>& loader,
                                    Ref<PathAreaViewDescription> area, LandingZoneDayCycleType dayCycleType);
  // On their marks, eye to eye.
  void InitCharacters() const;
  // The area's light, with what it has for duels on top.
  void ApplyLighting() const;
  void Activate(const SceneStage& stage) override;

  static void DeclareFields(Framework::Fields<PvpSceneRoot> fields);

 protected:
  ICameraPositionContext* AttachedCameraSystem() const override;
};

}  // namespace Zendrik::Game
