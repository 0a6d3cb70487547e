#include "Orvane.Local.Shared/Tiles/DiceStepAmount.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// If there is nowhere to go within the configured number of steps, the dice try this many.
constexpr int FallbackSteps = 6;

// The tiles that the player could reach with the same number of steps: one on each branch of the path.
struct NearTileVariants {
  int Distance;
  std::vector<const TileDescription*> Kinds;
};

struct NearTile {
  int Distance;
  const TileDescription* Kind;
};

// If the path forks after the first step, distance 1 has one tile, and each further distance has two.
std::vector<NearTileVariants> GetNearTileVariants(IUser& user, int maxDistance) {
  std::vector<NearTileVariants> variants;
  // The nearest tiles come first, so those at the same distance follow each other.
  for (const TileAhead& ahead : user.CurrentPath().GraphData.GetTilesForwardWithDistance(maxDistance)) {
    const bool isNextDistance = variants.empty() || variants.back().Distance != ahead.Distance;
    if (isNextDistance) variants.push_back({ahead.Distance, {}});
    variants.back().Kinds.push_back(ahead.Tile);
  }
  return variants;
}

// The dice choose the number of steps by the kind of tile on which the player would land. Behind a fork, that depends
// on the branch, which the player hasn't chosen yet. So this only returns distances at which all branches have the same
// kind.
std::vector<NearTile> GetNearTilesIdentical(const std::vector<NearTileVariants>& variants) {
  std::vector<NearTile> identical;
  for (const auto& [distance, kinds] : variants) {
    const TileDescription* const first = kinds.front();
    if (!first) continue;  // only in a damaged state does a tile have no kind
    const bool areAllSame = std::ranges::count(kinds, first) == std::ssize(kinds);
    if (areAllSame) identical.push_back({distance, first});
  }
  return identical;
}

// Each path lists free kinds of tile, to which the dice may lead if nothing else is possible. Returns the distances at
// which every branch has such a tile. The branches may have different free kinds there. Which of them doesn't matter,
// so the result always names the first of the list.
std::vector<NearTile> GetNearTilesFree(IUser& user, const std::vector<NearTileVariants>& variants) {
  std::vector<const TileDescription*> freeKinds;
  for (const std::string& id : user.GetCurrentPath().GetFreeTiles()) {
    freeKinds.push_back(&user.Metadata().Tiles.Get(id));
  }
  const auto isFree = [&](const TileDescription* kind) {
    return std::ranges::find(freeKinds, kind) != freeKinds.end();
  };

  std::vector<NearTile> near;
  for (const auto& [distance, kinds] : variants) {
    if (std::ranges::all_of(kinds, isFree)) near.push_back({distance, freeKinds.front()});
  }
  return near;
}

// A tile whose kind has some weight left. Usually, a kind loses some whenever the player lands on it.
struct WeightedTile {
  int Distance;
  // How much of its weight the tile's kind has left. Empty for kinds without UseInPoolWeight: the dice treat them as if
  // they had as much left as the others have on average.
  std::optional<std::int64_t> PercentLeft;
};

// Each kind of tile has a weight, and usually loses some whenever the player lands on it. Kinds without any left are
// left out, because the dice can't lead there.
std::vector<WeightedTile> GetWeightedTiles(IUser& user, const std::vector<NearTile>& near) {
  std::vector<WeightedTile> weighted;
  for (const auto& [distance, kind] : near) {
    const TileWeightData* const weight = user.CurrentPath().DiceRollRandom.TileWeights.TryGetValue(kind->Id());
    if (!weight) continue;
    const auto [left, full] = weight->GetWeights(user, *kind);
    if (left < 1) continue;

    // Kinds with UseInPoolWeight get rarer as they lose weight. The others stay as likely as the average, so their own
    // percentage doesn't matter.
    std::optional<std::int64_t> percentLeft;
    if (kind->UseInPoolWeight) percentLeft = Divide(left * 100, full);
    weighted.push_back({distance, percentLeft});
  }
  return weighted;
}

// Kinds of tile lose weight when the player lands on them. Returns how much they have left on average.
double AveragePercentLeft(const std::vector<WeightedTile>& tiles) {
  double sum = 0;
  int count = 0;
  for (const WeightedTile& tile : tiles) {
    // Kinds without a percentage take the average themselves. Those with less than 1 % left can't be rolled any more.
    if (!tile.PercentLeft || *tile.PercentLeft <= 0) continue;
    sum += static_cast<double>(*tile.PercentLeft);
    ++count;
  }
  return count == 0 ? 0 : sum / count;
}

// A number of steps that the dice may show.
struct StepData {
  int Step;
  std::int64_t Weight;
};

std::optional<int> DrawStep(const std::vector<StepData>& steps, RandomData& random) {
  const StepData* const drawn = random.RandomElementByWeight(steps);
  return drawn ? std::optional(drawn->Step) : std::nullopt;
}

// Despite its name, draws the number of steps to a tile ahead. Each kind of tile has a weight, and usually loses some
// whenever the player lands on it. The more percent of its weight a kind has left, the more likely it is.
std::optional<int> TryGetTileWeight(IUser& user, const std::vector<NearTile>& near, RandomData& random) {
  const std::vector<WeightedTile> tiles = GetWeightedTiles(user, near);
  const double averagePercent = AveragePercentLeft(tiles);
  if (averagePercent == 0) return std::nullopt;  // nothing is left

  // Tiles that are more than 10 % below the average have to wait until the others have caught up. For example, of tiles
  // with 100 %, 100 % and 79 % left, the last one can't be rolled: the average is 93 %.
  constexpr double largestLag = 10;
  std::vector<StepData> steps;
  for (const auto& [distance, percentLeft] : tiles) {
    if (!percentLeft) {
      steps.push_back({distance, Framework::ToInteger(averagePercent)});  // this kind always counts as average
    } else if (static_cast<double>(*percentLeft) + largestLag >= averagePercent) {
      steps.push_back({distance, *percentLeft});
    }
  }
  return DrawStep(steps, random);
}

// Despite its name, this draws the number of steps. Each path lists free kinds of tile, to which the dice may lead if
// nothing else is possible. The list begins with the preferred kind, so the first that lies ahead is taken.
std::optional<int> TryGetFreeNearTiles(IUser& user, const std::vector<NearTile>& near, RandomData& random) {
  for (const std::string& id : user.GetCurrentPath().GetFreeTiles()) {
    const TileDescription& freeKind = user.Metadata().Tiles.Get(id);
    const Nesting nesting(freeKind);  // throws an error if the configuration's amounts refer to each other in a circle

    std::vector<StepData> steps;  // several tiles of this kind may lie ahead
    for (const auto& [distance, kind] : near) {
      if (kind == &freeKind) steps.push_back({distance, freeKind.DefaultWeight->GetLong(user)});
    }
    if (!steps.empty()) return DrawStep(steps, random);
  }
  return std::nullopt;
}

// Draws the number of steps that the dice show.
std::optional<int> TryGetRandomStep(IUser& user, int maxStep, std::string_view randomId) {
  // If the path forks, the player may still take either branch. So the dice can only lead to distances at which all
  // branches have the same kind of tile. If there are none, each branch must have a free tile there: one to which the
  // dice may lead if nothing else is possible.
  const std::vector<NearTileVariants> variants = GetNearTileVariants(user, maxStep);
  std::vector<NearTile> near = GetNearTilesIdentical(variants);
  if (near.empty()) near = GetNearTilesFree(user, variants);

  // Despite their names, both functions draw the number of steps. The first one leaves out kinds of tile on which the
  // player has landed often enough. If nothing is left, the second one leads to a free tile.
  RandomData& random = user.GetRandom(randomId);
  if (const std::optional<int> step = TryGetTileWeight(user, near, random)) return step;
  return TryGetFreeNearTiles(user, near, random);
}

int GetInt(IUser& user, const Amount& amount) {
  const std::int64_t value = amount.GetLong(user);
  if (!std::in_range<int>(value)) throw Framework::OverflowError();
  return static_cast<int>(value);
}

}  // namespace

// Rolls the dice: returns how many steps the player goes.
std::int64_t RandomTileWeightRangeAmount::GetLong(IUser& user) const {
  const int min = GetInt(user, *Min);
  const int max = GetInt(user, *Max);

  // Despite their names, these aren't the limits: the player always goes from 1 to Max - Min steps. In the
  // configuration, they are 1 and 7, which gives 1 to 6.
  std::optional<int> step = TryGetRandomStep(user, max - min, Random);
  if (!step) step = TryGetRandomStep(user, FallbackSteps, Random);  // there may be nowhere to go that near
  if (step) return *step;

  throw Framework::Error(fmt::format("Not found available file for step. Min={}, Max={}, FreeTilesCount={}", min,
                                     max - 1, user.GetCurrentPath().GetFreeTiles().size()));
}

void RandomTileWeightRangeAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.insert(influences.end(), {&user.GetRandom(Random), &user.CurrentPath(), &user.GetCurrentPath()});
  Min->CollectInfluences(user, influences);
  Max->CollectInfluences(user, influences);
}

void RandomTileWeightRangeAmount::DeclareFields(Fields<RandomTileWeightRangeAmount> fields) {
  fields("random", &RandomTileWeightRangeAmount::Random);
  fields("min", &RandomTileWeightRangeAmount::Min);
  fields("max", &RandomTileWeightRangeAmount::Max);
}

}  // namespace Zendrik::Shared
