#pragma once

#include <optional>

#include "Orvane.Framework/Fields/FunctionRef.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// One of a player's random streams: its seed, and the draws from it. Client and server draw the same numbers, so every
// step here is part of the rules.
//
// A draw is fixed by the seed before it. Without incSeed the seed stays, and the same draw repeats. Choices take any
// list with size() and [], and give a pointer into it: null, without a draw, for an empty one.
struct RandomData : Framework::Replication::LongData {
  // The id is for errors. A stream may stand outside any player's state.
  explicit RandomData(std::string id);
  explicit RandomData(const RandomDescription& description);

  const std::string Id;

  std::int64_t Seed() const { return Value(); }
  void SetSeed(std::int64_t seed) { SetValue(seed); }

  // From 0 to 1, which one draw in 2^54 reaches.
  double GetDouble(bool incSeed = true);
  float GetValue01() { return FromRange(0.0f, 1.0f); }
  // Up to, not including, max. Max below min throws an ArgumentRangeError before the draw.
  std::int64_t FromRange(std::int64_t min, std::int64_t max, bool incSeed = true);
  std::int32_t FromRange(std::int32_t min, std::int32_t max, bool incSeed = true);
  float FromRange(float min, float max, bool incSeed = true);
  double FromRange(double min, double max, bool incSeed = true);

  // Each as likely. A single element is taken without a draw.
  template <class List>
  auto* RandomElement(List& list, bool incSeed = true) {
    return At(list, UniformIndex(CountOf(list), incSeed));
  }

  // Weights below 1 count in the total but are never chosen; with no other, the choice is null.
  template <class List, class GetWeight>
  auto* RandomByWeight(List& list, GetWeight weightGetter, bool incSeed = true) {
    return At(list,
              PositiveIndex(CountOf(list), [&](int i) -> std::int64_t { return weightGetter(*At(list, i)); }, incSeed));
  }
  template <class List>
  auto* RandomElementByWeight(List& list, bool incSeed = true) {
    return RandomByWeight(list, [](const auto& element) { return element.Weight; }, incSeed);
  }

  // Among the elements whose Requirement is met. Without any it throws a NullArgumentError, after the draw.
  template <class List>
  auto* RandomElementByWeight(List& list, IUser& user, bool incSeed = true) {
    const auto weight = [&](int i) {
      return At(list, i)->Requirement->IsMet(user) ? MaybeWeight(At(list, i)->Weight) : std::nullopt;
    };
    return At(list, EligibleIndex(CountOf(list), weight, incSeed));
  }

  // Each Weight is an amount, evaluated once before the draw. None is passed over, and the last element is the choice
  // when no other is.
  template <class List>
  auto* RandomElementAmountByWeight(List& list, IUser& user, bool incSeed = true) {
    return At(
        list,
        EligibleIndex(CountOf(list), [&](int i) { return MaybeWeight(At(list, i)->Weight->GetLong(user)); }, incSeed));
  }
  // 0 for an empty list.
  template <class List>
  int RandomIndexAmountByWeight(List& list, IUser& user, bool incSeed = true) {
    const auto* chosen = RandomElementAmountByWeight(list, user, incSeed);
    return chosen ? static_cast<int>(chosen - &list[0]) : 0;
  }

 private:
  using MaybeWeight = std::optional<std::int64_t>;

  template <class List>
  static int CountOf(List& list) {
    return static_cast<int>(list.size());
  }
  template <class List>
  static auto* At(List& list, int index) {
    return index < 0 ? nullptr : &list[static_cast<std::size_t>(index)];
  }

  // These give -1 for no choice.
  int UniformIndex(int count, bool incSeed);
  int PositiveIndex(int count, Framework::FunctionRef<std::int64_t(int)> weightOf, bool incSeed);
  int EligibleIndex(int count, Framework::FunctionRef<MaybeWeight(int)> weightOf, bool incSeed);
  void CheckRange(bool isReversed) const;
};

}  // namespace Zendrik::Shared
