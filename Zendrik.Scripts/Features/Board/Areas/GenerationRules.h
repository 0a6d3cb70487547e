#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/AreaLook.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/World/Characters/CharacterLandingEffects.h"

// The board of an area is built from pieces of road, called chunks, and from the props that stand beside the road.
namespace Zendrik::Game {

// One variant of a chunk. Chunk B fits after chunk A if B's InIndex equals A's OutIndex.
struct ChunkData {
  TemplateReference AssetReferenceChunk;
  int InIndex = 0;
  std::vector<int> OutIndex{0};  // one for each exit: a fork has two

  using Self = ChunkData;
  static constexpr Members<&Self::AssetReferenceChunk, &Self::InIndex, &Self::OutIndex> DeclareFields;
};

// All variants of one type of chunk, such as all forks.
struct ChunkDescription {
  std::vector<Game::ChunkData> ChunkData;

  static constexpr Members<&ChunkDescription::ChunkData> DeclareFields;
};

// The objects that may stand at the placeholders called `NamePosition`, such as the area's trees at "Tree".
struct Props {
  std::string NamePosition;
  std::vector<TemplateReference> ReferencePropsObject;
  bool NothingToSpawn = false;  // if true, about half of these placeholders stay empty
  std::string Name;             // only helps people who edit the content

  using Self = Props;
  static constexpr Members<&Self::NamePosition, &Self::ReferencePropsObject, &Self::NothingToSpawn, &Self::Name>
      DeclareFields;
};

struct DescriptionSpawnProps : DataAsset {
  std::vector<Game::Props> Props;

  static constexpr Members<&DescriptionSpawnProps::Props> DeclareFields;
};

// Everything from which the board of one area is built.
struct LandingZoneGenerationRules : DataAsset {
  std::vector<ChunkDescription> ChunkDescriptions;  // one for each ChunkType, in the same order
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
