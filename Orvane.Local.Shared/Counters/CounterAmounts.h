#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

struct CounterAmount : Amount {
  explicit CounterAmount(std::string counter = {}) : Counter(std::move(counter)) {}

  std::string Counter;

  // Derived types can use another counter.
  virtual ICounterData& FindCounter(IUser& user) const;

  bool IsDouble(IUser& user) const override;
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CounterAmount> fields);
};

// The time at which the current period of a recovering counter began, such as the two minutes in which energy gains 1.
// The counter only notices that periods have passed when somebody reads its value. So this time may be several periods
// old.
struct RecoveryCounterTsAmount final : WholeAmount {
  explicit RecoveryCounterTsAmount(std::string counter = {}) : Counter(std::move(counter)) {}

  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RecoveryCounterTsAmount> fields);
};

// The time at which a recovering counter, such as energy, will be full. It is 0 if the counter is full already.
struct RecoveryEndTimeAmount final : WholeAmount {
  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RecoveryEndTimeAmount> fields);
};

}  // namespace Zendrik::Shared
