#pragma once

#include <optional>

#include "Orvane.Framework/Fields/FunctionRef.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// One of a player's random streams. For example, "raid_loot" decides what the player finds in raids. The stream is a
// single number, the seed, from which the next draw is worked out. The seed is a part of the player's state. So client
// and server draw the same numbers, as long as both draw equally often and in the same order.
//
// Each draw changes the seed. If `incSeed` is false, it doesn't, and the next draw gives the same result again.
//
// The functions that choose from a list accept everything with size() and []. They return a pointer to the chosen
// element. For an empty list, they return null and leave the seed as it is.
struct RandomData : Framework::Replication::LongData {
  // Creates a stream that doesn't belong to any player. The id is only used in error messages.
  explicit RandomData(std::string id);
  explicit RandomData(const RandomDescription& description);

  const std::string Id;

  std::int64_t Seed() const { return Value(); }
  void SetSeed(std::int64_t seed) { SetValue(seed); }

  // Returns a number from 0 to 1. It is rounded up to exactly 1 once in 2^54 draws.
  double GetDouble(bool incSeed = true);
  float GetValue01() { return FromRange(0.0f, 1.0f); }
  // FromRange returns a number from min up to, but not including, max. If max is less than min, it throws an
  // ArgumentRangeError and leaves the seed as it is.
  std::int64_t FromRange(std::int64_t min, std::int64_t max, bool incSeed = true);
  std::int32_t FromRange(std::int32_t min, std::int32_t max, bool incSeed = true);
  float FromRange(float min, float max, bool incSeed = true);
  double FromRange(double min, double max, bool incSeed = true);

  // Chooses an element. All are equally likely. If there is only one, the seed stays as it is.
  template <class List>
  auto* RandomElement(List& list, bool incSeed = true) {
    return At(list, UniformIndex(CountOf(list), incSeed));
  }

  // Chooses an element. One with twice the weight of another is twice as likely, and those with a weight of 0 or less
  // are never chosen. Returns null if all weights are 0 or less. `weightGetter` returns the weight of an element.
  template <class List, class GetWeight>
  auto* RandomByWeight(List& list, GetWeight weightGetter, bool incSeed = true) {
    const auto weightOf = [&](int i) -> std::int64_t { return weightGetter(*At(list, i)); };
    return At(list, PositiveIndex(CountOf(list), weightOf, incSeed));
  }

  // Chooses an element like RandomByWeight. The weight of each element is its member Weight.
  template <class List>
  auto* RandomElementByWeight(List& list, bool incSeed = true) {
    return RandomByWeight(list, [](const auto& element) { return element.Weight; }, incSeed);
  }

  // Chooses an element by its Weight, but only from those whose Requirement is met. Throws a NullArgumentError if the
  // list has elements, but none of them meets its requirement.
  template <class List>
  auto* RandomElementByWeight(List& list, IUser& user, bool incSeed = true) {
    const auto weightOf = [&](int i) -> MaybeWeight {
      const auto& element = *At(list, i);
      if (!element.Requirement->IsMet(user)) return std::nullopt;
      return element.Weight;
    };
    return At(list, EligibleIndex(CountOf(list), weightOf, incSeed));
  }

  // Chooses an element whose Weight is an amount. If all weights are 0, the last element is chosen.
  template <class List>
  auto* RandomElementAmountByWeight(List& list, IUser& user, bool incSeed = true) {
    const auto weightOf = [&](int i) -> MaybeWeight { return At(list, i)->Weight->GetLong(user); };
    return At(list, EligibleIndex(CountOf(list), weightOf, incSeed));
  }

  // Returns the position of the chosen element in the list, or 0 for an empty list.
  template <class List>
  int RandomIndexAmountByWeight(List& list, IUser& user, bool incSeed = true) {
    const auto* chosen = RandomElementAmountByWeight(list, user, incSeed);
    return chosen ? static_cast<int>(chosen - &list[0]) : 0;
  }

 private:
  // Nothing if the element can't be chosen.
  using MaybeWeight = std::optional<std::int64_t>;

  template <class List>
  static int CountOf(List& list) {
    return static_cast<int>(list.size());
  }
  template <class List>
  static auto* At(List& list, int index) {
    return index < 0 ? nullptr : &list[static_cast<std::size_t>(index)];
  }

  // Each of these functions draws an element, and returns its position in the list, or -1 if there is none.
  int UniformIndex(int count, bool incSeed);
  int PositiveIndex(int count, Framework::FunctionRef<std::int64_t(int)> weightOf, bool incSeed);
  int EligibleIndex(int count, Framework::FunctionRef<MaybeWeight(int)> weightOf, bool incSeed);
  void CheckRange(bool isReversed) const;
};

}  // namespace Zendrik::Shared
