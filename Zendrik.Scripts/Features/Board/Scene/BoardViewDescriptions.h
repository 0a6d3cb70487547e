#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"

// How things on the board look, loaded from JSON files by their ids.
namespace Zendrik::Game {

struct BiomeViewDescription : ViewDescription {
  std::string NameTerm;
  SpriteReference Icon;
  SpriteReference LoadingImage;

  using Self = BiomeViewDescription;
  static constexpr Members<&Self::NameTerm, &Self::Icon, &Self::LoadingImage> DeclareFields;
};

struct WeatherViewDescription : ViewDescription {
  TemplateReference Prefab;

  static constexpr Members<&WeatherViewDescription::Prefab> DeclareFields;
};

struct PrefabWeight {
  TemplateReference Prefab;
  SpriteReference BossAvatar;
  std::string Name;
  int Weight = 1;
  std::string AudioKey{DefaultNpcAudioKey};
  bool FirstShowingEnabled = true;
  float Size = 1;
  int Stage = 1;

  using Self = PrefabWeight;
  static constexpr Members<&Self::Prefab, &Self::BossAvatar, &Self::Name, &Self::Weight, &Self::AudioKey,
                           &Self::FirstShowingEnabled, &Self::Size, &Self::Stage>
      DeclareFields;
};

struct ZombieVariantViewDescription : ViewDescription {
  std::vector<PrefabWeight> Prefabs;

  static constexpr Members<&ZombieVariantViewDescription::Prefabs> DeclareFields;
};

struct TileChanceViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string Title;
  std::string Description;
  float HideCardDelay = 4;  // in seconds

  using Self = TileChanceViewDescription;
  static constexpr Members<&Self::Icon, &Self::Title, &Self::Description, &Self::HideCardDelay> DeclareFields;
};

// One level of difficulty. It applies to a location if the player's power is at most PowerDifference above the power
// that the location recommends.
struct PathDifficultyInfo {
  int Difficulty = 0;  // the index in the list, from 0
  float PowerDifference = 0;

  static constexpr Members<&PathDifficultyInfo::PowerDifference> DeclareFields;
};

struct PathDifficultySettings : DataAsset {
  std::vector<PathDifficultyInfo> DifficultyInfo;

  void OnLoaded() override;
  // Returns the difficulty for a player whose power is `lead` points above the recommended power.
  int DifficultyAt(std::int64_t lead) const;

  static constexpr Members<&PathDifficultySettings::DifficultyInfo> DeclareFields;
};

}  // namespace Zendrik::Game
