#pragma once

#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

// What the client knows about how each base looks.
//
// A base is built in stages. Each stage is one house, or one storey of a house, which then has a roof of its own. To
// build it, the player presses cards at the bottom of the screen: one card for the house itself, and one for each thing
// in it, such as a bed or a stove. Each upgrade of a card adds a part to the house.
//
// The word "building" has two meanings. In the rules (Shared::BuildingData), it means what a single card builds, such
// as the bed. In the scene (BuildingPartsGroupsMono), it means the whole house. A `BuildingIndex` is the number of a
// house, from 0.
namespace Zendrik::Game {

struct CustomizationChunkData;

// The id of a weapon tells what kind it is. For example, "weapon_nailgun_upgrade" contains `Upgrade`, so this is an
// upgraded weapon.
struct BuildingsConsts {
  static constexpr std::string_view WeaponConstructor = "WeaponConstructor";
  static constexpr std::string_view Basic = "_basic";
  static constexpr std::string_view Upgrade = "_upgrade";
};

// Describes the card of one building, and names the place in the scene where the building's parts appear.
struct BuildingView {
  std::string BuildingId;
  SpriteReference Icon;
  std::string LocalizationNameKey;
  SpriteReference WeaponIcon;
  int BuildingIndex = 0;  // the stage that the card belongs to, from 0
  int CardIndex = 0;      // the number of the card in its stage; 0 is the house itself
  int CardGroup = -1;     // cards of one group appear together

  const std::string& Id() const { return BuildingId; }
  bool IsUpgradedWeapon() const { return BuildingId.find(BuildingsConsts::Upgrade) != std::string::npos; }

  using Self = BuildingView;
  static constexpr Members<&Self::BuildingId, &Self::Icon, &Self::LocalizationNameKey, &Self::WeaponIcon,
                           &Self::BuildingIndex, &Self::CardIndex, &Self::CardGroup>
      DeclareFields;
};

// A character who can send supplies to the player, and the building to which they belong.
struct NPCBuildingBinding {
  std::string Npc;
  std::string BuildingID;

  static constexpr Members<&NPCBuildingBinding::Npc, &NPCBuildingBinding::BuildingID> DeclareFields;
};

// The phrases that the people of a base say when they are tapped.
struct BuilderNpcsTextsContainer : DataAsset {
  int BuilderIndex = 0, PhrasesCount = 0;
  std::vector<std::string> NpcLocalizeTerms;

  // Returns the key of a random phrase, or an empty text if there are no phrases.
  std::string GetRandomTerm() const;
  // Fills NpcLocalizeTerms with the keys of the numbered phrases of a base: "Dialogs/shelter_1_npc_phrase_1" and so on.
  void PopulateTerms(int builderIndex, int phrasesCount);

  void OnLoaded() override {
    if (PhrasesCount > 0) PopulateTerms(BuilderIndex, PhrasesCount);
  }
  using Self = BuilderNpcsTextsContainer;
  static constexpr Members<&Self::BuilderIndex, &Self::PhrasesCount, &Self::NpcLocalizeTerms> DeclareFields;
};

// The light that a raider or a thief sees in somebody else's base at one time of day.
struct BuilderLandingCustomizationData : DataAsset {
  Ref<CustomizationChunkData> SourceData;  // the look of a board's area; gives what LightingData leaves out
  Game::LightingData LightingData;

  Game::LightingData GetLightningData() const;
  static void DeclareFields(Framework::Fields<BuilderLandingCustomizationData> fields);
};

// The light and the fog that the player sees in their own base. The fog changes with the height of the camera: from
// that of MinLightingData at MinCameraHeight to MaxFogData at MaxCameraHeight.
struct BuilderDefaultCustomizationData {
  float MinCameraHeight = 12, MaxCameraHeight = 22;
  LightingData MinLightingData;
  FogData MaxFogData;

  FogData FogAt(float cameraHeight) const;

  using Self = BuilderDefaultCustomizationData;
  static constexpr Members<&Self::MinCameraHeight, &Self::MaxCameraHeight, &Self::MinLightingData, &Self::MaxFogData>
      DeclareFields;
};

// The light of a base. Its owner always sees DefaultData. Raiders and thieves see one of LandingDataPresets, which
// depends on the time of day.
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
  int GlobalMapPathsCount = 0;  // how many locations on the map belong to this base

  // Returns the light that an attacker sees at this time of day, or null if the base has no special light for it.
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
