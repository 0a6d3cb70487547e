#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

struct CounterAmount : Amount {
  explicit CounterAmount(std::string counter = {}) : Counter(std::move(counter)) {}

  std::string Counter;

  // The counter that it reads; a derived kind may find it in another way.
  virtual ICounterData& FindCounter(IUser& user) const;

  bool IsDouble(IUser& user) const override;
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CounterAmount> fields);
};

// When the running period of a recovering counter began, as it is stored.
struct RecoveryCounterTsAmount final : WholeAmount {
  explicit RecoveryCounterTsAmount(std::string counter = {}) : Counter(std::move(counter)) {}

  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RecoveryCounterTsAmount> fields);
};

// When a recovering counter will be full; 0 when it is.
struct RecoveryEndTimeAmount final : WholeAmount {
  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RecoveryEndTimeAmount> fields);
};

}  // namespace Zendrik::Shared
