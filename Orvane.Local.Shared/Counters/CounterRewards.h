#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base class of all results that say how a reward has changed a counter. They contain its values before and after:
// in ILong for whole numbers, and in IDouble for a counter that can have a fraction.
struct ICounterAwardResult : IAwardResult {
  struct ILong;
  struct IDouble;

  explicit ICounterAwardResult(const CounterDescription& counter) : Counter(counter) {}

  const CounterDescription& Counter;

  // For a counter with a fraction, GetLongValueNew and GetLongDiff return the whole part: 1 for 1.9, and -1 for -1.9.
  virtual std::int64_t GetLongValueNew() const = 0;
  virtual std::int64_t GetLongDiff() const = 0;
  virtual double GetDoubleDiff() const = 0;
};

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

// The result of a reward of the kind Owner, which has changed a counter. Each kind of reward has its own type of
// result, so that screens can tell which of them has changed the counter:
//
//   const auto* const added = dynamic_cast<const CounterReward::Result*>(&result);
//   if (added) Show(added->Counter, added->GetLongDiff());
template <class Owner>
struct CounterResult : ICounterAwardResult {
  using ICounterAwardResult::ICounterAwardResult;
  using Long = LongChange<CounterResult>;
  using Double = DoubleChange<CounterResult>;
};

// The base class of rewards that add an amount to a counter, or set the counter to it.
struct CounterChangeReward : Reward {
  std::string Counter;
  AmountPointer Amount;

  // Derived types can use another counter.
  virtual ICounterData& FindCounter(IUser& user) const;

  void CollectInfluences(IUser& user, Influences& influences) const override {
    Amount->CollectInfluences(user, influences);
  }
  static void DeclareFields(Fields<CounterChangeReward> fields);
};

// Adds an amount to a counter: {"counter": ["energy", 5]} gives the player 5 energy. A negative amount takes some away.
// If the counter stops at one of its limits, the result says how much it has really changed.
struct CounterReward : CounterChangeReward {
  using Result = CounterResult<CounterReward>;

  AwardResult Award(IUser& user) const override;
};

// Sets a counter to an amount: {"counter_set": ["rate", 10]}. If the counter has an upper limit of 5, it only gets to
// 5, but the result still says 10.
struct CounterSetReward : CounterChangeReward {
  using Result = CounterResult<CounterSetReward>;

  AwardResult Award(IUser& user) const override;
};

// Uses a counter as a set of 64 flags, and sets or clears the one with this index. Index 64 is the same flag as 0.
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

// A counter such as energy gains something every two minutes, for example. This reward lets these two minutes begin
// again now. The result contains times instead of amounts: when the old period began, and when the new one does.
struct ResetRecoveryCounterTsReward final : Reward {
  using Result = CounterResult<ResetRecoveryCounterTsReward>;

  std::string Counter;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetRecoveryCounterTsReward> fields);
};

}  // namespace Zendrik::Shared
