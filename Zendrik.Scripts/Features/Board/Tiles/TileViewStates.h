#pragma once

#include <map>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// How the tiles of the board look, and which effects they show when something happens on them.
namespace Zendrik::Game {

// Says from where an animation takes a colour.
enum class ColorType {
  Default,   // the TintColor of the sprite
  Material,  // the colour that the sprite has at the moment
  Override,  // OverrideFromColor or OverrideToColor of the animation's preset
  Shifted    // the colour with which the animation begins, multiplied by ContrastShift
};

// Says how the colour of a tile's icon, ring or shadow changes.
struct TileAnimationPreset {
  std::string Name;  // its key in TileViewStates::AnimationPresets
  Engine::Curve Curve = Engine::Curve::Linear();
  bool PlayOnInit = false;
  bool Loop = false;
  bool PinPong = false;
  float Duration = 0;                        // times are in seconds
  float EndDelay = 0;                        // after each run
  float Delay = 0;                           // before the first run
  ColorType FromColor = ColorType::Default;  // must not be Shifted
  Color OverrideFromColor;
  ColorType ToColor = ColorType::Default;
  Color OverrideToColor;
  float ContrastShift = 0;  // below 1, the colour becomes darker

  using Self = TileAnimationPreset;
  static constexpr Members<&Self::Curve, &Self::PlayOnInit, &Self::Loop, &Self::PinPong, &Self::Duration,
                           &Self::EndDelay, &Self::Delay, &Self::FromColor, &Self::OverrideFromColor, &Self::ToColor,
                           &Self::OverrideToColor, &Self::ContrastShift>
      DeclareFields;
};

// The icon, the ring or the shadow of a tile.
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

// What can happen on a tile. The tile can show an effect for each of these events.
enum class TileStateType { None = -1, Stand, Through, Complete, Dead, EnemyDead, StartCombat, Idle };

struct TileVFXData {
  TemplateReference AssetReference;
  float DistanceToSpawn = 0;
  TileStateType DisableAtState = TileStateType::None;  // the event that ends the effect
  bool Indestructible = false;                         // not removed when the tile is cleared

  using Self = TileVFXData;
  static constexpr Members<&Self::AssetReference, &Self::DistanceToSpawn, &Self::DisableAtState, &Self::Indestructible>
      DeclareFields;
};

// How one kind of tile looks, and which effects it shows, such as smoke when a fight starts.
struct TileViewState {
  bool CanDropDiceOnRight = false;  // means the opposite: if true, the die only falls to the left of the character
  SpriteParametrs Icon;
  SpriteParametrs Ring;
  SpriteParametrs Shadow;
  OrderedMap<TileStateType, TileVFXData> TileVFXPrefabs;

  // If smoke starts with StartCombat and ends with Complete, GetDisableVFXByType(Complete) returns StartCombat.
  std::vector<TileStateType> GetDisableVFXByType(TileStateType endEvent) const;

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

  // How each kind of tile looks, by the key that the configuration uses in a tile's ViewDescription.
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
