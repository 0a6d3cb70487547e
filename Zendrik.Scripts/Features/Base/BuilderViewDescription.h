#pragma once

#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

// The player's bases, each of which is built up building by building.
namespace Zendrik::Game {

struct CustomizationChunkData;

// Parts of the ids of buildings that make weapons.
struct BuildingsConsts {
  static constexpr std::string_view WeaponConstructor = "WeaponConstructor";
  static constexpr std::string_view Basic = "_basic";
  static constexpr std::string_view Upgrade = "_upgrade";
};

struct BuildingView {
  std::string BuildingId;
  SpriteReference Icon;
  std::string LocalizationNameKey;
  SpriteReference WeaponIcon;
  int BuildingIndex = 0;  // among the buildings of the base
  int CardIndex = 0;      // among the cards of the buildings
  int CardGroup = -1;     // none

  const std::string& Id() const { return BuildingId; }
  bool IsUpgradedWeapon() const { return BuildingId.find(BuildingsConsts::Upgrade) != std::string::npos; }

  using Self = BuildingView;
  static constexpr Members<&Self::BuildingId, &Self::Icon, &Self::LocalizationNameKey, &Self::WeaponIcon,
                           &Self::BuildingIndex, &Self::CardIndex, &Self::CardGroup>
      DeclareFields;
};

// A character who sends supplies once a building stands.
struct NPCBuildingBinding {
  std::string Npc;
  std::string BuildingID;

  static constexpr Members<&NPCBuildingBinding::Npc, &NPCBuildingBinding::BuildingID> DeclareFields;
};

// What the people of a base say: so many phrases of that base, or those that are listed.
struct BuilderNpcsTextsContainer : DataAsset {
  int BuilderIndex = 0, PhrasesCount = 0;
  std::vector<std::string> NpcLocalizeTerms;

  // Empty where there is none.
  std::string GetRandomTerm() const;
  // Replaces them by those of that base, which are numbered from 1.
  void PopulateTerms(int builderIndex, int phrasesCount);

  void OnLoaded() override {
    if (PhrasesCount > 0) PopulateTerms(BuilderIndex, PhrasesCount);
  }
  using Self = BuilderNpcsTextsContainer;
  static constexpr Members<&Self::BuilderIndex, &Self::PhrasesCount, &Self::NpcLocalizeTerms> DeclareFields;
};

// The light in which a raider or a thief finds a base.
struct BuilderLandingCustomizationData : DataAsset {
  Ref<CustomizationChunkData> SourceData;  // an area of the board, for what is not said here
  Game::LightingData LightingData;

  Game::LightingData GetLightningData() const;
  static void DeclareFields(Framework::Fields<BuilderLandingCustomizationData> fields);
};

// The light in which its owner sees it. The fog goes from the near to the far one as the camera rises.
struct BuilderDefaultCustomizationData {
  float MinCameraHeight = 12, MaxCameraHeight = 22;
  LightingData MinLightingData;
  FogData MaxFogData;

  FogData FogAt(float cameraHeight) const;

  using Self = BuilderDefaultCustomizationData;
  static constexpr Members<&Self::MinCameraHeight, &Self::MaxCameraHeight, &Self::MinLightingData, &Self::MaxFogData>
      DeclareFields;
};

struct BuilderCustomizationRules : DataAsset {
  std::vector<LookOfDayCycle<BuilderLandingCustomizationData>> LandingDataPresets;
  BuilderDefaultCustomizationData DefaultData;

  static constexpr Members<&BuilderCustomizationRules::LandingDataPresets, &BuilderCustomizationRules::DefaultData>
      DeclareFields;
};

struct BuilderViewDescription : ViewDescription {
  Ref<BuilderAudioDescriptionSo> AudioDescription;
  SceneReference Scene;
  std::string Name;
  std::string ShortName;
  SpriteReference Icon;
  Ref<Game::BuilderNpcsTextsContainer> BuilderNpcsTextsContainer;
  ViewCollection<BuildingView> BuildingViews;
  Ref<BuilderCustomizationRules> BuilderCustomizationData;
  std::vector<NPCBuildingBinding> NpcSupplySenders;
  int GlobalMapPathsCount = 0;  // how many locations of the map belong to it

  // Null where the base has no look of its own for that time.
  BuilderLandingCustomizationData* GetBuilderCustomizationData(LandingZoneDayCycleType dayCycleType) const {
    return FindLook(BuilderCustomizationData->LandingDataPresets, dayCycleType);
  }

  using Self = BuilderViewDescription;
  static constexpr Members<&Self::AudioDescription, &Self::Scene, &Self::Name, &Self::ShortName, &Self::Icon,
                           &Self::BuilderNpcsTextsContainer, &Self::BuildingViews, &Self::BuilderCustomizationData,
                           &Self::NpcSupplySenders, &Self::GlobalMapPathsCount>
      DeclareFields;
};

}  // namespace Zendrik::Game
