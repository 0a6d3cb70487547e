#include "Orvane.Local.Shared/Tiles/TileDescription.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

void TileDescription::DeclareFields(Fields<TileDescription> fields) {
  fields("view_description", &TileDescription::ViewDescription);
  fields("idle_view_description", &TileDescription::IdleViewDescription);
  fields("default_weight", &TileDescription::DefaultWeight);
  fields("use_in_pool_weight", &TileDescription::UseInPoolWeight, false);
  fields("special_chunk_type", &TileDescription::ChunkType, Shared::ChunkType::Start);
  fields("stand", &TileDescription::StandReward, Reward::Empty());
  fields("pass", &TileDescription::PassReward, Reward::Empty());
}

void TileDescription::DeclareVariants(Variants<DescriptionEntry<TileDescription>> variants) {
  variants.Add<ForkTileDescription>("fork");
  variants.Add<TileDescription>("default");
}

void ForkTileDescription::ForkVariant::DeclareFields(Fields<ForkVariant> fields) {
  fields("select_action", &ForkVariant::SelectAction);
  fields("path_length", &ForkVariant::PathLength);
  fields("template", &ForkVariant::Template);
  fields("difficulty", &ForkVariant::Difficulty, 0);
  fields("loot", &ForkVariant::Loot, 0);
  fields("start_reward", &ForkVariant::StartReward);
  fields("end_reward", &ForkVariant::EndReward);
}

const ForkTileDescription::ForkVariant& ForkTileDescription::GetVariant(int index) const {
  if (index < 0 || index >= std::ssize(Variants)) {
    throw Framework::IndexError(fmt::format("Fork '{}' has no variant {}", Id(), index));
  }
  return Variants[static_cast<std::size_t>(index)];
}

void ForkTileDescription::DeclareFields(Fields<ForkTileDescription> fields) {
  TileDescription::DeclareFields(fields);
  // A path consists of chunks, groups of mostly six tiles. A fork begins a chunk, and says how long it is.
  fields("chunk_length", &ForkTileDescription::ChunkLength, 0);
  // TileDescription has the key "special_chunk_type" for the same member. For a fork, this one replaces its value.
  fields("special_chunk_tile", &ForkTileDescription::ChunkType, Shared::ChunkType::Start);
  fields("variants", &ForkTileDescription::Variants);
}

}  // namespace Zendrik::Shared
