#pragma once

#include "Orvane.Local.Shared/Randoms/RandomEntry.h"

// Each player has random streams, so that client and server draw the same numbers. Random is the id of the stream.
namespace Zendrik::Shared {

// A random number from Min up to, but not including, Max. For example, {"range": ["heist_clicks", 6, 8, true]} draws 6
// or 7 from the random stream "heist_clicks".
struct RandomRangeAmount final : Amount {
  std::string Random;
  AmountPointer Min;
  AmountPointer Max;
  // If false, the amount stays the same until something else draws from the stream. So it can be shown beforehand.
  bool AutoIncrementRandom = false;

  bool IsDouble(IUser& user) const override { return Min->IsDouble(user) || Max->IsDouble(user); }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  bool IsDrawn() const override { return AutoIncrementRandom || Amount::IsDrawn(); }
  // Observers don't notice when this amount changes.
  void CollectInfluences(IUser&, Influences&) const override {}
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<RandomRangeAmount> fields);
};

// Throws an InvalidOperationError if none of the amounts can be drawn.
template <class Entry>
struct WeightedAmount : Amount {
  std::string Random;
  std::vector<Entry> Amounts;

  bool IsDouble(IUser& user) const override;
  std::int64_t GetLong(IUser& user) const override { return Draw(user).GetLong(user); }
  double GetDouble(IUser& user) const override { return Draw(user).GetDouble(user); }
  bool IsDrawn() const override { return true; }
  // Observers check this amount again when one of Amounts changes, but not when a weight does.
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<WeightedAmount> fields);

 private:
  const Amount& Draw(IUser& user) const;
};
extern template struct WeightedAmount<RandomEntry<AmountPointer>>;
extern template struct WeightedAmount<RandomEntryWeight<AmountPointer>>;

// The weights are fixed numbers.
struct RandomWeightAmount final : WeightedAmount<RandomEntry<AmountPointer>> {};

// The weights are amounts, too: for example, a chance card about raids has the weight 0 until the player knows raids.
struct RandomAmountWeightAmount final : WeightedAmount<RandomEntryWeight<AmountPointer>> {};

}  // namespace Zendrik::Shared
