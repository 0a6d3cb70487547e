#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

inline constexpr std::string_view DefaultNpcAudioKey = "weak_zombie_type_audio_description";

// One look of an enemy or a boss.
struct NpcViewConfiguration {
  TemplateReference Template;
  std::string NameKey;
  int Weight = 1;  // a look with weight 2 is chosen twice as often as one with 1; one with 0 is never chosen
  float Size = 1;
  // If true, the first enemy of a fight prefers this look until the player has met it, and the other enemies avoid it
  // until then. If false, the look is chosen as if the player had met it already.
  bool FirstShow = true;
  SpriteReference Avatar;  // only for a boss

  using Self = NpcViewConfiguration;
  static constexpr Members<&Self::Template, &Self::NameKey, &Self::Weight, &Self::Size, &Self::FirstShow, &Self::Avatar>
      DeclareFields;
};

// The ways in which enemies may look from a certain stage of the board on.
struct NpcsStageGroup {
  int Stage = 0;
  std::vector<NpcViewConfiguration> Views;

  static constexpr Members<&NpcsStageGroup::Stage, &NpcsStageGroup::Views> DeclareFields;
};

// A type of enemy. In the configuration, enemies of this type may have several ids.
struct NpcsTypeConfiguration : DataAsset {
  std::vector<std::string> Ids;
  std::string AudioKey{DefaultNpcAudioKey};

  static constexpr Members<&NpcsTypeConfiguration::Ids, &NpcsTypeConfiguration::AudioKey> DeclareFields;
};

// All ways in which the enemies of one type may look.
struct NpcsPoolConfiguration : DataAsset {
  Ref<NpcsTypeConfiguration> Type;
  std::vector<NpcsStageGroup> Stages;

  static constexpr Members<&NpcsPoolConfiguration::Type, &NpcsPoolConfiguration::Stages> DeclareFields;
};

// All enemies of an area.
struct NpcsContainer : DataAsset {
  std::vector<Ref<NpcsPoolConfiguration>> Pools;

  // Looks that are in several pools are returned once.
  std::vector<const NpcViewConfiguration*> GetAllNpc() const;

  static constexpr Members<&NpcsContainer::Pools> DeclareFields;
};

struct NpcHpBarOffsetConfiguration : DataAsset {
  OrderedMap<std::string, Vector3> HpBarOffsets;  // by the enemy's id

  static constexpr Members<&NpcHpBarOffsetConfiguration::HpBarOffsets> DeclareFields;
};

}  // namespace Zendrik::Game
