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

// The root component of an arena's template. The arena is the place where the player meets another survivor.
struct PvpChunkContainer : ChunkContainer {
  Ref<Engine::Object> My, Other;          // where the player's character stands, and where the opponent's does
  Ref<Engine::Object> AirdropUIRoot;      // where the reel with prizes is shown
  Ref<CameraTweener> StartCameraTweener;  // moves the camera back from the reel to see both characters; may be null
  // Each plays its default clip for as long as the arena is open.
  std::vector<Ref<Engine::Animation>> Ambience;

  static void DeclareFields(Framework::Fields<PvpChunkContainer> fields);
};

// How fast the characters act in a duel.
struct PvpAnimationParameters : Engine::DataAsset, IAnimationParameters {
  static void DeclareFields(Framework::Fields<PvpAnimationParameters> fields);
};

// How many seconds pass before a duel begins, and after it has ended.
struct AnimationDelays {
  float StartCombat = 2, CompleteCombat = 2;

  static constexpr Members<&AnimationDelays::StartCombat, &AnimationDelays::CompleteCombat> DeclareFields;
};

// What the arena was made from.
struct PvpPathData {
  Ref<PathAreaViewDescription> AreaView;
  Ref<PvpChunkContainer> Chunk;
  LandingZoneDayCycleType DayCycleType = LandingZoneDayCycleType::Day;
};

class PvpSceneRoot : public SceneRoot {
 public:
  Ref<UserCharacterMono> CharacterSelf, CharacterOther;
  Ref<PvpAnimationParameters> AnimationParameters;
  AnimationDelays AnimationDelaysConfig;
  Ref<PvpCameraMonoSystem> CameraSystem;
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;
  Ref<Engine::Object> Land, WeatherRoot;

  PvpPathData Data;
  // PvpAnimationsController plays these animations, such as the arena's crows.
  const std::shared_ptr<ParallelScenario> Animations = std::make_shared<ParallelScenario>();

  // `loader` must live as long as the arena, because it holds the arena's assets.
  Framework::Awaiter<> InitPvpChunk(AssetManagement::AssetLoader<Engine::Object>& loader,
                                    Ref<PathAreaViewDescription> area, LandingZoneDayCycleType dayCycleType);
  void InitCharacters() const;
  void ApplyLighting() const;
  void Activate(const SceneStage& stage) override;

  static void DeclareFields(Framework::Fields<PvpSceneRoot> fields);

 protected:
  ICameraPositionContext* AttachedCameraSystem() const override;
};

}  // namespace Zendrik::Game
