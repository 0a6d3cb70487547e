#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

// How the two ways at a fork are rated by the tiles that lie on them.
namespace Zendrik::Game {

struct TileWeight {
  struct Weight {
    std::string Id;  // of a tile
    int Value = 0;

    static constexpr Framework::Members<&Weight::Id, &Weight::Value> DeclareFields;
  };

  std::vector<Weight> Difficulties, Loots;

  // The first of that id.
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

// The fork screen itself shows the grades that the fork's tile names.
struct ForkScreenConfiguration : Engine::DataAsset {
  // From a mean weight to the grade that is shown.
  struct Range {
    float Threshold = 0;
    int Value = 0;

    static constexpr Framework::Members<&Range::Threshold, &Range::Value> DeclareFields;
  };

  TileWeight Weights;
  std::vector<Range> DifficultyRanges, LootRanges;

  // By the mean of the tiles' weights.
  int GetPathDifficulty(std::span<const std::string> tileIds) const;
  int GetPathLoot(std::span<const std::string> tileIds) const;
  // That of the highest threshold below the value, or else of the first range.
  static int GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges);

  using Self = ForkScreenConfiguration;
  static constexpr Framework::Members<&Self::Weights, &Self::DifficultyRanges, &Self::LootRanges> DeclareFields;
};

}  // namespace Zendrik::Game
