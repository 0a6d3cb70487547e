/*
 * Works out amounts that depend on chance, drawing from one of the player's random streams. A
 * range evaluates its two bounds and then draws between them, while a weighted amount draws an
 * entry and lets that entry work out the number. They share the seed of the stream, so a change in
 * the order or number of draws changes later results.
 */
#include "Orvane.Local.Shared/Randoms/RandomAmounts.h"

#include <algorithm>

#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// Min and Max may draw random numbers themselves, so they are always evaluated in this order.
std::int64_t RandomRangeAmount::GetLong(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const std::int64_t min = Min->GetLong(user);
  const std::int64_t max = Max->GetLong(user);
  return random.FromRange(min, max, AutoIncrementRandom);
}

// Min and Max may draw random numbers themselves, so they are always evaluated in this order.
double RandomRangeAmount::GetDouble(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const double min = Min->GetDouble(user);
  const double max = Max->GetDouble(user);
  // With the bounds 6 and 8, a draw of 0.7 gives 7.4 here, but 7 in GetLong.
  return random.FromRange(min, max, AutoIncrementRandom);
}

void RandomRangeAmount::ForEachChild(FunctionRef<void(const Amount&)> visit) const {
  visit(*Min);
  visit(*Max);
}

void RandomRangeAmount::DeclareFields(Fields<RandomRangeAmount> fields) {
  fields("random", &RandomRangeAmount::Random);
  fields("min", &RandomRangeAmount::Min);
  fields("max", &RandomRangeAmount::Max);
  fields("auto_inc_random", &RandomRangeAmount::AutoIncrementRandom, false);
}

// Asks the entries without drawing one, because a draw would move the seed. One fractional entry
// is enough.
template <class Entry>
bool WeightedAmount<Entry>::IsDouble(IUser& user) const {
  return std::ranges::any_of(Amounts, [&](const Entry& entry) { return entry.Value->IsDouble(user); });
}

template <class Entry>
const Amount& WeightedAmount<Entry>::Draw(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const Entry* chosen;
  constexpr bool hasFixedWeights = std::is_same_v<Entry, RandomEntry<AmountPointer>>;
  if constexpr (hasFixedWeights) {
    chosen = random.RandomElementByWeight(Amounts);
  } else {
    chosen = random.RandomElementAmountByWeight(Amounts, user);  // the weights depend on the player
  }
  // With fixed weights, this happens if the list is empty or no weight is above 0. With amounts as
  // weights, only an empty list leads here.
  if (!chosen) throw Framework::InvalidOperationError("No amount to choose, random data: " + Random);
  return *chosen->Value;
}

template <class Entry>
void WeightedAmount<Entry>::CollectInfluences(IUser& user, Influences& influences) const {
  for (const Entry& entry : Amounts) entry.Value->CollectInfluences(user, influences);
}

template <class Entry>
void WeightedAmount<Entry>::ForEachChild(FunctionRef<void(const Amount&)> visit) const {
  for (const Entry& entry : Amounts) visit(*entry.Value);
}

template <class Entry>
void WeightedAmount<Entry>::DeclareFields(Fields<WeightedAmount> fields) {
  fields("random", &WeightedAmount::Random);
  fields("amounts", &WeightedAmount::Amounts);
}

// The method bodies are in this file, so a new entry type needs its own line here.
template struct WeightedAmount<RandomEntry<AmountPointer>>;
template struct WeightedAmount<RandomEntryWeight<AmountPointer>>;

}  // namespace Zendrik::Shared
