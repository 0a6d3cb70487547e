#pragma once

#include "Zendrik.Scripts/Features/Board/Areas/AreaLook.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/World/Characters/CharacterLandingEffects.h"

// What the board of an area is built from: pieces of road, called chunks, and the props that stand beside the road.
namespace Zendrik::Game {

// One variant of a chunk. Two variants fit together if the OutIndex of the first one's exit equals the InIndex of the
// second one.
struct ChunkData {
  TemplateReference AssetReferenceChunk;
  int InIndex = 0;
  std::vector<int> OutIndex{0};  // one for each exit: a fork has two

  using Self = ChunkData;
  static constexpr Members<&Self::AssetReferenceChunk, &Self::InIndex, &Self::OutIndex> DeclareFields;
};

// All variants of one type of chunk.
struct ChunkDescription {
  std::vector<Game::ChunkData> ChunkData;

  static constexpr Members<&ChunkDescription::ChunkData> DeclareFields;
};

// The objects that may stand at placeholders with this name, such as the trees of the area at "Tree".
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

// What the content defines for the board of one area: its chunks, its props, and how it looks at each time of day.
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
