#pragma once

#include <map>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// How the tiles of the board look.
namespace Zendrik::Game {

// Where a colour of an animation comes from: the sprite's tint, what it is at the moment, the preset, or the start
// colour made brighter or darker.
enum class ColorType { Default, Material, Override, Shifted };

struct TileAnimationPreset {
  std::string Name;  // its key among the presets
  Engine::Curve Curve = Engine::Curve::Linear();
  bool PlayOnInit = false;
  bool Loop = false;
  bool PinPong = false;
  float Duration = 0;                        // times are in seconds
  float EndDelay = 0;                        // after every run
  float Delay = 0;                           // before the first
  ColorType FromColor = ColorType::Default;  // never Shifted
  Color OverrideFromColor;
  ColorType ToColor = ColorType::Default;
  Color OverrideToColor;
  float ContrastShift = 0;  // the factor for Shifted

  using Self = TileAnimationPreset;
  static constexpr Members<&Self::Curve, &Self::PlayOnInit, &Self::Loop, &Self::PinPong, &Self::Duration,
                           &Self::EndDelay, &Self::Delay, &Self::FromColor, &Self::OverrideFromColor, &Self::ToColor,
                           &Self::OverrideToColor, &Self::ContrastShift>
      DeclareFields;
};

struct SpriteParametrs {
  bool IsEnabled = false;
  Ref<Engine::Sprite> IconTexture;
  Color TintColor;
  Vector3 LocalScale{1, 1, 1};
  TileAnimationPreset AnimationPreset;

  using Self = SpriteParametrs;
  static constexpr Members<&Self::IsEnabled, &Self::IconTexture, &Self::TintColor, &Self::LocalScale,
                           &Self::AnimationPreset>
      DeclareFields;
};

// What may happen on a tile.
enum class TileStateType { None = -1, Stand, Through, Complete, Dead, EnemyDead, StartCombat, Idle };

// An effect that a tile gets as it enters a state.
struct TileVFXData {
  TemplateReference AssetReference;
  float DistanceToSpawn = 0;
  TileStateType DisableAtState = TileStateType::None;  // it goes as the tile enters this one
  bool Indestructible = false;                         // it stays when the tile is cleaned up

  using Self = TileVFXData;
  static constexpr Members<&Self::AssetReference, &Self::DistanceToSpawn, &Self::DisableAtState, &Self::Indestructible>
      DeclareFields;
};

struct TileViewState {
  bool CanDropDiceOnRight = false;
  SpriteParametrs Icon;
  SpriteParametrs Ring;
  SpriteParametrs Shadow;
  OrderedMap<TileStateType, TileVFXData> TileVFXPrefabs;

  // The states whose effects go as the tile enters this one.
  std::vector<TileStateType> GetDisableVFXByType(TileStateType state) const;

  using Self = TileViewState;
  static constexpr Members<&Self::CanDropDiceOnRight, &Self::Icon, &Self::Ring, &Self::Shadow, &Self::TileVFXPrefabs>
      DeclareFields;
};

struct TileViewStates : DataAsset {
  TileViewState Start;
  TileViewState Raid;
  TileViewState Fork;
  TileViewState Chance;
  TileViewState Boss;
  TileViewState BossIdle;
  TileViewState Positive;
  TileViewState ResourceCommon;
  TileViewState ResourceRare;
  TileViewState ResourceUnique;
  TileViewState BoxCommon;
  TileViewState BoxRare;
  TileViewState BoxUnique;
  TileViewState PVP;
  TileViewState Negative;
  TileViewState EnemyCommon;
  TileViewState EnemyEpic;
  TileViewState EnemyLegendary;
  OrderedMap<std::string, TileAnimationPreset> AnimationPresets;

  // By the key that the configuration gives a tile.
  const std::map<std::string, const TileViewState*, std::less<>> States{
      {"start_0", &Start},
      {"raid_0", &Raid},
      {"fork_0", &Fork},
      {"fork_1", &Fork},
      {"chance_0", &Chance},
      {"boss_0", &Boss},
      {"boss_idle", &BossIdle},
      {"positive", &Positive},
      {"resource_0", &ResourceCommon},
      {"resource_1", &ResourceRare},
      {"resource_2", &ResourceUnique},
      {"box_0", &BoxCommon},
      {"box_1", &BoxRare},
      {"box_2", &BoxUnique},
      {"pvp", &PVP},
      {"negative", &Negative},
      {"npc_0", &EnemyCommon},
      {"npc_1", &EnemyEpic},
      {"npc_2", &EnemyLegendary},
  };

  void OnLoaded() override;

  using Self = TileViewStates;
  static constexpr Members<&Self::Start, &Self::Raid, &Self::Fork, &Self::Chance, &Self::Boss, &Self::BossIdle,
                           &Self::Positive, &Self::ResourceCommon, &Self::ResourceRare, &Self::ResourceUnique,
                           &Self::BoxCommon, &Self::BoxRare, &Self::BoxUnique, &Self::PVP, &Self::Negative,
                           &Self::EnemyCommon, &Self::EnemyEpic, &Self::EnemyLegendary, &Self::AnimationPresets>
      DeclareFields;
};

}  // namespace Zendrik::Game
