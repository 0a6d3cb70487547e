#pragma once

#include "Orvane.Local.Shared/Randoms/RandomEntry.h"

// Amounts that draw from the player's stream with the id Random.
namespace Zendrik::Shared {

// From Min up to, not including, Max.
struct RandomRangeAmount final : Amount {
  std::string Random;
  AmountPointer Min;
  AmountPointer Max;
  // Without it the amount stays the same until something else draws from the stream.
  bool AutoIncrementRandom = false;

  bool IsDouble(IUser& user) const override { return Min->IsDouble(user) || Max->IsDouble(user); }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  // Not even those of the bounds.
  void CollectInfluences(IUser&, Influences&) const override {}
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<RandomRangeAmount> fields);
};

// One of several, by weight. With nothing to choose it throws an InvalidOperationError.
template <class Entry>
struct WeightedAmount : Amount {
  std::string Random;
  std::vector<Entry> Amounts;

  bool IsDouble(IUser& user) const override;
  std::int64_t GetLong(IUser& user) const override { return Draw(user).GetLong(user); }
  double GetDouble(IUser& user) const override { return Draw(user).GetDouble(user); }
  // Those of the values, not of the weights.
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<WeightedAmount> fields);

 private:
  const Amount& Draw(IUser& user) const;
};
extern template struct WeightedAmount<RandomEntry<AmountPointer>>;
extern template struct WeightedAmount<RandomEntryWeight<AmountPointer>>;

struct RandomWeightAmount final : WeightedAmount<RandomEntry<AmountPointer>> {};
struct RandomAmountWeightAmount final : WeightedAmount<RandomEntryWeight<AmountPointer>> {};

}  // namespace Zendrik::Shared
