/*
 * Builds the arena for a duel, places both characters in it and lights it. InitPvpChunk has to
 * come first: it loads a template and its props, and fills Data. The other steps depend on Data,
 * InitCharacters for the places of the characters and ApplyLighting for the area's light. The
 * arena's animations are only collected here; PvpAnimationsController starts them later.
 */
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpSceneRoot.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Common/Random/CustomRandom.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Cameras/CameraTweener.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<PvpSceneRoot, PvpChunkContainer, PvpAnimationParameters> classes;

// These props are destroyed together with the arena.
class PvpPropsGenerator final : public IPropsGenerator {
 public:
  explicit PvpPropsGenerator(Engine::Object& root) : _root(root) {}

 private:
  // Returns a copy of the prop that doesn't belong to a pool.
  PooledObject GetPoolObject(Engine::Object& prop) override { return {_root.AddChild(prop.Clone()), {}}; }

  Engine::Object& _root;
};

// Only the position is taken from `place`. The direction is set in InitCharacters, when both
// characters stand where they belong.
void InitCharacter(Engine::Object& place, UserCharacterMono& character, bool isSelfCharacter) {
  character.PreparePvp(isSelfCharacter);
  character.SetWeaponEnabled(/*isEnabled=*/true, /*isInventory=*/false);
  character.Init();
  character.LandingObjectTransform().SetPosition(place.Position());
}

}  // namespace

void PvpChunkContainer::DeclareFields(Framework::Fields<PvpChunkContainer> fields) {
  using Self = PvpChunkContainer;
  MembersAfter<ChunkContainer, &Self::My, &Self::Other, &Self::AirdropUIRoot, &Self::StartCameraTweener,
               &Self::Ambience>()(fields);
}

void PvpAnimationParameters::DeclareFields(Framework::Fields<PvpAnimationParameters> fields) {
  fields("TimeRate", &PvpAnimationParameters::TimeRate);
  fields("DistanceRate", &PvpAnimationParameters::DistanceRate);
}

void PvpSceneRoot::DeclareFields(Framework::Fields<PvpSceneRoot> fields) {
  using Self = PvpSceneRoot;
  // The function of the same name in SceneRoot is hidden by this one, so the fields of the base
  // have to be declared by this call.
  SceneRoot::DeclareFields(fields);
  Members<&Self::CharacterSelf, &Self::CharacterOther, &Self::AnimationParameters, &Self::AnimationDelaysConfig,
          &Self::CameraSystem, &Self::GraphicsContainerMono, &Self::Land, &Self::WeatherRoot>()(fields);
}

// Builds the place where the player meets an opponent: one of the area's arenas, chosen at random.
Framework::Awaiter<> PvpSceneRoot::InitPvpChunk(AssetManagement::AssetLoader<Engine::Object>& loader,
                                                Ref<PathAreaViewDescription> area,
                                                LandingZoneDayCycleType dayCycleType) {
  const Ref<LandingZoneGenerationRules> rules = area->Rules;
  // The index must stay below the size: with 3 arenas, 0 to 2 are valid, and `at` throws an
  // exception for 3.
  const TemplateReference chosen = rules->PvpChunk.at(CustomRandom::Range(0, static_cast<int>(rules->PvpChunk.size())));
  const Ref<Engine::Object> arena = co_await loader.LoadAssetAsync(chosen);
  std::vector<LoadedProps> props = co_await LoadProps(rules->DescriptionSpawnPvpProps->Props, loader);
  // Nothing has been added to the scene yet, so there is nothing to undo. Going on would use the
  // members of a destroyed object.
  if (IsDestroyed()) co_return;  // the scene was closed in the meantime

  // The loaded object is a template. Its clone goes under Land, and Data points to the clone, so
  // the steps below change this arena alone.
  Data = {.AreaView = area,
          .Chunk = Land->AddChild(arena->Clone()).Find<PvpChunkContainer>(),
          .DayCycleType = dayCycleType};
  PvpChunkContainer& chunk = *Data.Chunk;
  if (chunk.Grass) chunk.Grass->Init();

  PvpPropsGenerator generator(chunk.Owner());
  generator.Init(std::move(props));
  for (const Placeholder& placeholder : chunk.PlaceholdersProps) {
    // If no prop is found for the name, the placeholder stays as it is, and the loop goes on with
    // the next one.
    if (Engine::Object* prop = generator.GenerateProps(placeholder.Name)) {
      generator.ReplaceObject(placeholder, *prop, chunk.Owner());
    } else {
      Engine::Logger::Log("CONTENT: Не нашёл пропсы для " + placeholder.Name);
    }
  }

  if (const auto* look = area->GetCustomizationChunkData(dayCycleType))
    ChunkMaterialSystem::ApplyCustomizationToChunk(chunk, *look);

  // An empty name means the default clip.
  for (const auto& animation : chunk.Ambience) {
    Animations->Add<PlayAnimationScenario>(animation, /*clipName=*/"", /*needWait=*/false);
  }

  // Puts the camera where its move begins, without starting the move.
  if (chunk.StartCameraTweener) chunk.StartCameraTweener->ApplyStartState(*CameraSystem);
}

void PvpSceneRoot::InitCharacters() const {
  InitCharacter(*Data.Chunk->My, *CharacterSelf, /*isSelfCharacter=*/true);
  InitCharacter(*Data.Chunk->Other, *CharacterOther, /*isSelfCharacter=*/false);
  // Both characters must have been placed by now. If the first one turned before the second was
  // placed, it would look at the spot where the second stood before.
  CharacterSelf->LookTo(CharacterOther->GetPosition());
  CharacterOther->LookTo(CharacterSelf->GetPosition());
}

// For duels, an area can change some of its light (LightingDataPVP).
void PvpSceneRoot::ApplyLighting() const {
  // The time of day is the one that was stored when the arena was built. If the area has no look
  // for it, the light stays as it is.
  const CustomizationChunkData* const look = Data.AreaView->GetCustomizationChunkData(Data.DayCycleType);
  if (!look) return;
  const LightingData lighting =
      SceneLightingSystem::CreateMergedLightingData(look->LightingData, look->LightingDataPVP);
  SceneLightingSystem::ApplyLightingToScene(lighting, Engine::Camera::Main(), GraphicsContainerMono->MainLight.Get(),
                                            GraphicsContainerMono->Volume.Get());
}

void PvpSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  ApplyLighting();
}

ICameraPositionContext* PvpSceneRoot::AttachedCameraSystem() const {
  return CameraSystem.Get();
}

}  // namespace Zendrik::Game
