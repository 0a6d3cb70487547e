#include "Orvane.Local.Shared/Randoms/RandomData.h"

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

// xorshift64*
double RandomData::GetDouble(bool incSeed) {
  // Zero would stay zero.
  const std::uint64_t state = Seed() == 0 ? 0xDEADBEEFCAFEFACE : static_cast<std::uint64_t>(Seed());
  if (incSeed) {
    std::uint64_t next = state;
    next ^= next >> 12;
    next ^= next << 25;
    next ^= next >> 27;
    SetSeed(static_cast<std::int64_t>(next));
  }
  return static_cast<double>(state * 0x2545F4914F6CDD1D) * 0x1p-64;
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

int RandomData::UniformIndex(int count, bool incSeed) {
  if (count <= 1) return count - 1;
  return std::min(ToInteger<int>(GetDouble(incSeed) * count), count - 1);
}

int RandomData::PositiveIndex(int count, Framework::FunctionRef<std::int64_t(int)> weightOf, bool incSeed) {
  if (count == 0) return -1;
  std::int64_t total = 0;
  for (int i = 0; i < count; ++i) total += weightOf(i);
  double rest = GetDouble(incSeed) * static_cast<double>(total);
  int chosen = -1;
  for (int i = 0; i < count; ++i) {
    const auto weight = static_cast<double>(weightOf(i));
    if (weight < 1) continue;
    chosen = i;
    if (rest < weight) break;
    rest -= weight;
  }
  return chosen;
}

int RandomData::EligibleIndex(int count, Framework::FunctionRef<MaybeWeight(int)> weightOf, bool incSeed) {
  if (count == 0) return -1;
  std::vector<std::pair<int, double>> eligible;
  eligible.reserve(static_cast<std::size_t>(count));
  std::int64_t total = 0;
  for (int i = 0; i < count; ++i) {
    if (const MaybeWeight weight = weightOf(i)) {
      eligible.emplace_back(i, static_cast<double>(*weight));
      total += *weight;
    }
  }
  double rest = GetDouble(incSeed) * static_cast<double>(total);
  if (eligible.empty()) throw Framework::NullArgumentError("Value cannot be null.");
  for (const auto& [index, weight] : eligible) {
    if (rest < weight) return index;
    rest -= weight;
  }
  return eligible.back().first;
}

}  // namespace Zendrik::Shared
