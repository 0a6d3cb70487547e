#pragma once

#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/DayCycle.h"

// The player's bases, each of which is built up building by building.
namespace Zendrik::Game {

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

// What the people of a base say.
struct BuilderNpcsTextsContainer : DataAsset {};
struct BuilderLandingCustomizationData : DataAsset {};

struct BuilderCustomizationRules : DataAsset {
  std::vector<LookOfDayCycle<BuilderLandingCustomizationData>> LandingDataPresets;

  static constexpr Members<&BuilderCustomizationRules::LandingDataPresets> DeclareFields;
};

struct BuilderViewDescription : ViewDescription {
  Ref<BuilderAudioDescriptionSo> AudioDescription;
  SceneReference Scene;
  std::string Name;
  std::string ShortName;
  SpriteReference Icon;
  Ref<Game::BuilderNpcsTextsContainer> BuilderNpcsTextsContainer;
  int GlobalMapPathsCount = 0;
  ViewCollection<BuildingView> BuildingViews;
  Ref<BuilderCustomizationRules> BuilderCustomizationData;
  std::vector<NPCBuildingBinding> NpcSupplySenders;

  // Null where the base has no look of its own for that time.
  BuilderLandingCustomizationData* GetBuilderCustomizationData(LandingZoneDayCycleType dayCycleType) const {
    return FindLook(BuilderCustomizationData->LandingDataPresets, dayCycleType);
  }

  using Self = BuilderViewDescription;
  static constexpr Members<&Self::AudioDescription, &Self::Scene, &Self::Name, &Self::ShortName, &Self::Icon,
                           &Self::BuilderNpcsTextsContainer, &Self::GlobalMapPathsCount, &Self::BuildingViews,
                           &Self::BuilderCustomizationData, &Self::NpcSupplySenders>
      DeclareFields;
};

}  // namespace Zendrik::Game
