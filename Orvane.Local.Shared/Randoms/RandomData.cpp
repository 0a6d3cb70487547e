#include "Orvane.Local.Shared/Randoms/RandomData.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"

namespace Zendrik::Shared {

using Framework::ToInteger;

RandomData::RandomData(std::string id)
    : NumberData(Framework::Replication::MinLong, Framework::Replication::MaxLong), Id(std::move(id)) {}

RandomData::RandomData(const RandomDescription& description) : RandomData(description.Id()) {}

// This is the algorithm xorshift64*. If `incSeed` is true, the next draw gives another number.
double RandomData::GetDouble(bool incSeed) {
  // From the seed 0, the algorithm would only ever get 0. So another number takes its place.
  constexpr std::uint64_t SeedInsteadOfZero = 0xDEADBEEFCAFEFACE;
  const std::uint64_t state = Seed() == 0 ? SeedInsteadOfZero : static_cast<std::uint64_t>(Seed());
  if (incSeed) {
    std::uint64_t next = state;
    next ^= next >> 12;
    next ^= next << 25;
    next ^= next >> 27;
    SetSeed(static_cast<std::int64_t>(next));
  }

  constexpr std::uint64_t Multiplier = 0x2545F4914F6CDD1D;
  constexpr double ToUnitRange = 0x1p-64;  // makes a number from 0 to 1 of one with 64 bits
  return static_cast<double>(state * Multiplier) * ToUnitRange;
}

void RandomData::CheckRange(bool isReversed) const {
  if (isReversed) throw Framework::ArgumentRangeError("max must be >= min, random data: " + Id);
}

std::int64_t RandomData::FromRange(std::int64_t min, std::int64_t max, bool incSeed) {
  CheckRange(max < min);
  return min + ToInteger(GetDouble(incSeed) * static_cast<double>(max - min));
}

std::int32_t RandomData::FromRange(std::int32_t min, std::int32_t max, bool incSeed) {
  CheckRange(max < min);
  return min + ToInteger<std::int32_t>(GetDouble(incSeed) * (max - min));
}

float RandomData::FromRange(float min, float max, bool incSeed) {
  CheckRange(max < min);
  return static_cast<float>(static_cast<double>(max - min) * GetDouble(incSeed)) + min;
}

double RandomData::FromRange(double min, double max, bool incSeed) {
  CheckRange(max < min);
  return (max - min) * GetDouble(incSeed) + min;
}

int RandomData::DrawIndex(int count, bool incSeed) {
  if (count <= 1) return count - 1;  // the only element, or -1 if there is none; nothing has to be drawn
  const int index = ToInteger<int>(GetDouble(incSeed) * count);
  return std::min(index, count - 1);  // GetDouble may return exactly 1
}

int RandomData::DrawIndexByWeight(int count, Framework::FunctionRef<std::int64_t(int)> weightOf, bool incSeed) {
  if (count == 0) return -1;
  // No weight should be negative. This doesn't check it: a negative weight lowers the total, and the last elements are
  // then chosen less often.
  std::int64_t total = 0;
  for (int i = 0; i < count; ++i) total += weightOf(i);

  // Think of the weights as lengths that lie side by side. The draw gives a distance from the beginning, and the
  // element that lies there is chosen.
  double distance = GetDouble(incSeed) * static_cast<double>(total);
  int chosen = -1;
  for (int i = 0; i < count; ++i) {
    const auto weight = static_cast<double>(weightOf(i));
    if (weight < 1) continue;
    chosen = i;  // stays the result if this is the last one, however far the distance is
    if (distance < weight) break;
    distance -= weight;
  }
  return chosen;
}

int RandomData::DrawEligibleIndex(int count, Framework::FunctionRef<MaybeWeight(int)> weightOf, bool incSeed) {
  if (count == 0) return -1;

  // Getting a weight may draw random numbers itself. So each element is asked only once, and before the draw below.
  std::vector<std::pair<int, double>> eligible;
  eligible.reserve(static_cast<std::size_t>(count));
  std::int64_t total = 0;
  for (int i = 0; i < count; ++i) {
    if (const MaybeWeight weight = weightOf(i)) {
      eligible.emplace_back(i, static_cast<double>(*weight));
      total += *weight;
    }
  }

  // Think of the weights as lengths that lie side by side. The draw gives a distance from the beginning, and the
  // element that lies there is chosen.
  double distance = GetDouble(incSeed) * static_cast<double>(total);
  // A list may be empty, but if it has elements and none can be chosen, the configuration is wrong. This check comes
  // after the draw, because the seed has to change even then.
  if (eligible.empty()) throw Framework::NullArgumentError(fmt::format("\"{}\" has nothing to draw from", Id));
  for (const auto& [index, weight] : eligible) {
    if (distance < weight) return index;
    distance -= weight;
  }
  return eligible.back().first;  // if all weights are 0, or GetDouble has returned exactly 1
}

}  // namespace Zendrik::Shared
