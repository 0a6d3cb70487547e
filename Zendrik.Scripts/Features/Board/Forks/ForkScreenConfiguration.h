#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

// Grades the ways at a fork by their difficulty and loot, depending on which kinds of tile lie on them.
namespace Zendrik::Game {

// How much each kind of tile adds to the difficulty and to the loot of a way.
struct TileWeight {
  struct Weight {
    std::string Id;  // a kind of tile
    int Value = 0;

    static constexpr Framework::Members<&Weight::Id, &Weight::Value> DeclareFields;
  };

  std::vector<Weight> Difficulties, Loots;

  // TryGetDifficulty and TryGetLoot return the weight of this kind of tile, or nothing if it isn't listed.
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

// The settings by which ways are graded. The fork screen doesn't use them: it shows the grades that the configuration
// of the fork's tile contains.
struct ForkScreenConfiguration : Engine::DataAsset {
  // If the tiles of a way have an average weight above Threshold, the way gets the grade Value.
  struct Range {
    float Threshold = 0;
    int Value = 0;

    static constexpr Framework::Members<&Range::Threshold, &Range::Value> DeclareFields;
  };

  TileWeight Weights;
  std::vector<Range> DifficultyRanges, LootRanges;

  // GetPathDifficulty and GetPathLoot return the grade of a way with these kinds of tile. It depends on the average
  // weight of the tiles.
  int GetPathDifficulty(std::span<const std::string> tileIds) const;
  int GetPathLoot(std::span<const std::string> tileIds) const;
  // Returns the grade of the range with the highest threshold below `pathValue`. Returns the grade of the first range
  // if no threshold is below it.
  static int GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges);

  using Self = ForkScreenConfiguration;
  static constexpr Framework::Members<&Self::Weights, &Self::DifficultyRanges, &Self::LootRanges> DeclareFields;
};

}  // namespace Zendrik::Game
