#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/AreaLook.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/World/Characters/CharacterLandingEffects.h"

// What the board of an area is made from.
namespace Zendrik::Game {

// One variant of a chunk. It can follow an exit whose OutIndex is its InIndex.
struct ChunkData {
  TemplateReference AssetReferenceChunk;
  int InIndex = 0;
  std::vector<int> OutIndex{0};  // for each exit

  using Self = ChunkData;
  static constexpr Members<&Self::AssetReferenceChunk, &Self::InIndex, &Self::OutIndex> DeclareFields;
};

struct ChunkDescription {
  std::vector<Game::ChunkData> ChunkData;

  static constexpr Members<&ChunkDescription::ChunkData> DeclareFields;
};

// What may stand at the placeholders of one name.
struct Props {
  std::string NamePosition;
  std::vector<TemplateReference> ReferencePropsObject;
  bool NothingToSpawn = false;  // every other one stays empty
  std::string Name;             // for people

  using Self = Props;
  static constexpr Members<&Self::NamePosition, &Self::ReferencePropsObject, &Self::NothingToSpawn, &Self::Name>
      DeclareFields;
};

struct DescriptionSpawnProps : DataAsset {
  std::vector<Game::Props> Props;

  static constexpr Members<&DescriptionSpawnProps::Props> DeclareFields;
};

struct LandingZoneGenerationRules : DataAsset {
  std::vector<ChunkDescription> ChunkDescriptions;  // in the order of ChunkType
  Ref<Game::DescriptionSpawnProps> DescriptionSpawnProps;
  std::vector<LookOfDayCycle<CustomizationChunkData>> CustomizationChunkDataContainers;
  std::vector<TemplateReference> PvpChunk;
  Ref<Game::DescriptionSpawnProps> DescriptionSpawnPvpProps;
  Ref<Game::CharacterLandingEffects> CharacterLandingEffects;

  using Self = LandingZoneGenerationRules;
  static constexpr Members<&Self::ChunkDescriptions, &Self::DescriptionSpawnProps,
                           &Self::CustomizationChunkDataContainers, &Self::PvpChunk, &Self::DescriptionSpawnPvpProps,
                           &Self::CharacterLandingEffects>
      DeclareFields;
};

}  // namespace Zendrik::Game
