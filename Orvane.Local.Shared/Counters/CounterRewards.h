#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A counter was changed: its values before and after, whole (ILong) or not (IDouble).
struct ICounterAwardResult : IAwardResult {
  struct ILong;
  struct IDouble;

  explicit ICounterAwardResult(const CounterDescription& counter) : Counter(counter) {}

  const CounterDescription& Counter;

  // Doubles are cut toward zero.
  virtual std::int64_t GetLongValueNew() const = 0;
  virtual std::int64_t GetLongDiff() const = 0;
  virtual double GetDoubleDiff() const = 0;
};

// The results of each kind of reward have a base of their own, by which screens tell them apart, and hold their values
// as a LongChange or a DoubleChange:
//
//   const auto* const added = dynamic_cast<const CounterReward::Result*>(&result);
//   if (added) Show(added->Counter, added->GetLongDiff());
struct ICounterAwardResult::ILong {
  std::int64_t ValueWas;
  std::int64_t ValueNew;
};
struct ICounterAwardResult::IDouble {
  double ValueWas;
  double ValueNew;

  std::int64_t WholeNew() const;
  std::int64_t WholeDiff() const;
};

template <class Base>
struct LongChange : Base, ICounterAwardResult::ILong {
  LongChange(const CounterDescription& counter, std::int64_t valueWas, std::int64_t valueNew)
      : Base(counter), ICounterAwardResult::ILong{valueWas, valueNew} {}

  std::int64_t GetLongValueNew() const override { return ValueNew; }
  std::int64_t GetLongDiff() const override { return ValueNew - ValueWas; }
  double GetDoubleDiff() const override { return static_cast<double>(GetLongDiff()); }
};

template <class Base>
struct DoubleChange : Base, ICounterAwardResult::IDouble {
  DoubleChange(const CounterDescription& counter, double valueWas, double valueNew)
      : Base(counter), ICounterAwardResult::IDouble{valueWas, valueNew} {}

  std::int64_t GetLongValueNew() const override { return WholeNew(); }
  std::int64_t GetLongDiff() const override { return WholeDiff(); }
  double GetDoubleDiff() const override { return ValueNew - ValueWas; }
};

template <class Owner>
struct CounterResult : ICounterAwardResult {
  using ICounterAwardResult::ICounterAwardResult;
  using Long = LongChange<CounterResult>;
  using Double = DoubleChange<CounterResult>;
};

struct CounterChangeReward : Reward {
  std::string Counter;
  AmountPointer Amount;

  // The counter that it changes; a derived kind may find it in another way.
  virtual ICounterData& FindCounter(IUser& user) const;

  void CollectInfluences(IUser& user, Influences& influences) const override {
    Amount->CollectInfluences(user, influences);
  }
  static void DeclareFields(Fields<CounterChangeReward> fields);
};

// Adds the amount. The result tells what the counter holds within its limits.
struct CounterReward : CounterChangeReward {
  using Result = CounterResult<CounterReward>;

  AwardResult Award(IUser& user) const override;
};

// The result tells the value that was asked for, whatever the limits made of it.
struct CounterSetReward : CounterChangeReward {
  using Result = CounterResult<CounterSetReward>;

  AwardResult Award(IUser& user) const override;
};

// Sets or clears one bit; the index counts modulo 64.
struct BitCounterReward final : Reward {
  using Result = CounterResult<BitCounterReward>;

  std::string Counter;
  bool Value = false;
  AmountPointer Index;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override {
    Index->CollectInfluences(user, influences);
  }
  static void DeclareFields(Fields<BitCounterReward> fields);
};

// Recovery counts from now; what nobody has read yet is lost. The result's values are the two times.
struct ResetRecoveryCounterTsReward final : Reward {
  using Result = CounterResult<ResetRecoveryCounterTsReward>;

  std::string Counter;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetRecoveryCounterTsReward> fields);
};

}  // namespace Zendrik::Shared
