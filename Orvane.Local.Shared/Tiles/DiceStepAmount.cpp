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

// A candidate that lies further than this below the average weight drops out.
constexpr double DiceWeightTolerance = 10;

struct StepData {
  static constexpr std::int64_t AverageMark = MinLong;

  int Step;
  std::int64_t Weight;
};

struct NearTile {
  int Distance;
  const TileDescription* Tile;
};

// The distances at which the choice gives one and the same tile for every branch.
template <class Choose>
std::vector<NearTile> NearTilesBy(const std::vector<TileAhead>& ahead, Choose choose) {
  std::vector<NearTile> near;
  for (auto next = ahead.begin(); next != ahead.end();) {
    NearTile candidate{next->Distance, choose(next->Tile)};
    for (++next; next != ahead.end() && next->Distance == candidate.Distance; ++next) {
      if (choose(next->Tile) != candidate.Tile) candidate.Tile = nullptr;
    }
    if (candidate.Tile) near.push_back(candidate);
  }
  return near;
}

std::vector<NearTile> GetNearTiles(IUser& user, int depth) {
  const std::vector<TileAhead> ahead = user.CurrentPath().GraphData.GetTilesForwardWithDistance(depth);
  std::vector<NearTile> near = NearTilesBy(ahead, [](const TileDescription* tile) { return tile; });
  if (!near.empty()) return near;

  // The branches differ everywhere: any free tile then counts as the first of them.
  std::vector<const TileDescription*> free;
  for (const std::string& id : user.GetCurrentPath().GetFreeTiles()) free.push_back(&user.Metadata().Tiles.Get(id));
  return NearTilesBy(ahead, [&](const TileDescription* tile) {
    return std::ranges::find(free, tile) != free.end() ? free.front() : nullptr;
  });
}

std::optional<int> DrawStep(const std::vector<StepData>& steps, RandomData& random) {
  const StepData* drawn = random.RandomElementByWeight(steps);
  return drawn ? std::optional(drawn->Step) : std::nullopt;
}

std::optional<int> TryGetTileWeight(IUser& user, const std::vector<NearTile>& near, RandomData& random) {
  std::vector<StepData> steps;
  steps.reserve(near.size());
  double sum = 0;
  int count = 0;
  for (const auto& [distance, tile] : near) {
    const TileWeightData* entry = user.CurrentPath().DiceRollRandom.TileWeights.TryGetValue(tile->Id());
    if (!entry) continue;
    const auto [current, full] = entry->GetWeights(user, *tile);
    if (current < 1) continue;
    const std::int64_t percent = tile->UseInPoolWeight ? Divide(current * 100, full) : StepData::AverageMark;
    steps.push_back({distance, percent});
    if (percent > 0) {
      sum += static_cast<double>(percent);
      ++count;
    }
  }
  if (count == 0) return std::nullopt;

  const double average = sum / count;
  std::erase_if(steps, [&](const StepData& step) {
    return step.Weight != StepData::AverageMark && average > static_cast<double>(step.Weight) + DiceWeightTolerance;
  });
  for (StepData& step : steps) {
    if (step.Weight == StepData::AverageMark) step.Weight = Framework::ToInteger(average);
  }
  return DrawStep(steps, random);
}

std::optional<int> TryGetFreeNearTiles(IUser& user, const std::vector<NearTile>& near, RandomData& random) {
  for (const std::string& id : user.GetCurrentPath().GetFreeTiles()) {
    const TileDescription& free = user.Metadata().Tiles.Get(id);
    const Nesting nesting(free);
    std::vector<StepData> steps;
    for (const auto& [distance, tile] : near) {
      if (tile == &free) steps.push_back({distance, free.DefaultWeight->GetLong(user)});
    }
    if (!steps.empty()) return DrawStep(steps, random);
  }
  return std::nullopt;
}

std::optional<int> TryGetRandomStep(IUser& user, int min, int max, std::string_view randomId) {
  const std::vector<NearTile> near = GetNearTiles(user, max - min);
  RandomData& random = user.GetRandom(randomId);
  if (const std::optional<int> step = TryGetTileWeight(user, near, random)) return step;
  return TryGetFreeNearTiles(user, near, random);
}

int GetDiceBound(IUser& user, const Amount& amount) {
  const std::int64_t value = amount.GetLong(user);
  if (!std::in_range<int>(value)) throw Framework::OverflowError();
  return static_cast<int>(value);
}

}  // namespace

std::int64_t RandomTileWeightRangeAmount::GetLong(IUser& user) const {
  const int min = GetDiceBound(user, *Min);
  const int max = GetDiceBound(user, *Max);
  if (const std::optional<int> step = TryGetRandomStep(user, min, max, Random)) return *step;
  if (const std::optional<int> step = TryGetRandomStep(user, 1, 7, Random)) return *step;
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
