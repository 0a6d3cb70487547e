#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// The enemies and bosses of the board.
namespace Zendrik::Game {

inline constexpr std::string_view DefaultNpcAudioKey = "weak_zombie_type_audio_description";

// How one of them may look.
struct NpcViewConfiguration {
  TemplateReference Template;
  std::string NameKey;
  int Weight = 1;  // the chance of the look, compared with the others; below 1 it is never chosen
  float Size = 1;
  bool FirstShow = true;   // may be the first that the player sees of its kind
  SpriteReference Avatar;  // of a boss

  using Self = NpcViewConfiguration;
  static constexpr Members<&Self::Template, &Self::NameKey, &Self::Weight, &Self::Size, &Self::FirstShow, &Self::Avatar>
      DeclareFields;
};

struct NpcsStageGroup {
  int Stage = 0;  // the lowest stage of the board with these looks
  std::vector<NpcViewConfiguration> Views;

  static constexpr Members<&NpcsStageGroup::Stage, &NpcsStageGroup::Views> DeclareFields;
};

struct NpcsTypeConfiguration : DataAsset {
  std::vector<std::string> Ids;
  std::string AudioKey{DefaultNpcAudioKey};

  static constexpr Members<&NpcsTypeConfiguration::Ids, &NpcsTypeConfiguration::AudioKey> DeclareFields;
};

// All looks of one type.
struct NpcsPoolConfiguration : DataAsset {
  Ref<NpcsTypeConfiguration> Type;
  std::vector<NpcsStageGroup> Stages;

  static constexpr Members<&NpcsPoolConfiguration::Type, &NpcsPoolConfiguration::Stages> DeclareFields;
};

struct NpcsContainer : DataAsset {
  std::vector<Ref<NpcsPoolConfiguration>> Pools;

  // All looks in their order, each once.
  std::vector<const NpcViewConfiguration*> GetAllNpc() const;

  static constexpr Members<&NpcsContainer::Pools> DeclareFields;
};

// Where the health bar is in a fight, by the id of the NPC; above the others it is at the zero offset.
struct NpcHpBarOffsetConfiguration : DataAsset {
  OrderedMap<std::string, Vector3> HpBarOffsets;

  static constexpr Members<&NpcHpBarOffsetConfiguration::HpBarOffsets> DeclareFields;
};

}  // namespace Zendrik::Game
