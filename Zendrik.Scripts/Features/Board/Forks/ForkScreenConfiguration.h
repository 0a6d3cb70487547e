#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// How much each kind of tile adds to the difficulty and to the loot of a way.
struct TileWeight {
  struct Weight {
    std::string Id;  // a kind of tile
    int Value = 0;

    static constexpr Framework::Members<&Weight::Id, &Weight::Value> DeclareFields;
  };

  std::vector<Weight> Difficulties, Loots;

  std::optional<int> TryGetDifficulty(std::string_view id) const { return Find(Difficulties, id); }
  std::optional<int> TryGetLoot(std::string_view id) const { return Find(Loots, id); }

  static constexpr Framework::Members<&TileWeight::Difficulties, &TileWeight::Loots> DeclareFields;

 private:
  static std::optional<int> Find(const std::vector<Weight>& weights, std::string_view id) {
    for (const Weight& weight : weights) {
      if (weight.Id == id) return weight.Value;
    }
    return std::nullopt;
  }
};

// Calculates from the tiles of a way how difficult the way is, and how much loot it has. The game doesn't use this yet:
// the fork screen shows the difficulty and the loot that the configuration names for each way.
struct ForkScreenConfiguration : Engine::DataAsset {
  // If the average weight of a way's tiles is above `Threshold`, the way's difficulty or loot is `Value`. If several
  // ranges fit, the one with the highest threshold counts.
  struct Range {
    float Threshold = 0;
    int Value = 0;

    static constexpr Framework::Members<&Range::Threshold, &Range::Value> DeclareFields;
  };

  TileWeight Weights;
  std::vector<Range> DifficultyRanges, LootRanges;

  // Both depend on the average weight of these kinds of tile.
  int GetPathDifficulty(std::span<const std::string> tileIds) const;
  int GetPathLoot(std::span<const std::string> tileIds) const;
  // `pathValue` is the average weight of a way's tiles.
  static int GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges);

  using Self = ForkScreenConfiguration;
  static constexpr Framework::Members<&Self::Weights, &Self::DifficultyRanges, &Self::LootRanges> DeclareFields;
};

}  // namespace Zendrik::Game
