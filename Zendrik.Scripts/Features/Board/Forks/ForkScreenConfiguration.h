#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

// Says how difficult each way at a fork is, and how much loot it has. Both depend on the kinds of tile that lie on the
// way.
namespace Zendrik::Game {

// How much each kind of tile adds to the difficulty and to the loot of a way.
struct TileWeight {
  struct Weight {
    std::string Id;  // a kind of tile
    int Value = 0;

    static constexpr Framework::Members<&Weight::Id, &Weight::Value> DeclareFields;
  };

  std::vector<Weight> Difficulties, Loots;

  // TryGetDifficulty and TryGetLoot return how much this kind of tile counts, or std::nullopt if it isn't listed.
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

// The settings that give a way two grades: how difficult it is, and how much loot it has. The fork screen doesn't use
// these settings: it shows the grades that the configuration of the fork's tile contains.
struct ForkScreenConfiguration : Engine::DataAsset {
  // `Value` is the grade of a way whose tiles have an average weight above `Threshold`. If several ranges fit, the one
  // with the highest threshold counts.
  struct Range {
    float Threshold = 0;
    int Value = 0;

    static constexpr Framework::Members<&Range::Threshold, &Range::Value> DeclareFields;
  };

  TileWeight Weights;
  std::vector<Range> DifficultyRanges, LootRanges;

  // GetPathDifficulty and GetPathLoot return the grade of a way with these kinds of tile. The grade depends on the
  // average weight of the tiles.
  int GetPathDifficulty(std::span<const std::string> tileIds) const;
  int GetPathLoot(std::span<const std::string> tileIds) const;
  // Returns the grade of the range with the highest threshold below `pathValue`. Returns the grade of the first range
  // if no threshold is below it.
  static int GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges);

  using Self = ForkScreenConfiguration;
  static constexpr Framework::Members<&Self::Weights, &Self::DifficultyRanges, &Self::LootRanges> DeclareFields;
};

}  // namespace Zendrik::Game
